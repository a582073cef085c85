#pragma once

#include "effect/drawing/QuadsCommand.h"

namespace engine {

class CLineEmitter;

class LineEmitterCommand : public QuadsCommand {
public:
    explicit LineEmitterCommand(const CLineEmitter& emitter);

private:
    void placeCorners(std::span<Quad> quads, const Mat4& view) const override;

    const CLineEmitter& _emitter;
};

}  // namespace engine
