#include "scene/Scene.h"

#include <algorithm>

#include "renderer/FrameBuffer.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "scene/NodeGroup.h"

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

void Scene::visitWithCamera(Camera& camera, Renderer* renderer, bool clearDirty) {
    Camera::setVisitingCamera(&camera);
    camera.getViewMatrix();
    const bool changed = camera.isViewChanged() || camera.isViewProjectionDirty();
    _director->loadMatrix(Director::MATRIX_STACK_PROJECTION, camera.getViewProjectionMatrixCached(clearDirty));
    visit(renderer, getNodeToParentTransform(), changed ? +FLAGS_CAMERA_CHANGED : 0u);
}

/// What is drawn next is what the camera sees.
void Scene::beginCamera(Camera& camera) {
    camera.apply();
    if (experimental::FrameBuffer* frameBuffer = camera.getFrameBuffer()) frameBuffer->clearFBO(false);
    _director->setDepthTest(camera.isDepthTest());
}

void Scene::render(Renderer* renderer) {
    // By index: a camera may leave while another one draws.
    const std::vector<Camera*>& cameras = getCameras();
    for (size_t i = 0; i < cameras.size(); ++i) {
        Camera* camera = cameras[i];
        if (!camera->isVisible()) continue;
        _director->pushMatrix(Director::MATRIX_STACK_PROJECTION);
        visitWithCamera(*camera, renderer);
        beginCamera(*camera);
        renderer->render(true);
        camera->restore();
        _director->popMatrix(Director::MATRIX_STACK_PROJECTION);
        camera->clearViewChanged();
    }
    Camera::setVisitingCamera(nullptr);
}

void Scene::queueRender() {
    Renderer* renderer = _director->getRenderer();
    const bool wasTransient = renderer->isTransientMode();
    renderer->setTransientMode(true);  // Each camera's visit needs commands of its own.
    NodeGroup::addStep(*renderer, *this, NodeGroup::firstOrder, [renderer] { renderer->clear(); });
    NodeGroup group(*this);
    std::vector<Camera*> cameras = getCameras();
    if (cameras.empty()) cameras.push_back(_defaultCamera);  // They join a scene when it runs.
    for (Camera* camera : cameras) {
        if (!camera->isVisible()) continue;
        group.begin(*renderer, _globalZOrder, Mat4::IDENTITY, 0, [this, camera, renderer] {
            _director->pushMatrix(Director::MATRIX_STACK_PROJECTION);
            _director->loadMatrix(Director::MATRIX_STACK_PROJECTION, camera->getViewProjectionMatrixCached(false));
            beginCamera(*camera);
            // In a render texture the scene is as large as in the window, and begins in the same corner.
            const Size& size = _director->getWinSize();
            if (renderer->renderTextureScissor.active && !camera->getFrameBuffer()) {
                glViewport(0, 0, static_cast<int>(size.width), static_cast<int>(size.height));
            }
        });
        _director->pushMatrix(Director::MATRIX_STACK_PROJECTION);
        visitWithCamera(*camera, renderer, false);
        _director->popMatrix(Director::MATRIX_STACK_PROJECTION);
        group.end(*renderer, [this, camera] {
            camera->restore();
            _director->popMatrix(Director::MATRIX_STACK_PROJECTION);
        });
    }
    Camera::setVisitingCamera(nullptr);
    renderer->setTransientMode(wasTransient);
    // The frame's own visit still has to learn what has moved.
    _transformUpdated = true;
}

void Scene::visitCamerasWithoutDrawing(Renderer* renderer) {
    // By index: a camera may leave while another one draws.
    const std::vector<Camera*>& cameras = getCameras();
    for (size_t i = 0; i < cameras.size(); ++i) {
        Camera* camera = cameras[i];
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
