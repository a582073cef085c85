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
    void setEnabled(bool enabled) { _enabled = enabled; }
    bool isEnabled() const { return _enabled; }

    /// What the children inherit: the bounds within those of the ancestors.
    Rect getClipRect() const override { return _scissorRect.value_or(_clipRect); }
    void setClipRect(const Rect& rect) override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

protected:
    ScissorNode() : _group(*this) {}

private:
    void updateScissorRect();
    void beginScissor(const Rect& rect);
    void endScissor();

    std::optional<Rect> _scissorRect;  // None until the first visit.
    bool _scissorRectDirty = false;
    bool _enabled = true;
    bool _wasEnabledInGL = false;
    int _savedBox[4] = {};
    NodeGroup _group;
};

}  // namespace engine
