#pragma once

#include "scene/Node.h"
#include "scene/NodeGroup.h"

namespace engine {

/// Draws its children as one group with a depth buffer of their own: by default it is cleared first, and flat things
/// neither read nor write it.
class GroupRenderNode : public Node {
public:
    static GroupRenderNode* create();

    void setClearDepth(bool clear) { _clearDepth = clear; }
    bool isClearDepth() const { return _clearDepth; }
    /// For flat things.
    void enable2DDepthTest(bool depthTest, bool depthWrite);

    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

protected:
    GroupRenderNode() : _group(*this) {}

private:
    void beginDepth();
    void endDepth();

    bool _clearDepth = true;
    bool _depthTest = false;
    bool _depthWrite = false;
    bool _savedDepthTest = false;
    bool _savedDepthWrite = false;
    NodeGroup _group;
};

}  // namespace engine
