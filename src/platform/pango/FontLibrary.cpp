#include "platform/pango/FontLibrary.h"

#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>

#include <algorithm>
#include <filesystem>

#include "files/FileUtils.h"
#include "platform/Host.h"

namespace engine {

namespace {

struct ThreadFontMap {
    PangoFontMap* map = pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT);
    FcConfig* fonts = nullptr;
    ~ThreadFontMap() { g_object_unref(map); }
};

/// Whether one of the font's names of that kind is the wanted one.
bool hasName(FcPattern* font, const char* kind, const std::string& wanted) {
    FcChar8* name = nullptr;
    for (int i = 0; FcPatternGetString(font, kind, i, &name) == FcResultMatch; ++i) {
        if (FcStrCmpIgnoreCase(name, reinterpret_cast<const FcChar8*>(wanted.c_str())) == 0) return true;
    }
    return false;
}

std::string fileOf(FcPattern* font) {
    FcChar8* file = nullptr;
    FcPatternGetString(font, FC_FILE, 0, &file);
    return file ? reinterpret_cast<const char*>(file) : "";
}

}  // namespace

FontLibrary& FontLibrary::getInstance() {
    // Never deleted: a worker may draw until the process ends.
    static auto* library = new FontLibrary;
    return *library;
}

FontLibrary::FontLibrary() {
    loadFonts();
}

void FontLibrary::loadFonts() {
    // The old set stays: font maps of other threads, and Pango's own thread, may still look into it.
    _fonts = FcInitLoadConfigAndFonts();
    const std::string own = host::bundleInfo("ATSApplicationFontsPath");
    const std::string folder = host::bundleFolder() + "/Contents/Resources/" + (own.empty() ? "fonts" : own);
    FcConfigAppFontAddDir(_fonts, reinterpret_cast<const FcChar8*>(folder.c_str()));
    for (const std::string& file : _files) {
        FcConfigAppFontAddFile(_fonts, reinterpret_cast<const FcChar8*>(file.c_str()));
    }
}

PangoContext* FontLibrary::createContext() {
    thread_local ThreadFontMap own;
    const std::lock_guard lock(_mutex);
    if (own.fonts != _fonts) {
        own.fonts = _fonts;
        pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(own.map), _fonts);
    }
    return pango_font_map_create_context(own.map);
}

const PangoFontDescription* FontLibrary::find(const std::string& name) {
    const std::lock_guard lock(_mutex);
    PangoFontDescription*& found = _found[name];
    if (found) return found;
    if (name.find_first_of("./") != name.npos && addFile(name)) loadFonts();
    found = match(name);
    return found;
}

/// True when the name leads to a font file that isn't known yet.
bool FontLibrary::addFile(const std::string& name) {
    const std::string path = FileUtils::getInstance()->fullPathForFilename(name);
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) return false;
    if (std::find(_files.begin(), _files.end(), path) != _files.end()) return false;
    _files.push_back(path);
    return true;
}

PangoFontDescription* FontLibrary::match(const std::string& name) const {
    const std::string file = std::filesystem::path(name).filename().string();
    const std::string base = file.substr(0, file.rfind('.'));
    PangoFontDescription* description = pango_font_description_new();
    pango_font_description_set_family(description, "Sans");
    if (base.empty()) return description;
    // The game's own fonts come first. A file's name is the name of its font.
    for (const FcSetName set : {FcSetApplication, FcSetSystem}) {
        const FcFontSet* fonts = FcConfigGetFonts(_fonts, set);
        for (int i = 0; fonts && i < fonts->nfont; ++i) {
            FcPattern* font = fonts->fonts[i];
            if (hasName(font, FC_POSTSCRIPT_NAME, base) || hasName(font, FC_FULLNAME, base) ||
                std::filesystem::path(fileOf(font)).stem() == base) {
                pango_font_description_free(description);
                return pango_fc_font_description_from_pattern(font, false);
            }
        }
    }
    // Fontconfig finds the family, or what comes nearest to it.
    pango_font_description_set_family(description, base.c_str());
    return description;
}

}  // namespace engine
