#include "text/FontCharMap.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Director.h"
#include "text/CharMapFile.h"
#include "text/FontAtlas.h"

namespace engine {

FontCharMap* FontCharMap::create(const std::string& plist) {
    const CharMapFile map(plist);
    return create(map.imageFile, map.itemWidth, map.itemHeight, map.startChar);
}

FontCharMap* FontCharMap::create(const std::string& imageFile, int itemWidth, int itemHeight, int startChar) {
    return create(TextureCache::getInstance()->addImage(imageFile), itemWidth, itemHeight, startChar);
}

FontCharMap* FontCharMap::create(Texture2D* texture, int itemWidth, int itemHeight, int startChar) {
    if (!texture || itemWidth <= 0 || itemHeight <= 0) {
        logError("A character map has %s", texture ? "cells without a size" : "no picture");
        return nullptr;
    }
    return autoreleased(new FontCharMap(texture, itemWidth, itemHeight, startChar));
}

FontCharMap::FontCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startChar)
    : _texture(texture), _itemWidth(itemWidth), _itemHeight(itemHeight), _startChar(startChar) {}

FontCharMap::~FontCharMap() = default;

RefPtr<FontAtlas> FontCharMap::createFontAtlas() {
    auto atlas = RefPtr<FontAtlas>::adopt(new FontAtlas(this));
    atlas->setLineHeight(static_cast<float>(_itemHeight));
    atlas->addTexture(_texture);
    const float scale = Director::getInstance()->getContentScaleFactor();
    const Size& size = _texture->getContentSizeInPixels();
    const int columns = static_cast<int>(size.width) / _itemWidth, rows = static_cast<int>(size.height) / _itemHeight;
    for (int cell = 0; cell < rows * columns; ++cell) {
        LetterDefinition letter;
        letter.U = _itemWidth * (cell % columns) / scale;
        letter.V = _itemHeight * (cell / columns) / scale;
        letter.width = _itemWidth / scale;
        letter.height = _itemHeight / scale;
        letter.xAdvance = _itemWidth;
        atlas->addLetterDefinition(static_cast<char16_t>(_startChar + cell), letter);
    }
    return atlas;
}

}  // namespace engine
