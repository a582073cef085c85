#include "scene/BaseLight.h"

#include <utility>

#include "scene/Scene.h"

namespace engine {

void BaseLight::setLightFlag(uint32_t flag) {
    if (_lightFlag == flag) return;
    _lightFlag = flag;
    markChanged();
    if (_scene) _scene->updateLightMask();
}

void BaseLight::setEnabled(bool enabled) {
    if (_enabled == enabled) return;
    _enabled = enabled;
    markChanged();
    if (!_scene) return;
    // The scene doesn't know lights that came to it switched off.
    if (enabled) _scene->addLight(this);
    _scene->updateLightMask();
}

void BaseLight::setIntensity(float intensity) {
    _intensity = intensity;
    markChanged();
}

void BaseLight::onEnter() {
    Node::onEnter();
    _scene = getScene();
    if (_scene) _scene->addLight(this);
}

void BaseLight::onLeave() {
    if (Scene* scene = std::exchange(_scene, nullptr)) scene->removeLight(this);
}

}  // namespace engine
