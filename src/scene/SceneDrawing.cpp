#include "scene/SceneDrawing.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "scene/Director.h"
#include "scene/NodeGroup.h"
#include "scene/Scene.h"

namespace engine {

void SceneDrawing::draw(Scene& scene, When when) {
    if (when != NEVER) drawShadows(scene, when);
    // By index: a camera may leave while another one draws.
    const std::vector<Camera*>& cameras = scene.getCameras();
    for (size_t i = 0; i < cameras.size(); ++i) {
        if (cameras[i]->isVisible()) drawCamera(scene, *cameras[i], CameraPass::PICTURE, when);
    }
    // Cameras join a scene when it runs.
    if (cameras.empty()) drawCamera(scene, *scene.getDefaultCamera(), CameraPass::PICTURE, when);
    Camera::setVisitingCamera(nullptr);
}

bool SceneDrawing::drawWithCameraFlag(Scene& scene, unsigned short flag) {
    drawShadows(scene, AT_ONCE);
    const auto& cameras = scene.getCameras();
    const auto camera = std::ranges::find(cameras, flag, &Camera::getCameraFlag);
    const bool found = camera != cameras.end() && (*camera)->isVisible();
    if (found) {
        _director.getRenderer()->clear();
        drawCamera(scene, **camera, CameraPass::PICTURE_OVER, AT_ONCE);
    }
    Camera::setVisitingCamera(nullptr);
    return found;
}

void SceneDrawing::drawShadows(Scene& scene, When when) {
    const bool settingsDirty = std::exchange(shadowMaps.settingsDirty, false);
    if (!shadowMaps.active) return;

    Renderer& renderer = *_director.getRenderer();
    renderer.renderingGlobalEffects = true;
    Camera* mainCamera = _director.getVisibleCameraByFlag(shadowMaps.targetCameraFlag);
    for (const RefPtr<ShadowTexture>& shadow : shadowMaps.textures) {
        if (!shadow->lightCamera) continue;
        shadow->startFrame(mainCamera, settingsDirty);
        if (!shadow->valid) continue;
        // The light's camera stands in no scene, so nobody else brings its transform up to date.
        const uint32_t flags = shadow->lightCamera->processParentFlags(Mat4::IDENTITY, 0);
        drawCamera(scene, *shadow->lightCamera, CameraPass::SHADOW_MAP, when, flags);
        shadow->lightCamera->clearViewChanged();
    }
    renderer.renderingGlobalEffects = false;
}

void SceneDrawing::drawCamera(Scene& scene, Camera& camera, CameraPass::Kind kind, When when, uint32_t flags) {
    Renderer& renderer = *_director.getRenderer();
    if (when == QUEUED) {
        const auto pass = std::make_shared<CameraPass>(_director, camera, kind);
        NodeGroup group(scene, NodeGroup::everyOrder);
        group.begin(renderer, scene.getGlobalZOrder(), Mat4::IDENTITY, 0, [pass] { pass->begin(); });
        visit(scene, camera, when, flags);
        group.end(renderer, [pass] { pass->end(); });
        return;
    }
    visit(scene, camera, when, flags);
    if (when == NEVER) return renderer.clean();
    CameraPass pass(_director, camera, kind);
    pass.begin();
    renderer.render(true);
    pass.end();
}

/// Tells the nodes whether the camera's view has changed. After a queued visit the frame's own still has to.
void SceneDrawing::visit(Scene& scene, Camera& camera, When when, uint32_t flags) {
    Renderer& renderer = *_director.getRenderer();
    Camera::setVisitingCamera(&camera);
    camera.getViewMatrix();
    if (takesOverNodes(camera) || camera.isViewChanged() || camera.isViewProjectionDirty()) {
        flags |= Node::FLAGS_CAMERA_CHANGED;
    }
    _director.pushMatrix(Director::MATRIX_STACK_PROJECTION, camera.getViewProjectionMatrixCached(when != QUEUED));
    scene.visit(&renderer, Mat4::IDENTITY, flags);
    if (when == AT_ONCE) renderer.postProcess.renderGlow(&renderer);
    _director.popMatrix(Director::MATRIX_STACK_PROJECTION);
    if (when != QUEUED) camera.clearViewChanged();
}

/// Nodes remember whether they are in view, but not in whose. Did another camera see this one's nodes last?
bool SceneDrawing::takesOverNodes(const Camera& camera) {
    bool takesOver = false;
    for (size_t bit = 0; bit < _lastCameras.size(); ++bit) {
        if (!(camera.getCameraFlag() & (1u << bit))) continue;
        takesOver |= std::exchange(_lastCameras[bit], camera.getObjectId()) != camera.getObjectId();
    }
    return takesOver;
}

}  // namespace engine
