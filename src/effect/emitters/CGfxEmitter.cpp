#include "effect/emitters/CGfxEmitter.h"

namespace engine {

void CGfxEmitter::InitEffectUnit(EffectUnits units) {
    Effect3D& node = _owner.getNode();
    for (const EffectUnit unit : units) {
        Effect3D* effect = Effect3D::createNested(_path, _owner, _owner.isIndependentDisabled());
        _effects[unit] = effect;
        if (!effect) continue;
        effect->setAutoRemoveOnFinish(true);
        effect->setCameraMask(node.getCameraMask());
        effect->setGlobalZOrder(node.getGlobalZOrder());
        node.addChild(effect);
    }
}

void CGfxEmitter::ReleaseEffectUnit(EffectUnits units) {
    for (const EffectUnit unit : units) {
        if (const RefPtr<Effect3D> effect = std::exchange(_effects[unit], nullptr)) effect->removeFromParent();
    }
}

void CGfxEmitter::BuildDrawData(const Vec3& camera, float elapsed) {
    Transform(camera, elapsed, false, _resource.m_QuadKind == CEmitterRes::QuadKind::ALONG_MOTION);
    for (const EffectUnit unit : _pool.active) {
        if (_effects[unit]) placeNode(*_effects[unit], unit, Mat4::IDENTITY);
    }
}

}  // namespace engine
