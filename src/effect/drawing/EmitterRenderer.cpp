#include "effect/drawing/EmitterRenderer.h"

#include "effect/emitters/CEmitter.h"

namespace engine {

void EmitterRenderer::addEmitters(std::span<const std::unique_ptr<CEmitter>> emitters) {
    for (const auto& emitter : emitters) {
        if (auto command = emitter->createCommand()) _commands.push_back(std::move(command));
    }
}

void EmitterRenderer::draw(const EffectDraw& draw) const {
    float order = 0;
    for (const auto& command : _commands) command->queue(draw, ++order);
}

}  // namespace engine
