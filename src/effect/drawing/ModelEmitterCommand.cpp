#include "effect/drawing/ModelEmitterCommand.h"

#include "effect/emitters/CModelEmitter.h"

namespace engine {

void ModelEmitterCommand::queue(const EffectDraw& draw, float order) {
    for (const EffectUnit unit : _emitter.getPool().active) {
        Sprite3D* model = _emitter.getModel(unit);
        if (!model) continue;
        model->setGlobalZOrder(order);
        // The effect may have moved while it was out of view and they weren't visited.
        model->visit(&draw.renderer, draw.model, draw.flags | Node::FLAGS_TRANSFORM_DIRTY);
    }
}

}  // namespace engine
