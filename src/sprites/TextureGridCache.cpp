#include "sprites/TextureGridCache.h"

#include "base/log.h"
#include "base/once.h"
#include "scene/Director.h"

namespace engine {

static TextureGridCache* gridCache = nullptr;

TextureGridCache* TextureGridCache::getInstance() {
    once([] { Director::addResetStep(ResetStep::CACHES, destroyInstance); });
    if (!gridCache) gridCache = new TextureGridCache;
    return gridCache;
}

void TextureGridCache::destroyInstance() {
    if (!gridCache) return;
    // Scripts may hold it on.
    gridCache->_grids.clear();
    gridCache->_fillings.clear();
    gridCache->release();
    gridCache = nullptr;
}

TextureGrid* TextureGridCache::addTextureGrid(const std::string& key, int width, int height, int columnPixelWidth,
                                              int rowPixelHeight, PixelFormat format) {
    if (TextureGrid* present = _grids.at(key)) {
        logError("AddTextureGrid failed. TextureGrid with key %s already exists.", key.c_str());
        return present;
    }
    const auto grid = RefPtr<TextureGrid>::adopt(new TextureGrid);
    if (!grid->initWithGridPixelSize(width, height, columnPixelWidth, rowPixelHeight, format)) return nullptr;
    _grids.insert(key, grid);
    return grid;
}

TextureGrid* TextureGridCache::findGrid(const std::string& key) const {
    TextureGrid* grid = _grids.at(key);
    if (!grid) logError("Cannot find TextureGrid with key %s. Should create it first.", key.c_str());
    return grid;
}

SpriteFrame* TextureGridCache::getTextureGridSpriteFrameWithKey(const std::string& file) const {
    const auto found = _fillings.find(file);
    return found == _fillings.end() ? nullptr : found->second.frame.get();
}

SpriteFrame* TextureGridCache::addSpriteFrame(const std::string& file, TextureGrid* grid, Creator create) {
    Filling filling{nullptr, grid, {}};
    filling.frame = (grid->*create)(file, &filling.cell);
    if (filling.frame) _fillings.emplace(file, filling);
    return filling.frame;
}

SpriteFrame* TextureGridCache::addSpriteFrameWithFileNameAndTextureGrid(const std::string& file, TextureGrid* grid) {
    if (SpriteFrame* present = getTextureGridSpriteFrameWithKey(file)) return present;
    return grid ? addSpriteFrame(file, grid, &TextureGrid::createSpriteFrameWithFileName) : nullptr;
}

SpriteFrame* TextureGridCache::addSpriteFrameWithFileNameAndTextureGridAsync(const std::string& file,
                                                                             TextureGrid* grid) {
    if (SpriteFrame* present = getTextureGridSpriteFrameWithKey(file)) return present;
    return grid ? addSpriteFrame(file, grid, &TextureGrid::createSpriteFrameWithFileNameAsync) : nullptr;
}

SpriteFrame* TextureGridCache::addSpriteFrameWithFileNameAndTextureGridName(const std::string& file,
                                                                            const std::string& key) {
    if (SpriteFrame* present = getTextureGridSpriteFrameWithKey(file)) return present;
    return addSpriteFrameWithFileNameAndTextureGrid(file, findGrid(key));
}

SpriteFrame* TextureGridCache::addSpriteFrameWithFileNameAndTextureGridNameAsync(const std::string& file,
                                                                                 const std::string& key) {
    if (SpriteFrame* present = getTextureGridSpriteFrameWithKey(file)) return present;
    return addSpriteFrameWithFileNameAndTextureGridAsync(file, findGrid(key));
}

int TextureGridCache::removeUnusedTextureGridCacheSpriteFrames() {
    return static_cast<int>(std::erase_if(_fillings, [](const auto& entry) {
        const Filling& filling = entry.second;
        if (filling.frame->getReferenceCount() != 1) return false;
        filling.grid->returnGridPoint(filling.cell);
        return true;
    }));
}

}  // namespace engine
