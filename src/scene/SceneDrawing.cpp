#include <algorithm>
#include <array>
#include <utility>

#include "renderer/GraphicsCard.h"
#include "renderer/PostProcessHooks.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "scene/NodeGroup.h"
#include "scene/Scene.h"
#include "scene/ShadowMaps.h"

namespace engine {

ShadowMaps shadowMaps;

// A scene gets into the frame camera by camera: the visit queues what the camera sees, then the renderer draws that
// into the camera's target. Before them come the shadows: the same, seen from each light that casts them.
//
// The queued form puts the same steps into the renderer as commands, a group for each camera.

/// Nodes remember whether they are in view, but not in whose. Did another camera see this one's nodes last?
static bool takesOverNodes(const Camera& camera) {
    static std::array<int, 16> lastCameras;  // For each bit of a camera mask.
    bool takesOver = false;
    for (size_t bit = 0; bit < lastCameras.size(); ++bit) {
        if (!(camera.getCameraFlag() & (1u << bit))) continue;
        takesOver |= std::exchange(lastCameras[bit], camera.getObjectId()) != camera.getObjectId();
    }
    return takesOver;
}

/// Makes it the visiting camera and tells the nodes whether its view has changed.
static uint32_t beginVisit(Camera& camera) {
    Camera::setVisitingCamera(&camera);
    camera.getViewMatrix();
    const bool changed = takesOverNodes(camera) || camera.isViewChanged() || camera.isViewProjectionDirty();
    return changed ? +Node::FLAGS_CAMERA_CHANGED : 0u;
}

/// `isFrame`: the nodes have learnt that the view changed.
static void pushProjection(Director& director, Camera& camera, bool isFrame) {
    director.pushMatrix(Director::MATRIX_STACK_PROJECTION);
    director.loadMatrix(Director::MATRIX_STACK_PROJECTION, camera.getViewProjectionMatrixCached(isFrame));
}

/// Shadow maps hold depth only. It is pushed away a little from the light, so that no surface shades itself.
static void setShadowMapState(bool on) {
    if (GraphicsCard::getInstance()->supportsOESDepthTexture()) glColorMask(!on, !on, !on, !on);
    if (on) {
        glEnable(GL_POLYGON_OFFSET_FILL);
        glPolygonOffset(1, 1);
    } else {
        glDisable(GL_POLYGON_OFFSET_FILL);
    }
}

// --- At once ---

void Scene::visitWithCamera(Renderer* renderer, Camera& camera, uint32_t flags) {
    pushProjection(*_director, camera, true);
    visit(renderer, Mat4::IDENTITY, flags);
}

void Scene::endVisit(Camera& camera) {
    _director->popMatrix(Director::MATRIX_STACK_PROJECTION);
    camera.clearViewChanged();
}

void Scene::drawWithCamera(Renderer* renderer, Camera& camera, bool clearsTarget) {
    visitWithCamera(renderer, camera, beginVisit(camera));
    postProcessHooks.renderGlow(renderer);
    camera.apply();
    if (clearsTarget) camera.clearBackground();
    _director->setDepthTest(camera.isDepthTest());
    renderer->render(true);
    camera.restore();
    endVisit(camera);
}

void Scene::render(Renderer* renderer) {
    collectChangedLights();
    drawShadows(renderer, false);
    // By index: a camera may leave while another one draws.
    const std::vector<Camera*>& cameras = getCameras();
    for (size_t i = 0; i < cameras.size(); ++i) {
        if (cameras[i]->isVisible()) drawWithCamera(renderer, *cameras[i], true);
    }
    _changedLightMask = 0;
    Camera::setVisitingCamera(nullptr);
}

bool Scene::renderWithCameraFlag(unsigned short flag) {
    Renderer* renderer = _director->getRenderer();
    collectChangedLights();
    drawShadows(renderer, false);
    const auto camera = std::ranges::find(_cameras, flag, &Camera::getCameraFlag);
    const bool found = camera != _cameras.end() && (*camera)->isVisible();
    if (found) {
        renderer->clear();
        drawWithCamera(renderer, **camera, false);
    }
    Camera::setVisitingCamera(nullptr);
    return found;
}

void Scene::visitCamerasWithoutDrawing(Renderer* renderer) {
    const std::vector<Camera*>& cameras = getCameras();
    for (size_t i = 0; i < cameras.size(); ++i) {
        Camera& camera = *cameras[i];
        if (!camera.isVisible()) continue;
        visitWithCamera(renderer, camera, beginVisit(camera));
        renderer->clean();
        endVisit(camera);
    }
    Camera::setVisitingCamera(nullptr);
}

// --- Shadows ---

void Scene::drawShadows(Renderer* renderer, bool queued) {
    const bool settingsDirty = std::exchange(shadowMaps.settingsDirty, false);
    if (!shadowMaps.active) return;

    renderer->renderingGlobalEffects = true;
    Camera* mainCamera = _director->getVisibleCameraByFlag(shadowMaps.targetCameraFlag);
    for (const RefPtr<ShadowTexture>& shadow : shadowMaps.textures) {
        if (!shadow->lightCamera) continue;
        shadow->startFrame(mainCamera, settingsDirty);
        if (!shadow->valid) continue;
        // The light's camera stands in no scene, so nobody else brings its transform up to date.
        Camera& camera = *shadow->lightCamera;
        const uint32_t flags = camera.processParentFlags(Mat4::IDENTITY, 0) | beginVisit(camera);
        if (queued) {
            queueVisit(renderer, camera, flags, true);
        } else {
            drawShadowMap(renderer, camera, flags);
        }
        camera.clearViewChanged();
    }
    renderer->renderingGlobalEffects = false;
}

void Scene::drawShadowMap(Renderer* renderer, Camera& camera, uint32_t flags) {
    visitWithCamera(renderer, camera, flags);
    camera.apply();
    camera.clearBackground();
    setShadowMapState(true);
    _director->setDepthTest(camera.isDepthTest());
    renderer->render(false);
    setShadowMapState(false);
    camera.restore();
    endVisit(camera);
}

// --- Queued ---

void Scene::queueRender() {
    Renderer* renderer = _director->getRenderer();
    const bool wasTransient = renderer->isTransientMode();
    renderer->setTransientMode(true);  // Each camera's visit needs commands of its own.
    NodeGroup::addStep(*renderer, *this, NodeGroup::firstOrder, [this, renderer] {
        renderer->clear();
        collectChangedLights();
    });
    drawShadows(renderer, true);
    std::vector<Camera*> cameras = getCameras();
    if (cameras.empty()) cameras.push_back(_defaultCamera);  // They join a scene when it runs.
    for (Camera* camera : cameras) {
        if (camera->isVisible()) queueVisit(renderer, *camera, beginVisit(*camera), false);
    }
    Camera::setVisitingCamera(nullptr);
    renderer->setTransientMode(wasTransient);
    // The frame's own visit still has to learn what has moved.
    _transformUpdated = true;
}

void Scene::queueVisit(Renderer* renderer, Camera& camera, uint32_t flags, bool isShadowMap) {
    const RefPtr<Camera> kept = &camera;
    NodeGroup group(*this, NodeGroup::everyOrder);
    const auto outerScissor = std::make_shared<Renderer::ScissorMapping>();
    group.begin(*renderer, _globalZOrder, Mat4::IDENTITY, 0, [=, this] {
        *outerScissor = renderer->renderTextureScissor;
        beforeCameraVisit(*kept, isShadowMap);
    });
    pushProjection(*_director, camera, false);
    visit(renderer, Mat4::IDENTITY, flags);
    _director->popMatrix(Director::MATRIX_STACK_PROJECTION);
    group.end(*renderer, [=, this] {
        afterCameraVisit(*kept, isShadowMap);
        renderer->renderTextureScissor = *outerScissor;
    });
}

void Scene::beforeCameraVisit(Camera& camera, bool isShadowMap) {
    pushProjection(*_director, camera, false);
    camera.apply();
    // In a render texture the scene is as large as in the window, and begins in the same corner.
    if (_director->getRenderer()->renderTextureScissor.active && !camera.getFrameBuffer()) {
        const Size& size = _director->getWinSize();
        glViewport(0, 0, static_cast<int>(size.width), static_cast<int>(size.height));
        _director->getRenderer()->renderTextureScissor = {.active = true};
    }
    camera.clearBackground();
    _director->setDepthTest(camera.isDepthTest());
    if (isShadowMap) setShadowMapState(true);
}

void Scene::afterCameraVisit(Camera& camera, bool isShadowMap) {
    if (isShadowMap) setShadowMapState(false);
    camera.restore();
    _director->popMatrix(Director::MATRIX_STACK_PROJECTION);
}

}  // namespace engine
