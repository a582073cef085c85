#include "model/lights/GlobalEffectManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/log.h"
#include "model/lights/DirectionalShadow.h"
#include "model/lights/lights.h"
#include "scene/Director.h"
#include "scene/SceneDrawing.h"

namespace engine {

static GlobalEffectManager* instance = nullptr;

static ShadowMaps& shadowMaps() {
    return Director::getInstance()->getSceneDrawing().shadowMaps;
}

GlobalEffectManager* GlobalEffectManager::getInstance() {
    [[maybe_unused]] static const bool registered =
        (Director::addResetStep(ResetStep::RESOURCES,
                                [] {
                                    if (!instance) return;
                                    instance->clearShadowObjects();
                                    std::exchange(instance, nullptr)->release();
                                }),
         true);
    if (!instance) instance = new GlobalEffectManager;
    return instance;
}

// --- Settings ---

void GlobalEffectManager::setShadowType(int type) {
    _shadowType = type == SHADOW_MAP_PCF || type == PLANAR ? static_cast<ShadowType>(type) : SHADOW_MAP;
    updateShadowMaps();
}

void GlobalEffectManager::setShadowTargetCameraFlag(unsigned short flag) {
    if (shadowMaps().targetCameraFlag == flag) return;
    shadowMaps().targetCameraFlag = flag;
    for (ShadowTexture* texture : shadowMaps().textures) texture->valid = false;
}

void GlobalEffectManager::setShadowGroundDir(const Vec3& direction) {
    const float sizes[] = {std::abs(direction.x), std::abs(direction.y), std::abs(direction.z)};
    _ground.axis = static_cast<int>(std::ranges::max_element(sizes) - sizes);
}

void GlobalEffectManager::setShadowMinimunDrawDistance(float distance) {
    constexpr float shortest = 512;
    if (distance < shortest) logDebugError("should not set DrawDistance smaller than :%f", shortest);
    _drawDistance = std::max(shortest, distance);
}

// --- Who takes part ---

void GlobalEffectManager::addShadowLight(DirectionLight* light) {
    if (_shadowType == PLANAR) {
        // Only the first casts planar shadows, and a new one takes its place.
        std::erase(_lights, light);
        _lights.insert(_lights.begin(), light);
    } else if (std::ranges::find(_lights, light) == _lights.end()) {
        _lights.push_back(light);
    }
    updateShadowMaps();
}

void GlobalEffectManager::removeShadowLight(DirectionLight* light) {
    std::erase(_lights, light);
    updateShadowMaps();
}

void GlobalEffectManager::addShadowCaster(const Node* caster) {
    _casters.insert(caster);
    checkShadowActive();
}

void GlobalEffectManager::removeShadowCaster(const Node* caster) {
    _casters.erase(caster);
    checkShadowActive();
}

void GlobalEffectManager::addShadowReceiver(const Mesh* receiver) {
    _receivers.insert(receiver);
    checkShadowActive();
}

void GlobalEffectManager::removeShadowReceiver(const Mesh* receiver) {
    _receivers.erase(receiver);
    checkShadowActive();
}

void GlobalEffectManager::clearShadowObjects() {
    _lights.clear();
    _casters.clear();
    _receivers.clear();
    shadowMaps() = {};
}

// --- Shadow maps ---

static DirectionalShadow& asOurs(ShadowTexture* texture) {
    return static_cast<DirectionalShadow&>(*texture);
}

/// One for each light, unless shadows are planar.
void GlobalEffectManager::updateShadowMaps() {
    const std::vector<RefPtr<ShadowTexture>> former = std::exchange(shadowMaps().textures, {});
    for (size_t i = 0; _shadowType != PLANAR && i < _lights.size(); ++i) {
        const auto known =
            std::ranges::find_if(former, [&](ShadowTexture* map) { return asOurs(map).light == _lights[i]; });
        shadowMaps().textures.push_back(known != former.end() ? *known
                                                              : RefPtr<ShadowTexture>::adopt(new DirectionalShadow(
                                                                    _lights[i], _shadowTextureSize)));
    }
    checkShadowActive();
}

void GlobalEffectManager::checkShadowActive() {
    shadowMaps().active = !shadowMaps().textures.empty() && !_casters.empty() && !_receivers.empty();
    if (shadowMaps().active) return;
    // They won't hear how the camera moves meanwhile.
    for (ShadowTexture* texture : shadowMaps().textures) texture->valid = false;
}

DirectionalShadow* GlobalEffectManager::getShadowTexture(uint32_t lightMask) const {
    for (ShadowTexture* texture : shadowMaps().textures) {
        DirectionalShadow& shadow = asOurs(texture);
        if (shadow.valid && shadow.light->isEnabled() && (shadow.light->getLightFlag() & lightMask)) return &shadow;
    }
    return nullptr;
}

const DirectionLight* GlobalEffectManager::getPlanarLight() const {
    if (_shadowType != PLANAR) return nullptr;
    const auto light = std::ranges::find_if(_lights, &BaseLight::isEnabled);
    return light == _lights.end() ? nullptr : *light;
}

}  // namespace engine
