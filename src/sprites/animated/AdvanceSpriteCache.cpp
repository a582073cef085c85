#include "sprites/animated/AdvanceSpriteCache.h"

#include <utility>

#include "base/AsyncTaskPool.h"
#include "base/log.h"
#include "base/once.h"
#include "files/FileUtils.h"
#include "scene/Director.h"
#include "sprites/SpriteFrameCache.h"
#include "sprites/animated/AnimationBundle.h"

namespace engine::extension {

static AdvanceSpriteCache* advanceSpriteCache = nullptr;

AdvanceSpriteCache* AdvanceSpriteCache::getInstance() {
    once([] {
        // Before the workers hand over what they have, and again for what the scripts' last words have asked for.
        for (const ResetStep order : {ResetStep::SCRIPTS, ResetStep::RESOURCES})
            Director::addResetStep(order, destroyInstance);
    });
    if (!advanceSpriteCache) advanceSpriteCache = new AdvanceSpriteCache;
    return advanceSpriteCache;
}

void AdvanceSpriteCache::destroyInstance() {
    delete std::exchange(advanceSpriteCache, nullptr);
}

// --- Configurations ---

AdvanceSpriteCache::Config AdvanceSpriteCache::getConfig(const std::string& name) const {
    const auto found = _configs.find(name);
    return found == _configs.end() ? nullptr : found->second;
}

AdvanceSpriteCache::Config AdvanceSpriteCache::store(const std::string& name,
                                                     const std::shared_ptr<AdvanceSpriteConfig>& config) {
    if (!config) return nullptr;
    config->resolvePlistPath(name);
    return _configs.emplace(name, config).first->second;
}

AdvanceSpriteCache::Config AdvanceSpriteCache::addAdvanceSpriteConfig(const std::string& name) {
    Config config = getConfig(name);
    if (!config) config = store(name, AdvanceSpriteConfig::parseConfigData(fullPathOf(name)));
    if (!config) log("ERROR:advanceSprite:Load Failed");
    return config;
}

void AdvanceSpriteCache::addAdvanceSpriteConfigAsync(const std::string& name, Callback callback) {
    if (const Config config = getConfig(name)) return callback(config);
    const auto request = std::make_shared<Request>();
    request->name = name;
    _waiting[request.get()] = std::move(callback);
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::IO,
        [request, path = fullPathOf(name)] { request->config = AdvanceSpriteConfig::parseConfigData(path); },
        [request] {
            if (advanceSpriteCache) advanceSpriteCache->onConfigLoaded(*request);
        });
}

void AdvanceSpriteCache::onConfigLoaded(const Request& request) {
    if (const auto waiting = _waiting.extract(&request)) waiting.mapped()(store(request.name, request.config));
}

void AdvanceSpriteCache::preloadAsync(const std::string& name, Callback callback) {
    addAdvanceSpriteConfigAsync(name, [callback = std::move(callback)](const Config& config) {
        if (!config || config->plistPath.empty()) return callback(config);
        SpriteFrameCache::getInstance()->addSpriteFramesWithFileAsync(config->plistPath, [=] { callback(config); });
    });
}

void AdvanceSpriteCache::removeAllConfigs() {
    _configs.clear();
    _bundles.clear();
}

// --- Animations ---

std::shared_ptr<const AnimationBundle> AdvanceSpriteCache::getAnimationBundle(const AdvanceSpriteConfig& config,
                                                                              const std::string& name) {
    std::weak_ptr<const AnimationBundle>& known = _bundles[name];
    std::shared_ptr<const AnimationBundle> bundle = known.lock();
    if (!bundle) known = bundle = std::make_shared<AnimationBundle>(config, name);
    return bundle;
}

}  // namespace engine::extension
