#include "scene/DepthSortedNode.h"

#include "renderer/Renderer.h"
#include "scene/Camera.h"
#include "scene/Director.h"

namespace engine {

void DepthSortedNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!_visible) return;
    uint32_t flags = processParentFlags(parentTransform, parentFlags);
    bool onCamera = false;
    if (!visitCameraStep(flags, onCamera)) return;
    // A light's camera, which only asks for shadows, sorts nothing.
    if (onCamera && !renderer->renderingGlobalEffects) updateSortKey(flags);
    const bool drawsItself = prepareDraw(*renderer, flags, onCamera);
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    visitChildren(renderer, flags, drawsItself);
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

void DepthSortedNode::updateSortKey(uint32_t flags) {
    const Camera* camera = Camera::getVisitingCamera();
    if (!camera) return;
    if (!(flags & FLAGS_DEPTH_KEY_TO_CHILDREN)) {
        const uint32_t depth = camera->getViewDepthKey(_modelViewTransform) & 0xFFFFFF;
        _cameraDepthKey = uint32_t{_priorDraw} << 26 | sortKeyFor(depth, flags);
        if (!_noDepthTest) return;
    }
    for (Node* child : _children) child->setCameraDepthKey(_cameraDepthKey, false);
}

}  // namespace engine
