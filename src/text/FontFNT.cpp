#include "text/FontFNT.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Director.h"
#include "text/BMFontConfiguration.h"
#include "text/FontAtlas.h"

namespace engine {

FontFNT* FontFNT::create(const std::string& file, const Vec2& imageOffset) {
    BMFontConfiguration* configuration = BMFontConfiguration::load(file);
    if (!configuration) return nullptr;
    Texture2D* texture = TextureCache::getInstance()->addImage(configuration->getAtlasName());
    if (!texture) {
        logError("The font %s has no picture %s", file.c_str(), configuration->getAtlasName().c_str());
        return nullptr;
    }
    return autoreleased(new FontFNT(configuration, texture, imageOffset));
}

void FontFNT::purgeCachedData() {
    BMFontConfiguration::purgeCachedData();
}

FontFNT::FontFNT(BMFontConfiguration* configuration, Texture2D* texture, const Vec2& imageOffset)
    : _configuration(configuration), _texture(texture), _imageOffset(imageOffset) {}

FontFNT::~FontFNT() = default;

int FontFNT::getConfiguredFontSize() const {
    return _configuration->getFontSize();
}

std::vector<int> FontFNT::getHorizontalKernings(std::u16string_view text, int /*fontSize*/) {
    if (!_configuration->hasKerning()) return {};
    std::vector<int> kernings(text.size());
    for (size_t i = 1; i < text.size(); ++i) kernings[i] = _configuration->getKerning(text[i - 1], text[i]);
    return kernings;
}

RefPtr<FontAtlas> FontFNT::createFontAtlas() {
    auto atlas = RefPtr<FontAtlas>::adopt(new FontAtlas(this));
    atlas->setLineHeight(static_cast<float>(_configuration->getLineHeight()));
    atlas->addTexture(_texture);
    const float scale = Director::getInstance()->getContentScaleFactor();
    for (const BMFontConfiguration::Character& character : _configuration->getCharacters()) {
        if (character.id > 0xFFFF) {
            logDebug("Warning: 65535 < fontDef.charID (%u), ignored", character.id);
            continue;
        }
        LetterDefinition letter;
        letter.U = (character.x + _imageOffset.x) / scale;
        letter.V = (character.y + _imageOffset.y) / scale;
        letter.width = character.width / scale;
        letter.height = character.height / scale;
        letter.offsetX = character.offsetX;
        letter.offsetY = character.offsetY;
        letter.xAdvance = character.advance;
        atlas->addLetterDefinition(static_cast<char16_t>(character.id), letter);
    }
    return atlas;
}

}  // namespace engine
