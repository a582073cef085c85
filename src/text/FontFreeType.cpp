#include "text/FontFreeType.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include <algorithm>
#include <cstring>
#include <unordered_map>

#include "base/Data.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "base/unicode.h"
#include "files/FileUtils.h"
#include "scene/Director.h"
#include "text/FontAtlas.h"
#include "text/distanceMap.h"

namespace engine {

struct FontFreeType::File {
    Data bytes;
};

struct FontFreeType::Library {
    Library() { FT_Init_FreeType(&handle); }
    ~Library() { FT_Done_FreeType(handle); }

    FT_Library handle = nullptr;
    /// The files of the fonts that live.
    std::unordered_map<std::string, std::weak_ptr<const File>> files;

    static std::shared_ptr<Library> current;
};
std::shared_ptr<FontFreeType::Library> FontFreeType::Library::current;

static int pixels(FT_Pos units) {
    return static_cast<int>(units >> 6);
}

/// Drawing a picture that no page can take would cost seconds for nothing.
static bool fitsOnAPage(const FT_GlyphSlotRec& glyph, FT_Pos strokeRadius) {
    return pixels(glyph.metrics.width + 2 * strokeRadius) <= FontAtlas::CacheTextureWidth;
}

// --- Opening ---

FontFreeType* FontFreeType::create(const TrueTypeConfig& config) {
    auto* font = autoreleased(new FontFreeType);
    if (font->openFace(config)) return font;
    logError("Can't use the font %s", config.fontFilePath.c_str());
    return nullptr;
}

void FontFreeType::releaseLibrary() {
    Library::current.reset();
}

bool FontFreeType::openFace(const TrueTypeConfig& config) {
    _config = config;
    if (!Library::current) Library::current = std::make_shared<Library>();
    _library = Library::current;

    std::weak_ptr<const File>& known = _library->files[config.fontFilePath];
    _file = known.lock();
    if (!_file) {
        _file = std::make_shared<File>(FileUtils::getInstance()->getDataFromFile(config.fontFilePath));
        known = _file;
    }
    if (_file->bytes.isNull()) return false;
    // The face takes the Unicode character map by itself. Without one it has no letters for us, with none it is no
    // font.
    if (FT_New_Memory_Face(_library->handle, _file->bytes.getBytes(), _file->bytes.getSize(), 0, &_face) != 0) {
        _face = nullptr;
        return false;
    }
    return _face->num_charmaps > 0 && setFontSize(static_cast<int>(config.fontSize));
}

FontFreeType::~FontFreeType() {
    if (_stroker) FT_Stroker_Done(_stroker);
    if (_face) FT_Done_Face(_face);
}

RefPtr<FontAtlas> FontFreeType::createFontAtlas() {
    auto atlas = RefPtr<FontAtlas>::adopt(new FontAtlas(this));
    std::u16string letters;
    const auto add = [&letters](char16_t first, char16_t last) {
        for (char16_t letter = first; letter <= last; ++letter) letters += letter;
    };
    if (_config.glyphs == GlyphSet::Custom) {
        StringUtils::UTF8ToUTF16(_config.customGlyphs, letters);
    } else if (_config.glyphs != GlyphSet::Dynamic) {
        add(u' ', u'~');
        if (_config.glyphs == GlyphSet::Latin1) add(u'\u00A1', u'\u00FE');
    }
    int8_t page = 0;
    atlas->prepareLetterDefinitions(letters, page, static_cast<int>(_config.fontSize), _config.outlineSize);
    return atlas;
}

// --- Sizes ---

bool FontFreeType::setFontSize(int fontSize) {
    const float points = static_cast<float>(std::max(fontSize, 1)) * Director::getInstance()->getContentScaleFactor();
    const auto size = static_cast<FT_F26Dot6>(points * 64);
    if (size == _faceSize) return true;
    if (FT_Set_Char_Size(_face, size, size, 72, 72) != 0) return false;
    _faceSize = size;
    return true;
}

int FontFreeType::getFontLineHeight(int fontSize) {
    return setFontSize(fontSize) ? pixels(_face->size->metrics.height) : 0;
}

int FontFreeType::getFontAscender(int fontSize) {
    return setFontSize(fontSize) ? pixels(_face->size->metrics.ascender) : 0;
}

std::vector<int> FontFreeType::getHorizontalKernings(std::u16string_view text, int fontSize) {
    if (!FT_HAS_KERNING(_face) || !setFontSize(fontSize)) return {};
    std::vector<int> kernings(text.size());
    unsigned before = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        const unsigned glyph = FT_Get_Char_Index(_face, text[i]);
        kernings[i] = getKerning(before, glyph);
        before = glyph;
    }
    return kernings;
}

int FontFreeType::getKerning(unsigned firstGlyph, unsigned secondGlyph) const {
    FT_Vector kerning;
    if (!firstGlyph || !secondGlyph) return 0;
    if (FT_Get_Kerning(_face, firstGlyph, secondGlyph, FT_KERNING_DEFAULT, &kerning) != 0) return 0;
    return pixels(kerning.x);
}

// --- Pictures ---

unsigned FontFreeType::strokeRadius(float outlineSize) {
    if (!(outlineSize > 0)) return 0;
    const float radius = outlineSize * Director::getInstance()->getContentScaleFactor();
    return static_cast<unsigned>(std::min<float>(radius, FontAtlas::CacheTextureWidth) * 64);
}

void FontFreeType::setOutline(float outlineSize) {
    const unsigned radius = strokeRadius(outlineSize);
    if (radius == _strokeRadius) return;
    _strokeRadius = radius;
    if (radius == 0) return;
    if (!_stroker && FT_Stroker_New(_library->handle, &_stroker) != 0) _stroker = nullptr;
    if (_stroker)
        FT_Stroker_Set(_stroker, static_cast<FT_Fixed>(radius), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
}

static GlyphImage copy(const FT_Bitmap& bitmap, int left, int top) {
    GlyphImage image{{}, static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows), left, top};
    image.pixels.resize(static_cast<size_t>(image.width) * image.height);
    for (int row = 0; row < image.height; ++row) {
        std::memcpy(&image.pixels[static_cast<size_t>(row) * image.width], bitmap.buffer + row * bitmap.pitch,
                    bitmap.width);
    }
    return image;
}

bool FontFreeType::loadGlyph(char16_t letter) {
    const unsigned glyph = FT_Get_Char_Index(_face, letter);
    const int hinting = _config.usesDistanceField() ? FT_LOAD_NO_HINTING : FT_LOAD_NO_AUTOHINT;
    return glyph && FT_Load_Glyph(_face, glyph, FT_LOAD_NO_BITMAP | hinting) == 0;
}

GlyphImage FontFreeType::loadGlyphImage(char16_t letter, int& advance) {
    advance = 0;
    if (!loadGlyph(letter)) return {};
    FT_GlyphSlot slot = _face->glyph;
    advance = pixels(slot->advance.x);
    if (!fitsOnAPage(*slot, 0) || FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0 || !slot->bitmap.width) return {};

    GlyphImage image = copy(slot->bitmap, slot->bitmap_left, slot->bitmap_top);
    if (!_config.usesDistanceField()) return image;
    return {buildDistanceMap(image.pixels, image.width, image.height), image.width + 2 * distanceMapSpread,
            image.height + 2 * distanceMapSpread, image.left - distanceMapSpread, image.top + distanceMapSpread};
}

GlyphImage FontFreeType::loadOutlineImage(char16_t letter) {
    if (!_strokeRadius || !_stroker || !loadGlyph(letter) || !fitsOnAPage(*_face->glyph, _strokeRadius)) return {};
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(_face->glyph, &glyph) != 0) return {};
    GlyphImage image;
    if (FT_Glyph_StrokeBorder(&glyph, _stroker, false, true) == 0 &&
        FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        image = copy(drawn->bitmap, drawn->left, drawn->top);
    }
    FT_Done_Glyph(glyph);
    return image;
}

}  // namespace engine
