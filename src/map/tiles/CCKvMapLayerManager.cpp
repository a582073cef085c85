#include "map/tiles/CCKvMapLayerManager.h"

#include "base/log.h"
#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"
#include "map/tiles/CCKvMapMap.h"
#include "renderer/textures/PixelFormatOverride.h"
#include "renderer/textures/TextureCache.h"

namespace engine {

static constexpr int tilePriority = 10;

static std::string pathOf(const std::string& name) {
    return CCKvMapSceneManager::getInstance()->getMapImgPath() + name;
}

/// JPEG has no alpha, and so can do with fewer bits.
static int pixelFormatOf(const std::string& name) {
    return CCKvMapLayerManager::isJpegFile(name) ? CCKvMapSceneManager::getInstance()->getMapPixelFormat() : -1;
}

CCKvMapLayerManager::CCKvMapLayerManager() = default;
CCKvMapLayerManager::~CCKvMapLayerManager() = default;

CCKvMapLayerManager* CCKvMapLayerManager::getInstance() {
    static auto* const instance = new CCKvMapLayerManager;
    return instance;
}

bool CCKvMapLayerManager::isJpegFile(const std::string& name) {
    return name.ends_with(".jpg") || name.ends_with(".jpeg");
}

void CCKvMapLayerManager::purge() {
    _map = nullptr;
    releaseAllTextures();
    _loads.clear();
}

void CCKvMapLayerManager::releaseAllTextures() {
    _textures.clear();
}

Texture2D* CCKvMapLayerManager::getTexture(const std::string& name) const {
    const auto found = _textures.find(name);
    return found == _textures.end() ? nullptr : found->second.get();
}

void CCKvMapLayerManager::unloadTexture(const std::string& name) {
    _textures.erase(name);
}

Texture2D* CCKvMapLayerManager::loadTextureSync(const std::string& name) {
    if (Texture2D* held = getTexture(name)) return held;
    const std::string path = pathOf(name);
    Load& load = _loads[path];
    if (!load.mayBeTried()) return nullptr;
    const PixelFormatOverride format(pixelFormatOf(name));
    Texture2D* texture = TextureCache::getInstance()->addImage(path);
    if (texture) {
        _textures.emplace(name, texture);
    } else {
        ++load.failures;
    }
    return texture;
}

void CCKvMapLayerManager::requestTexture(const std::string& name, uint32_t key) {
    if (!getTexture(name)) request(name, key);
}

void CCKvMapLayerManager::requestFirstLoadTexture(const std::string& name, uint32_t key) {
    if (_map && getTexture(name)) return _map->onTileReady(name);
    _loads[pathOf(name)].isFirstLoad = true;
    request(name, key);
}

void CCKvMapLayerManager::request(const std::string& name, uint32_t key) {
    const std::string path = pathOf(name);
    Load& load = _loads[path];
    if (load.underWay || !load.mayBeTried()) return;
    load.underWay = true;
    TextureCache* cache = TextureCache::getInstance();
    // Not from inside the request: the scripts that hear of it would load their own pictures as tiles are loaded.
    Texture2D* cached = cache->getTextureForKey(path);
    if (cached && cached->getName()) return onTextureLoaded(cached, path, key);

    const PixelFormatOverride format(pixelFormatOf(name));
    const int usualPriority = cache->getAsyncPriority();
    cache->setAsyncPriority(tilePriority);
    cache->addImageAsync(path, [this, path, key](Texture2D* texture) { onTextureLoaded(texture, path, key); });
    cache->setAsyncPriority(usualPriority);
}

void CCKvMapLayerManager::onTextureLoaded(Texture2D* texture, const std::string& path, uint32_t key) {
    const std::string name = _map ? _map->tileNameOfKey(key) : std::string();
    if (name.empty()) return;
    Load& load = _loads[path];
    load.underWay = false;
    if (!texture) {
        // Memory may have run out.
        TextureCache::getInstance()->removeUnusedTextures();
        // The texture cache says it only while it is being debugged.
        if (++load.failures == 1 && !isGLErrorCheckEnabled())
            log("Error: the tile \"%s\" can't be loaded", path.c_str());
        if (load.isFirstLoad) request(name, key);
        return;
    }
    texture->setAntiAliasTexParameters();
    _textures.emplace(name, texture);
    if (std::exchange(load.isFirstLoad, false)) return _map->onTileReady(name);
    // A tile of the background is attached by its layer, when it is about to be seen.
    _map->getMapLayer()->attachTileByName(name);
    _map->getMapLayer()->updateTiles(_map->getPosition());
}

}  // namespace engine
