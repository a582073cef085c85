#include "text/FontAtlas.h"

#include <algorithm>
#include <bitset>
#include <cstring>
#include <string>
#include <utility>

#include "base/log.h"
#include "renderer/GraphicsCard.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"
#include "text/FontFreeType.h"

namespace engine {

/// Free texels around each picture, so that a smooth texture doesn't blend it with its neighbours.
static constexpr int margin = 1;
/// Pages are numbered in signed 8 bits.
static constexpr int mostPages = 128;

/// A letter on its way to a page.
struct FontAtlas::NewLetter {
    struct Picture {
        GlyphImage image;
        // Its top left corner, with the margin.
        int x = 0;
        int y = 0;
    };
    LetterKey key;
    int advance = 0;
    Picture glyph;
    Picture outline;
};

size_t FontAtlas::LetterKeyHash::operator()(const LetterKey& key) const {
    const uint64_t bits = uint64_t{key.outline} << 32 | uint64_t{key.fontSize} << 16 | key.letter;
    return std::hash<uint64_t>()(bits * 0x9E3779B97F4A7C15u >> 16);
}

FontAtlas::FontAtlas(Font* font)
    : _font(font),
      _freeType(dynamic_cast<FontFreeType*>(font)),
      _contentScale(Director::getInstance()->getContentScaleFactor()) {}

FontAtlas::~FontAtlas() = default;

float FontAtlas::getLineHeight(int fontSize) const {
    return _freeType ? static_cast<float>(_freeType->getFontLineHeight(fontSize)) : _lineHeight;
}

Texture2D* FontAtlas::getTexture(int page) const {
    return page >= 0 && page < getPageCount() ? _pages[page].texture.get() : nullptr;
}

// --- Letters ---

FontAtlas::LetterKey FontAtlas::keyOf(char16_t letter, int fontSize, float outlineSize) const {
    if (!_freeType) return {letter, 0, 0};
    return {letter, static_cast<uint16_t>(fontSize), FontFreeType::strokeRadius(outlineSize)};
}

const LetterDefinition* FontAtlas::getLetterDefinition(char16_t letter, int page, int fontSize,
                                                       float outlineSize) const {
    if (page < 0 || page >= getPageCount()) return nullptr;
    const auto& letters = _pages[page].letters;
    const auto found = letters.find(keyOf(letter, fontSize, outlineSize));
    if (found == letters.end()) return nullptr;
    const LetterDefinition& definition = found->second;
    return definition.width > 0 || definition.xAdvance != 0 ? &definition : nullptr;
}

void FontAtlas::addTexture(Texture2D* texture) {
    _pages.emplace_back().texture = texture;
}

void FontAtlas::addLetterDefinition(char16_t letter, const LetterDefinition& definition) {
    _pages.front().letters.try_emplace({letter, 0, 0}, definition);
}

/// Each once, without control characters.
static std::u16string distinctLetters(std::u16string_view text) {
    std::bitset<0x10000> seen;
    std::u16string letters;
    for (const char16_t letter : text) {
        if (letter < u' ' || seen[letter]) continue;
        seen.set(letter);
        letters += letter;
    }
    return letters;
}

bool FontAtlas::prepareLetterDefinitions(std::u16string_view text, int8_t& page, int fontSize, float outlineSize) {
    if (!_freeType) {
        page = 0;
        return true;
    }
    const std::u16string letters = distinctLetters(text);
    const auto isOn = [&](const Page& candidate) {
        return std::all_of(letters.begin(), letters.end(), [&](char16_t letter) {
            return candidate.letters.contains(keyOf(letter, fontSize, outlineSize));
        });
    };
    const auto found = std::find_if(_pages.begin(), _pages.end(), isOn);
    if (found != _pages.end()) {
        page = static_cast<int8_t>(found - _pages.begin());
        return true;
    }
    if (!addLetters(letters, fontSize, outlineSize)) return false;
    page = static_cast<int8_t>(_pages.size() - 1);
    return true;
}

// --- Drawing new letters ---

FontAtlas::NewLetter FontAtlas::drawLetter(const LetterKey& key) {
    NewLetter letter{key, 0, {}, {}};
    letter.glyph.image = _freeType->loadGlyphImage(key.letter, letter.advance);
    if (key.outline) letter.outline.image = _freeType->loadOutlineImage(key.letter);
    for (GlyphImage* image : {&letter.glyph.image, &letter.outline.image}) {
        // No page could take it.
        if (image->width + 2 * margin > CacheTextureWidth) *image = {};
    }
    return letter;
}

/// Gives all letters a place after what is on the page; false when there isn't room for all.
bool FontAtlas::place(std::vector<NewLetter>& letters, Shelf& shelf, int pageHeight) {
    for (NewLetter& letter : letters) {
        for (NewLetter::Picture* picture : {&letter.glyph, &letter.outline}) {
            if (picture->image.pixels.empty()) continue;
            const int width = picture->image.width + 2 * margin, height = picture->image.height + 2 * margin;
            if (shelf.x + width > CacheTextureWidth) shelf = {0, shelf.y + shelf.height, 0};
            if (shelf.y + height > pageHeight) return false;
            picture->x = shelf.x;
            picture->y = shelf.y;
            shelf.x += width;
            shelf.height = std::max(shelf.height, height);
        }
    }
    return true;
}

bool FontAtlas::addLetters(const std::u16string& letters, int fontSize, float outlineSize) {
    if (!_freeType->setFontSize(fontSize)) return false;
    _freeType->setOutline(outlineSize);

    std::vector<NewLetter> missing;
    std::vector<LetterKey> present;
    for (const char16_t letter : letters) {
        const LetterKey key = keyOf(letter, fontSize, outlineSize);
        if (!_pages.empty() && _pages.back().letters.contains(key)) {
            present.push_back(key);
        } else {
            missing.push_back(drawLetter(key));
        }
    }
    Shelf shelf = _shelf;
    if (_pages.empty() || !place(missing, shelf, _pages.back().texture->getPixelsHigh())) {
        // The next page takes the whole text.
        for (const LetterKey& key : present) missing.push_back(drawLetter(key));
        if (!openPage(missing, shelf)) return false;
    }
    _shelf = shelf;
    fillPage(missing, _freeType->getFontAscender(fontSize));
    return true;
}

/// Opens a page for the letters, and a higher one than usual when they need it. It is the first again after the last.
/// On failure all stays as it was.
bool FontAtlas::openPage(std::vector<NewLetter>& letters, Shelf& shelf) {
    const GraphicsCard* card = GraphicsCard::getInstance();
    const int largest = card->getMaxTextureSize();
    int height = CacheTextureHeight;
    for (shelf = {}; height <= largest && !place(letters, shelf, height); shelf = {}) height *= 2;
    if (height > largest) {
        logError("Engine: WARNING: Image (%u x %u) is bigger than the supported %u x %u", CacheTextureWidth, height,
                 largest, largest);
        return false;
    }
    _pixels.assign(static_cast<size_t>(CacheTextureWidth) * height, 0);
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    if (!texture->initWithData(_pixels.data(), static_cast<int64_t>(_pixels.size()), PixelFormat::A8, CacheTextureWidth,
                               height, Size(CacheTextureWidth, static_cast<float>(height)))) {
        return false;
    }
    texture->setTextureType(Texture2D::TextureType::LABEL_FREE_TYPE);
    if (getPageCount() >= std::min(card->getMaxTextureUnits(), mostPages)) purge();
    addTexture(texture);
    setAntiAlias(_antiAlias);
    return true;
}

/// Draws the letters into the last page, and sends the rows that have changed.
void FontAtlas::fillPage(const std::vector<NewLetter>& letters, int ascender) {
    Page& page = _pages.back();
    const float scale = Director::getInstance()->getContentScaleFactor();
    int top = page.texture->getPixelsHigh(), bottom = 0;
    const auto draw = [&](const NewLetter::Picture& picture) -> LetterBox {
        const GlyphImage& image = picture.image;
        if (image.pixels.empty()) return {};
        for (int row = 0; row < image.height; ++row) {
            std::memcpy(&_pixels[(picture.y + margin + row) * CacheTextureWidth + picture.x + margin],
                        &image.pixels[row * image.width], image.width);
        }
        const int width = image.width + 2 * margin, height = image.height + 2 * margin;
        top = std::min(top, picture.y);
        bottom = std::max(bottom, picture.y + height);
        return {picture.x / scale,
                picture.y / scale,
                width / scale,
                height / scale,
                static_cast<float>(image.left - margin),
                static_cast<float>(ascender - image.top - margin)};
    };
    for (const NewLetter& letter : letters) {
        page.letters.emplace(letter.key, LetterDefinition{draw(letter.glyph), letter.advance, draw(letter.outline)});
    }
    if (top < bottom) {
        page.texture->updateWithData(&_pixels[top * CacheTextureWidth], 0, top, CacheTextureWidth, bottom - top);
    }
}

// --- Pages ---

void FontAtlas::setAntiAlias(bool antiAlias) {
    _antiAlias = antiAlias;
    for (const Page& page : _pages) {
        antiAlias ? page.texture->setAntiAliasTexParameters() : page.texture->setAliasTexParameters();
    }
}

int FontAtlas::getGeneration() {
    setContentScale(Director::getInstance()->getContentScaleFactor());
    return _generation;
}

void FontAtlas::setContentScale(float scale) {
    if (scale == _contentScale) return;
    const float change = std::exchange(_contentScale, scale) / scale;
    if (_freeType) return purge();
    for (Page& page : _pages) {
        for (auto& [key, letter] : page.letters) {
            for (float* length : {&letter.U, &letter.V, &letter.width, &letter.height}) *length *= change;
        }
    }
    ++_generation;
}

void FontAtlas::purge() {
    if (!_freeType) return;
    _pages.clear();
    _shelf = {};
    ++_generation;
}

}  // namespace engine
