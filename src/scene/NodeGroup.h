#pragma once

#include <cfloat>
#include <functional>

#include "renderer/commands/CustomCommand.h"
#include "renderer/commands/GroupCommand.h"

namespace engine {

class Node;
class Renderer;

/// Draws what a node's subtree queues as one group, after one step and before another, which change GL's state.
class NodeGroup {
public:
    using Step = std::function<void()>;
    /// The global orders of the steps: before and behind what nodes usually have.
    static constexpr float firstOrder = -9999;
    static constexpr float lastOrder = 9999;
    /// The reach of a group that draws into another target, which no node may miss.
    static constexpr float everyOrder = FLT_MAX;

    /// Nodes whose global order lies beyond `reach`, on either side, are drawn outside of the steps.
    explicit NodeGroup(Node& node, float reach = lastOrder) : _node(node), _reach(reach) {}

    /// What is queued until end() belongs to the group.
    void begin(Renderer& renderer, float order, const Mat4& transform, uint32_t flags, Step before);
    void end(Renderer& renderer, Step after);

    /// Queues one more step. Without a command of the node's own there may be several in a frame.
    static void addStep(Renderer& renderer, Node& node, float order, Step step);
    static void addStep(Renderer& renderer, Node& node, CustomCommand& ownCommand, float order, Step step);

private:
    Node& _node;
    const float _reach;
    GroupCommand _group;
    CustomCommand _before;
    CustomCommand _after;
};

}  // namespace engine
