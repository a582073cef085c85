#pragma once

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

    /// Ends the former stencil.
    void setStencil(Node* stencil);
    Node* getStencil() const { return _stencil; }
    /// Below 1, the stencil counts only where its alpha is higher.
    void setAlphaThreshold(float threshold) { _stencilState.setAlphaThreshold(threshold); }
    float getAlphaThreshold() const { return _stencilState.getAlphaThreshold(); }
    /// Shows the children outside of the stencil.
    void setInverted(bool inverted);
    bool isInverted() const { return _stencilState.isInverted(); }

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
    void updateClipRect();
    void visitStencil(Renderer* renderer, uint32_t flags);

    RefPtr<Node> _stencil;
    StencilStateManager _stencilState;
    NodeGroup _group;
    CustomCommand _afterStencil;
};

}  // namespace engine
