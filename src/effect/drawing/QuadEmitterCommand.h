#pragma once

#include "effect/drawing/QuadsCommand.h"

namespace engine {

class QuadEmitterCommand : public QuadsCommand {
public:
    explicit QuadEmitterCommand(const CEmitter& emitter);

private:
    void placeCorners(std::span<Quad> quads, const Mat4& view) const override;
    void placeFacing(Quad& quad, EffectUnit unit, float spin) const;
    void placeTransformed(Quad& quad, EffectUnit unit) const;
};

}  // namespace engine
