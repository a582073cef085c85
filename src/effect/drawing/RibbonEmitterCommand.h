#pragma once

#include "effect/drawing/EffectCommand.h"
#include "effect/drawing/EffectProgram.h"
#include "effect/drawing/RibbonStrip.h"

namespace engine {

class RibbonEmitterBase;

/// Draws the ribbons of an emitter of either kind in one draw, from the buffers that the renderer has for ribbons.
class RibbonEmitterCommand : public EffectCommand {
public:
    explicit RibbonEmitterCommand(const RibbonEmitterBase& emitter);
    ~RibbonEmitterCommand() override;

    /// They last until any command of this kind is asked again.
    std::span<const RibbonStrip::Vertex> updateVertices(const Mat4& view) const;

private:
    void draw(const Mat4& view, const Mat4& viewProjection) override;

    const RibbonEmitterBase& _emitter;
    EffectProgram _program;
};

}  // namespace engine
