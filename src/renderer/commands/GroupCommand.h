#pragma once

#include "renderer/commands/RenderCommand.h"

namespace engine {

/// Draws a queue of its own: what was added between Renderer::pushGroup and popGroup since the last init.
class GroupCommand : public RenderCommand {
public:
    GroupCommand();
    ~GroupCommand() override;

    void init(float order);
    void init(float order, const Mat4& modelView, uint32_t flags);

    int getRenderQueueID() const { return _renderQueueID; }

private:
    int _renderQueueID;
};

}  // namespace engine
