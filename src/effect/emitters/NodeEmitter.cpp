#include "effect/emitters/NodeEmitter.h"

#include "effect/CEffect.h"
#include "effect/units/unitTransforms.h"
#include "scene/Node.h"

namespace engine {

NodeEmitter::NodeEmitter(CEffect& owner, const CEmitterRes& resource) : CEmitter(owner, resource) {
    _pool.allocate(_pool.worldTransform, _pool.rotationMatrix);
    if (resource.m_QuadKind == CEmitterRes::QuadKind::ALONG_MOTION) _pool.allocate(_pool.motionTrack);
    if (resource.m_UseSpin) _pool.allocate(_pool.rotation);
}

void NodeEmitter::Transform(const Vec3& camera, float elapsed, bool isModel, bool inWorld) {
    const Mat4& parent = inWorld ? _owner.getTransform() : Mat4::IDENTITY;
    if (_resource.m_QuadKind == CEmitterRes::QuadKind::ALONG_MOTION) {
        OrientUnitsAlongMotion(_pool, parent, camera, elapsed, isModel);
    } else {
        OrientModelUnits(_pool, parent, _owner.isReversed());
    }
    _toEffect = inWorld || _resource.m_WorldSpace ? _owner.getWorldTransform().getInversed() : Mat4::IDENTITY;
}

void NodeEmitter::placeNode(Node& node, EffectUnit unit, const Mat4& base) const {
    const Mat4& placed = _pool.worldTransform[unit];
    const Mat4 transform = _toEffect * (_owner.isReversed() ? mirroredInZ(placed) : placed) * base;
    node.setPosition3D(Vec3::ZERO);
    node.setRotation3D(Vec3::ZERO);
    node.setScale(1);
    node.setAdditionalTransform(&transform);
}

}  // namespace engine
