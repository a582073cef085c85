#pragma once

#include <map>
#include <string>

#include "effect/resources/CEffectRes.h"

namespace engine {

/// Effect files by name, each read once for either frame. The cache keeps them; who needs one for longer retains it.
/// Main thread only.
class CResMgr {
public:
    static CResMgr* getInstance();

    /// What is here already is returned, even while it loads; what has failed is tried again. A missing or damaged file
    /// gives null, or, in the background, a resource that fails later.
    CEffectRes* LoadEffectRes(const std::string& name, bool async, bool reversed);
    CEffectRes* findEffectRes(const std::string& name, bool reversed) const;
    void addEffectRes(CEffectRes* resource);

    // For files that name other effects.
    /// Starts a load in the background, unless there was one.
    CEffectRes& preload(const std::string& name, bool reversed);
    /// True when the effect is ready or has failed.
    bool isSettled(const std::string& name, bool reversed) { return preload(name, reversed).isSettled(); }

    /// Drops what only the cache holds.
    void removeUnusedEffectRes();
    /// Loads that are under way fail.
    void clear();

private:
    std::map<std::pair<std::string, bool>, RefPtr<CEffectRes>> _resources;  // by name and frame
};

}  // namespace engine
