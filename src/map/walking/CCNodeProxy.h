#pragma once

#include "map/Cell.h"
#include "scene/Node.h"
#include "scene/SiblingFollower.h"

namespace engine {

/// Stands for a script's node, wherever that is in the scene. The proxy has the exact position, and the node the
/// nearest whole one, so that its picture stays sharp.
class CCNodeProxy : public Node, public SiblingFollower {
public:
    Node* getNode() const { return _node; }
    const Vec2& getPos() const { return _position; }
    /// Puts both there.
    virtual void setPos(const Vec2& position) {
        _position = position;
        _node->setPosition(static_cast<float>(truncated(position.x + 0.5)),
                           static_cast<float>(truncated(position.y + 0.5)));
    }

    /// There is nothing to see of it.
    void visit(Renderer*, const Mat4&, uint32_t) override {}

protected:
    explicit CCNodeProxy(Node& node) : _node(&node) { _position = node.getPosition(); }

    const RefPtr<Node> _node;
};

}  // namespace engine
