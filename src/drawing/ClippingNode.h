#pragma once

#include <optional>

#include "renderer/StencilStateManager.h"
#include "scene/Node.h"
#include "scene/NodeGroup.h"

namespace engine {

/// Shows its children only where another node, the stencil, draws something. The stencil isn't a child, but it follows
/// the clipping node and lives with it.
class ClippingNode : public Node {
public:
    static ClippingNode* create(Node* stencil = nullptr);
    /// Clips to a rectangle.
    static ClippingNode* createWithLayerColorSize(const Size& size);

    /// Ends the former stencil. The node itself and its ancestors are refused, with a log line.
    void setStencil(Node* stencil);
    Node* getStencil() const { return _stencil; }
    /// Below 1, pictures in the stencil count only where their alpha is higher.
    void setAlphaThreshold(float threshold) { _stencilState.setAlphaThreshold(threshold); }
    float getAlphaThreshold() const { return _stencilState.getAlphaThreshold(); }
    /// Shows the children outside of the stencil.
    void setInverted(bool inverted);
    bool isInverted() const { return _stencilState.isInverted(); }

    void setClipRect(const Rect& rect) override;
    void resetClipRect() override;
    void setContentSize(const Size& size) override;
    const Size& getContentSize() const override;
    void onEnter() override;
    void onEnterTransitionDidFinish() override;
    void onExitTransitionDidStart() override;
    void onExit() override;
    void onExitAndCleanup() override;
    void destroy() override;
    void setCameraMask(unsigned short mask, bool applyChildren = true) override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

protected:
    ClippingNode() : _group(*this) {}
    ~ClippingNode() override;

private:
    template <typename Function>
    void withStencil(Function function) const;
    void updateClipRect();
    void visitStencil(Renderer* renderer, uint32_t flags);

    RefPtr<Node> _stencil;
    mutable bool _isWithStencil = false;
    std::optional<Rect> _inheritedClipRect;
    StencilStateManager _stencilState;
    NodeGroup _group;
    CustomCommand _afterStencil;
};

}  // namespace engine
