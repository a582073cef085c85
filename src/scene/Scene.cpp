#include "scene/Scene.h"

#include <algorithm>

#include "base/autoreleased.h"
#include "scene/BaseLight.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "scene/NodeGroup.h"
#include "scene/SceneDrawing.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerCustom.h"

namespace engine {

Scene::Scene() {
    _ignoreAnchorPointForPosition = true;
    Node::setAnchorPoint({0.5f, 0.5f});
    _defaultCamera = Camera::create();
    addChild(_defaultCamera);
    _projectionListener = _eventDispatcher->addCustomEventListener(
        "director_projection_changed", [this](EventCustom*) { _defaultCamera->initDefault(); });
}

Scene::~Scene() {
    // Those of a running scene that was made a child of this one.
    while (!_cameras.empty()) _cameras.back()->setScene(nullptr);
    _eventDispatcher->removeEventListener(_projectionListener);
}

Scene* Scene::create() {
    return autoreleased(new Scene, &Scene::init);
}

Scene* Scene::createWithSize(const Size& size) {
    auto* scene = autoreleased(new Scene);
    scene->initWithSize(size);
    return scene;
}

bool Scene::init() {
    return initWithSize(_director->getWinSize());
}

bool Scene::initWithSize(const Size& size) {
    setContentSize(size);
    return true;
}

std::string Scene::getDescription() const {
    return "<Scene | tag = " + std::to_string(getTag()) + ">";
}

void Scene::removeAllChildren() {
    Node::removeAllChildren();
    addChild(_defaultCamera);
}

// --- Drawing ---

void Scene::render(Renderer*) {
    collectChangedLights();
    _director->getSceneDrawing().draw(*this, SceneDrawing::AT_ONCE);
    _changedLightMask = 0;
}

void Scene::queueRender() {
    Renderer* renderer = _director->getRenderer();
    const bool wasTransient = renderer->isTransientMode();
    renderer->setTransientMode(true);  // Each camera's visit needs commands of its own.
    NodeGroup::addStep(*renderer, *this, NodeGroup::firstOrder, [this, renderer] {
        renderer->clear();
        collectChangedLights();
    });
    _director->getSceneDrawing().draw(*this, SceneDrawing::QUEUED);
    renderer->setTransientMode(wasTransient);
    // The frame's own visit still has to learn what has moved.
    _transformUpdated = true;
}

bool Scene::renderWithCameraFlag(unsigned short flag) {
    collectChangedLights();
    return _director->getSceneDrawing().drawWithCameraFlag(*this, flag);
}

void Scene::visitCamerasWithoutDrawing(Renderer*) {
    _director->getSceneDrawing().draw(*this, SceneDrawing::NEVER);
}

// --- Cameras ---

void Scene::addCamera(Camera* camera) {
    _cameras.push_back(camera);
    _cameraOrderDirty = true;
}

void Scene::removeCamera(Camera* camera) {
    std::erase(_cameras, camera);
}

const std::vector<Camera*>& Scene::getCameras() {
    if (_cameraOrderDirty) {
        std::ranges::stable_sort(_cameras, {}, &Camera::getRenderOrder);
        _cameraOrderDirty = false;
    }
    return _cameras;
}

// --- Lights ---

void Scene::addLight(BaseLight* light) {
    if (!light->isEnabled() || std::ranges::find(_lights, light) != _lights.end()) return;
    _lights.push_back(light);
    updateLightMask();
}

void Scene::removeLight(BaseLight* light) {
    std::erase(_lights, light);
    updateLightMask();
}

void Scene::updateLightMask() {
    _lightMask = 0;
    for (const BaseLight* light : _lights) {
        if (light->isEnabled()) _lightMask |= light->getLightFlag();
    }
}

void Scene::collectChangedLights() {
    for (BaseLight* light : _lights) {
        if (!light->isEnabled() || !light->isChanged()) continue;
        _changedLightMask |= light->getLightFlag();
        light->clearChanged();
    }
}

}  // namespace engine
