#include "effect/emitters/CQuadEmitter.h"

#include "effect/CEffect.h"
#include "effect/drawing/QuadEmitterCommand.h"
#include "effect/units/unitTransforms.h"

namespace engine {

using QuadKind = CEmitterRes::QuadKind;

CQuadEmitter::CQuadEmitter(CEffect& owner, const CQuadEmitterRes& resource)
    : CEmitter(owner, resource), _quads(resource) {
    if (resource.m_QuadKind == QuadKind::FACING) {
        _pool.allocate(_pool.worldPosition, _pool.worldSize);
    } else {
        _pool.allocate(_pool.worldTransform);
    }
    if (resource.m_QuadKind == QuadKind::ALONG_MOTION) _pool.allocate(_pool.motionTrack);
    if (resource.m_UseSpin) _pool.allocate(_pool.spin);
    if (resource.usesArea()) _pool.allocate(_pool.rotationMatrix);
}

std::shared_ptr<EffectCommand> CQuadEmitter::createCommand() const {
    return std::make_shared<QuadEmitterCommand>(*this);
}

void CQuadEmitter::BuildDrawData(const Vec3& camera, float elapsed) {
    const Mat4& parent = _owner.getTransform();
    switch (_quads.m_QuadKind) {
        case QuadKind::FIXED:
            return OrientUnits(_pool, parent, _quads.m_RotateAxis);
        case QuadKind::FACING:
            // Files are made for quads of 0.6 times their size.
            return PlaceUnitsScaled(_pool, parent, _quads.getSize() * 0.3f);
        case QuadKind::ALONG_MOTION:
            return OrientUnitsAlongMotion(_pool, parent, camera, elapsed, false);
        case QuadKind::UPRIGHT:
            return OrientUnitsUpright(_pool, parent, camera, _quads.getSize() * 0.5f);
    }
}

}  // namespace engine
