#include "postprocess/PostProcess.h"

#include "postprocess/FboTexture.h"
#include "renderer/Renderer.h"
#include "renderer/commands/QueueStateGuard.h"

namespace engine {

void PostProcess::apply(Renderer* renderer, FboTexture& picture) {
    picture.setGLProgramState(_programState);
    picture.draw(renderer);
    picture.setGLProgramState(nullptr);
}

void PostProcess::drawCommands(Renderer& renderer, const std::vector<RenderCommand*>& commands, bool withDepth) {
    const QueueStateGuard guard;
    setQueueState(true, withDepth, withDepth);
    for (RenderCommand* command : commands) renderer.processRenderCommand(command);
    renderer.flush();
}

}  // namespace engine
