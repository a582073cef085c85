#include "scene/NodeGroup.h"

#include <utility>

#include "scene/frameCommand.h"

namespace engine {

static void queue(Renderer& renderer, CustomCommand& command, float order, NodeGroup::Step step) {
    command.init(order);
    command.func = std::move(step);
    renderer.addCommand(&command);
}

void NodeGroup::addStep(Renderer& renderer, Node& node, float order, Step step) {
    auto command = std::make_unique<CustomCommand>();
    queue(renderer, *command, order, std::move(step));
    renderer.addTransientCommand(std::move(command), &node);
}

void NodeGroup::addStep(Renderer& renderer, Node& node, CustomCommand& ownCommand, float order, Step step) {
    queue(renderer, frameCommand(renderer, ownCommand, node, 0), order, std::move(step));
}

void NodeGroup::begin(Renderer& renderer, float order, const Mat4& transform, uint32_t flags, Step before) {
    GroupCommand& group = frameCommand(renderer, _group, _node, flags);
    group.init(order, transform, flags);
    renderer.addCommand(&group);
    renderer.pushGroup(group.getRenderQueueID());
    addStep(renderer, _node, _before, -_reach, std::move(before));
}

void NodeGroup::end(Renderer& renderer, Step after) {
    addStep(renderer, _node, _after, _reach, std::move(after));
    renderer.popGroup();
}

}  // namespace engine
