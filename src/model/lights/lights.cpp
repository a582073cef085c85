#include "model/lights/lights.h"

#include <algorithm>
#include <cmath>

#include "base/Configuration.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "model/lights/GlobalEffectManager.h"
#include "model/lights/LightSet.h"

namespace engine {

template <typename Light>
static Light* makeLight(const Color3B& color) {
    auto* light = autoreleased(new Light);
    light->setColor(color);
    return light;
}

static bool hasRoom(const std::vector<Vec3>& colors, int configured) {
    return std::ssize(colors) < std::min(configured, LightSet::MOST_OF_A_KIND);
}

static void addPlaced(LightSet::Placed& lights, const Node& light, const Vec3& shine, float range) {
    lights.colors.push_back(shine);
    lights.positions.emplace_back(light.getNodeToWorldTransform().m + 12);
    lights.inverseRanges.push_back(1 / std::max(range, 1e-6f));
}

Vec3 ModelLight::getShine() const {
    const Color4F color(getDisplayedColor());
    return Vec3(color.r, color.g, color.b) * getIntensity();
}

void ModelLight::enableShadow(bool enabled) {
    BaseLight::enableShadow(enabled);
    if (enabled) logDebugError("ERROR:Other light type not support shadow!!");
}

// --- AimedLight ---

void AimedLight::setDirection(const Vec3& direction) {
    const float yaw = std::atan2(-direction.x, -direction.z);
    const float pitch = std::atan2(direction.y, std::hypot(direction.x, direction.z));
    Quaternion rotation({0, 1, 0}, yaw);
    rotation.multiply(Quaternion({1, 0, 0}, pitch));
    setRotationQuat(rotation);
    markChanged();
}

Vec3 AimedLight::getDirection() const {
    return -Vec3(getNodeToParentTransform().m + 8);
}

Vec3 AimedLight::getDirectionInWorld() const {
    return -Vec3(getNodeToWorldTransform().m + 8);
}

// --- AmbientLight ---

AmbientLight* AmbientLight::create(const Color3B& color) {
    return makeLight<AmbientLight>(color);
}

void AmbientLight::addTo(LightSet& set) const {
    set.ambient += getShine();
}

// --- DirectionLight ---

DirectionLight* DirectionLight::create(const Vec3& direction, const Color3B& color) {
    auto* light = makeLight<DirectionLight>(color);
    light->setDirection(direction);
    return light;
}

DirectionLight::~DirectionLight() {
    if (isShadowEnabled()) GlobalEffectManager::getInstance()->removeShadowLight(this);
}

void DirectionLight::addTo(LightSet& set) const {
    if (!hasRoom(set.directionalColors, Configuration::getInstance()->getMaxSupportDirLightInShader())) return;
    set.directionalColors.push_back(getShine());
    set.directions.push_back(getDirectionInWorld().getNormalized());
}

void DirectionLight::enableShadow(bool enabled) {
    BaseLight::enableShadow(enabled);
    GlobalEffectManager* effects = GlobalEffectManager::getInstance();
    enabled ? effects->addShadowLight(this) : effects->removeShadowLight(this);
}

void DirectionLight::onEnter() {
    AimedLight::onEnter();
    if (isShadowEnabled()) GlobalEffectManager::getInstance()->addShadowLight(this);
}

void DirectionLight::onLeave() {
    AimedLight::onLeave();
    if (isShadowEnabled()) GlobalEffectManager::getInstance()->removeShadowLight(this);
}

// --- PointLight ---

PointLight* PointLight::create(const Vec3& position, const Color3B& color, float range) {
    auto* light = makeLight<PointLight>(color);
    light->setPosition3D(position);
    light->range = range;
    return light;
}

void PointLight::addTo(LightSet& set) const {
    if (!hasRoom(set.points.colors, Configuration::getInstance()->getMaxSupportPointLightInShader())) return;
    addPlaced(set.points, *this, getShine(), range);
}

// --- SpotLight ---

SpotLight* SpotLight::create(const Vec3& direction, const Vec3& position, const Color3B& color, float innerAngle,
                             float outerAngle, float range) {
    auto* light = makeLight<SpotLight>(color);
    light->setDirection(direction);
    light->setPosition3D(position);
    light->setInnerAngle(innerAngle);
    light->setOuterAngle(outerAngle);
    light->range = range;
    return light;
}

void SpotLight::setInnerAngle(float angle) {
    _innerCosine = std::cos(angle);
    markChanged();
}

void SpotLight::setOuterAngle(float angle) {
    _outerCosine = std::cos(angle);
    markChanged();
}

void SpotLight::addTo(LightSet& set) const {
    if (!hasRoom(set.spots.colors, Configuration::getInstance()->getMaxSupportSpotLightInShader())) return;
    addPlaced(set.spots, *this, getShine(), range);
    set.spotDirections.push_back(getDirectionInWorld().getNormalized());
    // The shader's step between them is undefined unless they are in this order.
    set.innerCosines.push_back(std::max(_innerCosine, _outerCosine + 1e-6f));
    set.outerCosines.push_back(_outerCosine);
}

}  // namespace engine
