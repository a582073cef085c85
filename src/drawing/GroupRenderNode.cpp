#include "drawing/GroupRenderNode.h"

#include "base/autoreleased.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/clearBuffers.h"
#include "renderer/gl.h"
#include "scene/Director.h"

namespace engine {

GroupRenderNode* GroupRenderNode::create() {
    return autoreleased(new GroupRenderNode, &GroupRenderNode::init);
}

void GroupRenderNode::enable2DDepthTest(bool depthTest, bool depthWrite) {
    _depthTest = depthTest;
    _depthWrite = depthWrite;
}

void GroupRenderNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!_visible || _children.empty()) return;
    uint32_t flags = processParentFlags(parentTransform, parentFlags);
    bool onCamera = false;
    if (!visitCameraStep(flags, onCamera)) return;
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW);
    _director->loadMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    if (onCamera) _group.begin(*renderer, _globalZOrder, parentTransform, flags, [this] { beginDepth(); });
    visitChildren(renderer, flags, onCamera);
    if (onCamera) _group.end(*renderer, [this] { endDepth(); });
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

// --- While the group is drawn ---

void GroupRenderNode::beginDepth() {
    _savedDepthTest = GLStateCache::get(DrawSetting::DEPTH_TEST);
    _savedDepthWrite = GLStateCache::get(DrawSetting::DEPTH_WRITE);
    Renderer::getCurrent()->setDepthTest(_depthTest, _depthWrite);
    if (_clearDepth) clearBuffers(GL_DEPTH_BUFFER_BIT, {});
}

void GroupRenderNode::endDepth() {
    Renderer::getCurrent()->setDepthTest(_savedDepthTest, _savedDepthWrite);
}

}  // namespace engine
