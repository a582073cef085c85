#include "renderer/commands/GroupCommand.h"

#include "renderer/Renderer.h"

namespace engine {

GroupCommand::GroupCommand()
    : RenderCommand(Type::GROUP_COMMAND), _renderQueueID(Renderer::getCurrent()->takeGroup()) {}

GroupCommand::~GroupCommand() {
    if (Renderer* renderer = Renderer::getCurrent()) renderer->giveGroupBack(_renderQueueID);
}

void GroupCommand::init(float order) {
    globalOrder = order;
    Renderer::getCurrent()->getRenderQueue(_renderQueueID).clear();
}

void GroupCommand::init(float order, const Mat4& modelView, uint32_t flags) {
    RenderCommand::init(order, modelView, flags);
    init(order);
}

}  // namespace engine
