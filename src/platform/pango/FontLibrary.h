#pragma once

#include <fontconfig/fontconfig.h>
#include <pango/pango.h>

#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {

/// The machine's fonts and the game's own, by the names that games give them. Any thread may draw with them: each has a
/// font map of its own, and a set of fonts never changes once it is in use, but is replaced by a larger one.
class FontLibrary {
public:
    static FontLibrary& getInstance();

    /// A context on the calling thread's font map, which the caller frees. Fonts found before are known to it.
    PangoContext* createContext();
    /// The font that a name or a font file's path stands for, without a size; the machine's standard font when there is
    /// none.
    const PangoFontDescription* find(const std::string& name);

private:
    FontLibrary();
    void loadFonts();
    bool addFile(const std::string& name);
    PangoFontDescription* match(const std::string& name) const;

    std::mutex _mutex;
    FcConfig* _fonts = nullptr;
    std::vector<std::string> _files;
    std::unordered_map<std::string, PangoFontDescription*> _found;
};

}  // namespace engine
