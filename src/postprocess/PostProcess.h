#pragma once

#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "renderer/programs/GLProgramState.h"

namespace engine {

class Camera;
class FboTexture;
class RenderCommand;
class Renderer;

/// An effect over the picture of a camera.
class PostProcess : public Ref {
public:
    /// Hands it a command of the camera that visits; the command must live until that camera has drawn.
    void addCommand(RenderCommand* command) { _commands.push_back(command); }
    virtual void forgetCommands() { _commands.clear(); }

    /// Does it want this camera's finished picture?
    virtual bool prepare(const Camera&) const { return false; }
    /// Draws the picture, changed, onto what is bound.
    virtual void apply(Renderer* renderer, FboTexture& picture);

    /// False after a set-up that failed: then it takes no part.
    bool isUsable() const { return _programState; }
    /// A disabled effect keeps its programs and textures.
    bool enabled = false;

protected:
    /// At once and blended; what a command sets for itself counts.
    static void drawCommands(Renderer& renderer, const std::vector<RenderCommand*>& commands, bool withDepth);

    std::vector<RenderCommand*> _commands;
    RefPtr<GLProgramState> _programState;
};

}  // namespace engine
