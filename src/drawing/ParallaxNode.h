#pragma once

#include <optional>
#include <vector>

#include "scene/Node.h"

namespace engine {

/// Its children follow its movement by a ratio each, so that layers slide past one another.
class ParallaxNode : public Node {
public:
    static ParallaxNode* create();

    /// A ratio of 0 stands still on the screen, 1 moves with the node.
    void addChild(Node* child, int localZOrder, const Vec2& ratio, const Vec2& offset);
    // Without a ratio there is no place for a child: these add nothing.
    using Node::addChild;
    void addChild(Node*, int, int) override {}
    void addChild(Node*, int, const std::string&) override {}

    void removeChild(Node* child, bool cleanup = true) override;
    void destroyChild(Node* child) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

private:
    struct Layer {
        Node* child;
        Vec2 ratio;
        Vec2 offset;
    };
    /// The positions of the node and all its ancestors together.
    Vec2 absolutePosition() const;
    static void place(const Layer& layer, const Vec2& absolute);
    void forget(Node* child);

    std::vector<Layer> _layers;         // One for each child.
    std::optional<Vec2> _lastPosition;  // What all children were placed for.
};

}  // namespace engine
