#include "scene/Scene.h"

#include <algorithm>

#include "renderer/FrameBuffer.h"
#include "renderer/Renderer.h"
#include "scene/Camera.h"
#include "scene/Director.h"

namespace engine {

Scene::Scene() {
    _ignoreAnchorPointForPosition = true;
    Node::setAnchorPoint({0.5f, 0.5f});
    _defaultCamera = Camera::create();
    addChild(_defaultCamera);
}

Scene::~Scene() = default;

Scene* Scene::create() {
    auto* scene = new Scene;
    scene->autorelease();
    return scene->init() ? scene : nullptr;
}

Scene* Scene::createWithSize(const Size& size) {
    auto* scene = new Scene;
    scene->autorelease();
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
        std::stable_sort(_cameras.begin(), _cameras.end(),
                         [](const Camera* a, const Camera* b) { return a->getRenderOrder() < b->getRenderOrder(); });
        _cameraOrderDirty = false;
    }
    return _cameras;
}

// --- Drawing ---

void Scene::visitWithCamera(Camera& camera, Renderer* renderer) {
    Camera::setVisitingCamera(&camera);
    camera.getViewMatrix();
    const bool changed = camera.isViewChanged() || camera.isViewProjectionDirty();
    _director->loadMatrix(Director::MATRIX_STACK_PROJECTION, camera.getViewProjectionMatrixCached(true));
    visit(renderer, getNodeToParentTransform(), changed ? +FLAGS_CAMERA_CHANGED : 0u);
}

void Scene::render(Renderer* renderer) {
    const std::vector<Camera*> cameras = getCameras();
    for (Camera* camera : cameras) {
        if (!camera->isVisible()) continue;
        _director->pushMatrix(Director::MATRIX_STACK_PROJECTION);
        visitWithCamera(*camera, renderer);
        camera->apply();
        if (experimental::FrameBuffer* frameBuffer = camera->getFrameBuffer()) frameBuffer->clearFBO(false);
        _director->setDepthTest(camera->isDepthTest());
        renderer->render(true);
        camera->restore();
        _director->popMatrix(Director::MATRIX_STACK_PROJECTION);
        camera->clearViewChanged();
    }
    Camera::setVisitingCamera(nullptr);
}

void Scene::visitCamerasWithoutDrawing(Renderer* renderer) {
    const std::vector<Camera*> cameras = getCameras();
    for (Camera* camera : cameras) {
        if (!camera->isVisible()) continue;
        _director->pushMatrix(Director::MATRIX_STACK_PROJECTION);
        visitWithCamera(*camera, renderer);
        renderer->clean();
        _director->popMatrix(Director::MATRIX_STACK_PROJECTION);
        camera->clearViewChanged();
    }
    Camera::setVisitingCamera(nullptr);
}

}  // namespace engine
