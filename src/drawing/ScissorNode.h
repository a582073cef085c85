#pragma once

#include <optional>

#include "scene/Node.h"
#include "scene/NodeGroup.h"

namespace engine {

/// Cuts its children off at its own bounds. These are upright on the screen, however the node is turned.
class ScissorNode : public Node {
public:
    /// As large as the window.
    static ScissorNode* create();
    static ScissorNode* createWithSize(const Size& size);
    bool init() override;

    /// While off, its children are drawn whole, but those outside of the last bounds are still left out.
    void setEnabled(bool enabled);
    bool isEnabled() const { return _enabled; }

    // From the ancestors. What the node has and hands down is its own bounds within those.
    void setClipRect(const Rect& rect) override;
    void resetClipRect() override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

protected:
    ScissorNode() : _group(*this) {}

private:
    void updateScissorRect();
    void beginScissor(const Rect& rect);
    void endScissor();

    std::optional<Rect> _inheritedClipRect;
    bool _hasScissorRect = false;  // Not until it is visited while on.
    bool _scissorRectDirty = false;
    bool _enabled = true;
    bool _wasEnabledInGL = false;
    int _savedBox[4] = {};
    NodeGroup _group;
};

}  // namespace engine
