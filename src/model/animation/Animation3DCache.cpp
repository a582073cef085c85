#include "model/animation/Animation3DCache.h"

#include <memory>

#include "model/files/Bundle3D.h"
#include "model/files/modelLoading.h"
#include "scene/Director.h"

namespace engine {

Animation3DCache* Animation3DCache::getInstance() {
    static auto* cache = new Animation3DCache;
    return cache;
}

Animation3DCache::Animation3DCache() {
    Director::addResetStep(ResetStep::RESOURCES, [this] {
        removeAllAnimations();
        _loading.clear();
    });
}

Animation3D* Animation3DCache::getAnimation(const std::string& key) const {
    const auto found = _animations.find(key);
    return found == _animations.end() ? nullptr : found->second.get();
}

Animation3D* Animation3DCache::addAnimation(const std::string& key, Animation3DData data) {
    RefPtr<Animation3D>& animation = _animations[key];
    if (!animation) animation = RefPtr<Animation3D>::adopt(new Animation3D(std::move(data)));
    return animation;
}

void Animation3DCache::loadAnimAsync(const std::string& file, std::function<void(bool)> callback) {
    if (!callback) callback = [](bool) {};
    const std::string key = file + "#";
    if (getAnimation(key)) return callback(true);
    if (!_loading.insert(key).second) return afterEarlierLoads([=, this] { loadAnimAsync(file, callback); });
    const auto data = std::make_shared<std::optional<Animation3DData>>();
    loadForThisGame([data, file] { *data = Bundle3D::loadAnimation(file, {}); },
                    [this, data, key, callback = std::move(callback)] {
                        _loading.erase(key);
                        if (*data) addAnimation(key, std::move(**data));
                        callback(data->has_value());
                    });
}

}  // namespace engine
