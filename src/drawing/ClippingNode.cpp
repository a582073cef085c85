#include "drawing/ClippingNode.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "drawing/DrawNode.h"
#include "drawing/LayerColor.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/ProgramKey.h"
#include "scene/Director.h"

namespace engine {

ClippingNode* ClippingNode::create(Node* stencil) {
    auto* node = autoreleased(new ClippingNode);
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

/// A script may put the node below its own stencil: then what is passed on goes round only once.
template <typename Function>
void ClippingNode::withStencil(Function function) const {
    if (!_stencil || _isWithStencil) return;
    _isWithStencil = true;
    function(*_stencil);
    _isWithStencil = false;
}

void ClippingNode::setStencil(Node* stencil) {
    if (_stencil == stencil) return;
    for (const Node* node = this; node; node = node->getParent()) {
        if (node == stencil) return logError("ERROR:A clipping node can't be a part of its own stencil");
    }
    withStencil([](Node& former) { former.destroy(); });
    _stencil = stencil;
    markTransformDirty();
}

void ClippingNode::setInverted(bool inverted) {
    _stencilState.setInverted(inverted);
    markTransformDirty();
}

void ClippingNode::setContentSize(const Size& size) {
    Node::setContentSize(size);
    withStencil([&](Node& stencil) { stencil.setContentSize(size); });
}

const Size& ClippingNode::getContentSize() const {
    const Size* size = &Node::getContentSize();
    withStencil([&](Node& stencil) { size = &stencil.getContentSize(); });
    return *size;
}

void ClippingNode::setCameraMask(unsigned short mask, bool applyChildren) {
    Node::setCameraMask(mask, applyChildren);
    withStencil([&](Node& stencil) { stencil.setCameraMask(mask, applyChildren); });
}

void ClippingNode::onEnter() {
    Node::onEnter();
    withStencil([](Node& stencil) { stencil.onEnter(); });
}
void ClippingNode::onEnterTransitionDidFinish() {
    Node::onEnterTransitionDidFinish();
    withStencil([](Node& stencil) { stencil.onEnterTransitionDidFinish(); });
}
void ClippingNode::onExitTransitionDidStart() {
    withStencil([](Node& stencil) { stencil.onExitTransitionDidStart(); });
    Node::onExitTransitionDidStart();
}
void ClippingNode::onExit() {
    withStencil([](Node& stencil) { stencil.onExit(); });
    Node::onExit();
}
void ClippingNode::onExitAndCleanup() {
    withStencil([](Node& stencil) { stencil.onExitAndCleanup(); });
    Node::onExitAndCleanup();
}
void ClippingNode::destroy() {
    withStencil([](Node& stencil) { stencil.destroy(); });
    Node::destroy();
}

// --- Drawing ---

void ClippingNode::setClipRect(const Rect& rect) {
    _inheritedClipRect = rect;
    Node::setClipRect(rect);
}

void ClippingNode::resetClipRect() {
    _inheritedClipRect.reset();
    Node::resetClipRect();
}

/// Children outside of the node's bounds are left out before any stencil work.
void ClippingNode::updateClipRect() {
    if (!_stencil) return;
    std::optional<Rect> rect = _inheritedClipRect;
    // Inverted, it is the outside that shows.
    if (!isInverted() && !_contentSize.equals(Size::ZERO)) {
        rect = rect ? getViewBoundingBox().intersection(*rect) : getViewBoundingBox();
    }
    if (rect) {
        Node::setClipRect(*rect);
    } else if (_hasClipRect) {
        Node::resetClipRect();
    }
    _insideClipRect = !rect || !rect->size.equals(Size::ZERO);
}

static void setProgramOfPictures(Node& node, GLProgram* program) {
    // Plain shapes have no picture whose alpha could be tested: they count whole.
    if (!dynamic_cast<LayerColor*>(&node) && !dynamic_cast<DrawNode*>(&node)) node.setGLProgram(program);
    for (Node* child : node.getChildren()) setProgramOfPictures(*child, program);
}

void ClippingNode::visitStencil(Renderer* renderer, uint32_t flags) {
    withStencil([&](Node& stencil) {
        // It may have new children, which must also be drawn before the rest.
        stencil.setGlobalZOrderRecursive(NodeGroup::firstOrder);
        if (getAlphaThreshold() < 1) {
            setProgramOfPictures(stencil, GLProgramCache::getInstance()->getGLProgram(
                                              ProgramKey::POSITION_TEXTURE_COLOR_ALPHA_TEST_NO_MV));
        }
        stencil.visit(renderer, _modelViewTransform, flags);
    });
}

/// Says once why a mask has no effect in a render texture.
static void checkStencilBuffer() {
    static bool said = false;
    if (said || !Renderer::getCurrent()->renderTextureScissor.active || getGLInteger(GL_STENCIL_BITS) > 0) return;
    said = true;
    log("Warning: a clipping node masks nothing in a render texture that was made without \"stencil\"");
}

void ClippingNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!_visible || _children.empty() || _isWithStencil) return;
    uint32_t flags = processParentFlags(parentTransform, parentFlags);
    if (flags & FLAGS_DIRTY_MASK) updateClipRect();
    bool onCamera = false;
    if (!visitCameraStep(flags, onCamera)) return;
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW);
    _director->loadMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    if (onCamera && _insideClipRect) {
        _group.begin(*renderer, _globalZOrder, parentTransform, flags, [this] {
            checkStencilBuffer();
            _stencilState.onBeforeVisit();
        });
        visitStencil(renderer, flags);
        NodeGroup::addStep(*renderer, *this, _afterStencil, NodeGroup::firstOrder,
                           [this] { _stencilState.onAfterDrawStencil(); });
        visitChildren(renderer, flags, true);
        _group.end(*renderer, [this] { _stencilState.onAfterVisit(); });
    } else if (_insideClipRect || (flags & FLAGS_DIRTY_MASK)) {
        // Children may cast shadows or have another camera; and their transforms stay up to date.
        if (_insideClipRect && (flags & FLAGS_DIRTY_MASK)) visitStencil(renderer, flags);
        visitChildren(renderer, flags, false);
    }
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

}  // namespace engine
