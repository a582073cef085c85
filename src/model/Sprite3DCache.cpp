#include "model/Sprite3DCache.h"

#include "files/FileUtils.h"
#include "model/files/Bundle3D.h"
#include "model/files/modelLoading.h"
#include "scene/Director.h"

namespace engine {

static std::string keyOf(const std::string& path) {
    return FileUtils::getInstance()->fullPathForFilename(path);
}

Sprite3DCache* Sprite3DCache::getInstance() {
    static auto* cache = new Sprite3DCache;
    return cache;
}

Sprite3DCache::Sprite3DCache() {
    Director::addResetStep(ResetStep::RESOURCES, [this] {
        removeAllSprite3DData();
        _loading.clear();
    });
    Director::addCachePurge(Director::PURGE_OTHERS, [this] {
        std::erase_if(_files, [](const auto& entry) { return entry.second->getReferenceCount() == 1; });
    });
}

Sprite3DData* Sprite3DCache::getSpriteData(const std::string& path) const {
    const auto found = _files.find(keyOf(path));
    return found == _files.end() ? nullptr : found->second.get();
}

Sprite3DData* Sprite3DCache::addFileToCache(const std::string& path) {
    if (Sprite3DData* cached = getSpriteData(path)) return cached;
    std::optional<ModelFile> file = Bundle3D::loadModel(path);
    if (!file) return nullptr;
    return _files[keyOf(path)] = Sprite3DData::create(std::move(*file));
}

void Sprite3DCache::addFileToCacheAsync(const std::string& path, std::function<void(bool)> callback) {
    if (!callback) callback = [](bool) {};
    if (getSpriteData(path)) return callback(true);
    if (!_loading.insert(path).second) return afterEarlierLoads([=, this] { addFileToCacheAsync(path, callback); });
    loadModelForThisGame(
        [path] { return Bundle3D::loadModel(path); },
        [this, path, callback = std::move(callback)](std::optional<ModelFile>& file, PixelFormat format) {
            _loading.erase(path);
            if (file && !getSpriteData(path)) {
                _files[keyOf(path)] = Sprite3DData::create(std::move(*file), format);
            }
            callback(file.has_value());
        });
}

}  // namespace engine
