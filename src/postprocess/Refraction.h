#pragma once

#include "postprocess/PostProcess.h"
#include "renderer/RenderState.h"

namespace engine {

/// Heat and water: shapes that show the picture behind them, shifted by their texture's alpha. They are mesh commands
/// with this effect's state and state block, and are handed to it in place of the renderer.
class Refraction : public PostProcess {
public:
    /// At full alpha the shift is `offset` hundredths of the picture.
    bool setup(float offset);

    /// It reads vertices of 48 bytes: the world position as three floats at 0, the texture coordinates at 12.
    GLProgramState* getRefractionState() const { return _refractionState; }
    RenderState::StateBlock* getStateBlock() const { return _stateBlock; }

    bool prepare(const Camera&) const override { return !_commands.empty(); }
    void apply(Renderer* renderer, FboTexture& picture) override;

private:
    RefPtr<GLProgramState> _refractionState;
    RefPtr<RenderState::StateBlock> _stateBlock;
};

}  // namespace engine
