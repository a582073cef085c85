#include "scene/ClippingNode.h"

#include "renderer/GLProgramCache.h"
#include "renderer/ProgramKey.h"
#include "renderer/Renderer.h"
#include "scene/Director.h"
#include "scene/LayerColor.h"

namespace engine {

ClippingNode* ClippingNode::create(Node* stencil) {
    auto* node = new ClippingNode;
    node->autorelease();
    node->setStencil(stencil);
    return node->init() ? node : nullptr;
}

ClippingNode* ClippingNode::createWithLayerColorSize(const Size& size) {
    ClippingNode* node = create(LayerColor::create({0, 0, 0, 0}, size.width, size.height));
    node->setContentSize(size);
    return node;
}

ClippingNode::~ClippingNode() {
    if (_stencil) _stencil->stopAllActions();
}

// --- The stencil ---

void ClippingNode::setStencil(Node* stencil) {
    if (_stencil == stencil) return;
    if (_stencil) _stencil->destroy();
    _stencil = stencil;
    markTransformDirty();
}

void ClippingNode::setInverted(bool inverted) {
    _stencilState.setInverted(inverted);
    markTransformDirty();
}

void ClippingNode::setContentSize(const Size& size) {
    Node::setContentSize(size);
    if (_stencil) _stencil->setContentSize(size);
}

const Size& ClippingNode::getContentSize() const {
    return _stencil ? _stencil->getContentSize() : Node::getContentSize();
}

void ClippingNode::setCameraMask(unsigned short mask, bool applyChildren) {
    Node::setCameraMask(mask, applyChildren);
    if (_stencil) _stencil->setCameraMask(mask, applyChildren);
}

void ClippingNode::onEnter() {
    Node::onEnter();
    if (_stencil) _stencil->onEnter();
}
void ClippingNode::onEnterTransitionDidFinish() {
    Node::onEnterTransitionDidFinish();
    if (_stencil) _stencil->onEnterTransitionDidFinish();
}
void ClippingNode::onExitTransitionDidStart() {
    if (_stencil) _stencil->onExitTransitionDidStart();
    Node::onExitTransitionDidStart();
}
void ClippingNode::onExit() {
    if (_stencil) _stencil->onExit();
    Node::onExit();
}
void ClippingNode::onExitAndCleanup() {
    if (_stencil) _stencil->onExitAndCleanup();
    Node::onExitAndCleanup();
}
void ClippingNode::destroy() {
    if (_stencil) _stencil->destroy();
    Node::destroy();
}

// --- Drawing ---

/// Children outside of the node's bounds are left out before any stencil work.
void ClippingNode::updateClipRect() {
    if (!_stencil) return;
    // Inverted, it is the outside that shows.
    const bool hasBounds = !isInverted() && !_contentSize.equals(Size::ZERO);
    const bool inherits = _parent && _parent->hasClipRect();
    if (!hasBounds && !inherits) {
        if (_hasClipRect) resetClipRect();
        _insideClipRect = true;
        return;
    }
    Rect rect = hasBounds ? getViewBoundingBox() : _parent->getClipRect();
    if (hasBounds && inherits) rect = rect.intersection(_parent->getClipRect());
    setClipRect(rect);
    _insideClipRect = !rect.size.equals(Size::ZERO);
}

static void setProgramOfAll(Node& node, GLProgram* program) {
    node.setGLProgram(program);
    for (Node* child : node.getChildren()) setProgramOfAll(*child, program);
}

void ClippingNode::visitStencil(Renderer* renderer, uint32_t flags) {
    if (!_stencil) return;
    // It may have new children, which must also be drawn before the rest.
    _stencil->setGlobalZOrderRecursive(NodeGroup::firstOrder);
    if (getAlphaThreshold() < 1) {
        setProgramOfAll(*_stencil, GLProgramCache::getInstance()->getGLProgram(
                                       ProgramKey::POSITION_TEXTURE_COLOR_ALPHA_TEST_NO_MV));
    }
    _stencil->visit(renderer, _modelViewTransform, flags);
}

void ClippingNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!_visible || _children.empty()) return;
    uint32_t flags = processParentFlags(parentTransform, parentFlags);
    if (flags & FLAGS_DIRTY_MASK) updateClipRect();
    bool onCamera = false;
    if (!visitCameraStep(flags, onCamera)) return;
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW);
    _director->loadMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    if (onCamera && _insideClipRect) {
        _group.begin(*renderer, _globalZOrder, parentTransform, flags, [this] { _stencilState.onBeforeVisit(); });
        visitStencil(renderer, flags);
        NodeGroup::addStep(*renderer, *this, _afterStencil, NodeGroup::firstOrder,
                           [this] { _stencilState.onAfterDrawStencil(); });
        visitChildren(renderer, flags, true);
        _group.end(*renderer, [this] { _stencilState.onAfterVisit(); });
    } else if (flags & FLAGS_DIRTY_MASK) {
        // Their transforms stay up to date.
        if (_insideClipRect) visitStencil(renderer, flags);
        visitChildren(renderer, flags, false);
    }
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

}  // namespace engine
