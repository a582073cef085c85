#pragma once

#include <map>
#include <set>
#include <string>

#include "effect/files/CRenderStyle.h"

namespace engine {

/// Render styles by name, each read once. A missing file is logged and gives the default style. Main thread only.
class CRenderStyleMgr {
public:
    static CRenderStyleMgr* getInstance();

    /// Never null.
    const CRenderStyle* GetRenderStyle(const std::string& name);
    /// Reads nothing: null while the style isn't here.
    const CRenderStyle* findRenderStyle(const std::string& name) const;
    /// findRenderStyle has it in a later frame.
    void LoadRenderStyleAsync(const std::string& name);
    /// Loads that are under way are dropped too.
    void clear();

private:
    std::map<std::string, CRenderStyle> _styles;
    std::set<std::string> _loading;
};

}  // namespace engine
