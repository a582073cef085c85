#include "drawing/ScissorNode.h"

#include "base/autoreleased.h"
#include "platform/GLView.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "scene/Director.h"

namespace engine {

ScissorNode* ScissorNode::create() {
    return autoreleased(new ScissorNode, &ScissorNode::init);
}

ScissorNode* ScissorNode::createWithSize(const Size& size) {
    ScissorNode* node = create();
    node->setContentSize(size);
    return node;
}

bool ScissorNode::init() {
    setContentSize(_director->getWinSize());
    return true;
}

void ScissorNode::setEnabled(bool enabled) {
    if (_enabled == enabled) return;
    _enabled = enabled;
    // It may have moved while it was off.
    markTransformDirty();
}

void ScissorNode::setClipRect(const Rect& rect) {
    _inheritedClipRect = rect;
    _scissorRectDirty = true;
    if (!_hasScissorRect) Node::setClipRect(rect);
}

void ScissorNode::resetClipRect() {
    _inheritedClipRect.reset();
    _scissorRectDirty = true;
    _hasScissorRect = false;
    Node::resetClipRect();
}

void ScissorNode::updateScissorRect() {
    const Rect bounds = getViewBoundingBox();
    Node::setClipRect(_inheritedClipRect ? bounds.intersection(*_inheritedClipRect) : bounds);
    _hasScissorRect = true;
    _scissorRectDirty = false;
}

void ScissorNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!_visible) return;
    uint32_t flags = processParentFlags(parentTransform, parentFlags);
    bool onCamera = false;
    if (!visitCameraStep(flags, onCamera)) return;
    const bool changed = flags & FLAGS_DIRTY_MASK;
    if (_enabled && (changed || _scissorRectDirty)) updateScissorRect();
    const bool isEmpty = _hasClipRect && _clipRect.size.equals(Size::ZERO);
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW);
    _director->loadMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    if (onCamera && !isEmpty) {
        if (_enabled) {
            _group.begin(*renderer, _globalZOrder, _modelViewTransform, flags,
                         [this, rect = _clipRect] { beginScissor(rect); });
        }
        visitChildren(renderer, flags, true);
        if (_enabled) _group.end(*renderer, [this] { endScissor(); });
    } else if (!isEmpty || changed) {
        // Children may cast shadows or have another camera; and their transforms stay up to date.
        visitChildren(renderer, flags, false);
    }
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

// --- While the group is drawn ---

void ScissorNode::beginScissor(const Rect& rect) {
    _wasEnabledInGL = glIsEnabled(GL_SCISSOR_TEST);
    glGetIntegerv(GL_SCISSOR_BOX, _savedBox);
    if (!_wasEnabledInGL) glEnable(GL_SCISSOR_TEST);
    const Renderer::ScissorMapping& texture = Renderer::getCurrent()->renderTextureScissor;
    if (!texture.active) {
        _director->getOpenGLView()->setScissorInPoints(rect.origin.x, rect.origin.y, rect.size.width, rect.size.height);
        return;
    }
    glScissor(static_cast<int>((rect.origin.x - texture.originX) * texture.scaleX),
              static_cast<int>((rect.origin.y - texture.originY) * texture.scaleY),
              static_cast<int>(rect.size.width * texture.scaleX), static_cast<int>(rect.size.height * texture.scaleY));
}

void ScissorNode::endScissor() {
    if (!_wasEnabledInGL) glDisable(GL_SCISSOR_TEST);
    glScissor(_savedBox[0], _savedBox[1], _savedBox[2], _savedBox[3]);
}

}  // namespace engine
