#include "effect/emitters/CLineEmitter.h"

#include "effect/drawing/LineEmitterCommand.h"
#include "effect/units/unitTransforms.h"

namespace engine {

CLineEmitter::CLineEmitter(CEffect& owner, const CLineEmitterRes& resource)
    : CEmitter(owner, resource), _lines(resource) {
    _pool.allocate(_pool.worldPosition, _pool.worldSize);
}

std::shared_ptr<EffectCommand> CLineEmitter::createCommand() const {
    return std::make_shared<LineEmitterCommand>(*this);
}

void CLineEmitter::BuildDrawData(const Vec3&, float) {
    PlaceUnits(_pool, _owner.getWorldTransform(), {_lines.getWidth(), 1, 1});
}

}  // namespace engine
