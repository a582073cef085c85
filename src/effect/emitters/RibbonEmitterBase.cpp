#include "effect/emitters/RibbonEmitterBase.h"

#include "effect/CEffect.h"
#include "effect/drawing/RibbonEmitterCommand.h"
#include "effect/units/unitTransforms.h"

namespace engine {

RibbonEmitterBase::RibbonEmitterBase(CEffect& owner, const CRibbonEmitterRes& resource)
    : CEmitter(owner, resource), _ribbons(resource) {
    _pool.allocate(_pool.worldPosition, _pool.worldSize);
}

std::shared_ptr<EffectCommand> RibbonEmitterBase::createCommand() const {
    return std::make_shared<RibbonEmitterCommand>(*this);
}

void RibbonEmitterBase::growBounds(AABB& worldBox) const {
    if (!_bounds.isEmpty()) worldBox.merge(_bounds);
}

void RibbonEmitterBase::placeUnits() {
    PlaceUnits(_pool, _owner.getTransform(), {1, 1, 1});
    _bounds.reset();
}

Vec3 RibbonEmitterBase::pointInWorld(const Mat4& transform, const Vec3& localPosition,
                                     const Vec3& worldPosition) const {
    const Vec3 point = interpolate(worldPosition, transformedPoint(transform, localPosition), _ribbons.m_Intensity);
    return _owner.isReversed() ? mirroredInZ(point) : point;
}

}  // namespace engine
