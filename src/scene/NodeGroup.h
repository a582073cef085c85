#pragma once

#include <functional>

#include "renderer/CustomCommand.h"
#include "renderer/GroupCommand.h"

namespace engine {

class Node;
class Renderer;

/// Draws what a node's subtree queues as one group, after one step and before another, which change GL's state.
class NodeGroup {
public:
    using Step = std::function<void()>;
    /// The global orders of the steps: before and behind all that nodes have.
    static constexpr float firstOrder = -9999;
    static constexpr float lastOrder = 9999;

    explicit NodeGroup(Node& node) : _node(node) {}

    /// What is queued until end() belongs to the group.
    void begin(Renderer& renderer, float order, const Mat4& transform, uint32_t flags, Step before);
    void end(Renderer& renderer, Step after);

    /// Queues one more step. Without a command of the node's own there may be several in a frame.
    static void addStep(Renderer& renderer, Node& node, float order, Step step);
    static void addStep(Renderer& renderer, Node& node, CustomCommand& ownCommand, float order, Step step);

private:
    Node& _node;
    GroupCommand _group;
    CustomCommand _before;
    CustomCommand _after;
};

}  // namespace engine
