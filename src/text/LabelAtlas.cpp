#include "text/LabelAtlas.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Director.h"
#include "text/CharMapFile.h"

namespace engine {

LabelAtlas* LabelAtlas::create(const std::string& text, Texture2D* texture, const Size& itemSize, int startChar) {
    auto* label = autoreleased(new LabelAtlas);
    if (!label->initWithTexture(texture, itemSize)) return nullptr;
    label->_startChar = startChar;
    label->setString(text);
    return label;
}

LabelAtlas* LabelAtlas::create(const std::string& text, const std::string& imageFile, const Size& itemSize,
                               int startChar) {
    return create(text, TextureCache::getInstance()->addImage(imageFile), itemSize, startChar);
}

LabelAtlas* LabelAtlas::create(const std::string& text, const std::string& plist) {
    const CharMapFile map(plist);
    const float scale = Director::getInstance()->getContentScaleFactor();
    const Size itemSize(map.itemWidth / scale, map.itemHeight / scale);
    if (LabelAtlas* label = create(text, map.imageFile, itemSize, map.startChar)) return label;
    logError("Can't use the character map %s", plist.c_str());
    auto* label = autoreleased(new LabelAtlas);
    label->setString(text);
    return label;
}

std::string LabelAtlas::getDescription() const {
    return "<LabelAtlas | Tag = " + std::to_string(_tag) + ", Label = '" + _text + "'>";
}

void LabelAtlas::setString(const std::string& text) {
    _text = text;
    std::vector<int> cells;
    cells.reserve(text.size());
    for (const char byte : text) cells.push_back(static_cast<uint8_t>(byte - _startChar));
    showCells(cells);
    setContentSize({static_cast<float>(text.size()) * getItemSize().width, getItemSize().height});
}

}  // namespace engine
