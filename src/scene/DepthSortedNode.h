#pragma once

#include "scene/Node.h"

namespace engine {

/// A node with a transparent picture that is sorted as a whole: an effect, or particles. The larger its depth key, the
/// earlier it is drawn.
class DepthSortedNode : public Node {
public:
    /// It is drawn before other transparent things, wherever it stands.
    void enablePriorDraw(uint8_t prior) { _priorDraw = prior; }

    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

protected:
    /// Comes before the children and the node itself are drawn; false when the node itself isn't. The flags are those
    /// that the children get.
    virtual bool prepareDraw(Renderer& renderer, uint32_t& flags, bool onCamera) = 0;
    /// The key, from how far away the node is (24 bits).
    virtual uint32_t sortKeyFor(uint32_t depth, uint32_t flags) const = 0;

private:
    void updateSortKey(uint32_t flags);

    uint8_t _priorDraw = 0;
};

}  // namespace engine
