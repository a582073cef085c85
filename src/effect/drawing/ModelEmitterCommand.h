#pragma once

#include "effect/drawing/EffectCommand.h"

namespace engine {

class CModelEmitter;

/// Draws nothing itself: it visits the emitter's models, whose commands take its place in the order.
class ModelEmitterCommand : public EffectCommand {
public:
    explicit ModelEmitterCommand(const CModelEmitter& emitter) : _emitter(emitter) {}
    void queue(const EffectDraw& draw, float order) override;

private:
    const CModelEmitter& _emitter;
};

}  // namespace engine
