#pragma once

#include "effect/emitters/RibbonEmitterBase.h"
#include "effect/resources/CRibbonEmitterJoinRes.h"

namespace engine {

/// One ribbon runs through all units, from the oldest to the newest.
class CRibbonEmitterJoin : public RibbonEmitterBase {
public:
    CRibbonEmitterJoin(CEffect& owner, const CRibbonEmitterJoinRes& resource)
        : RibbonEmitterBase(owner, resource), _joinDistanceSquared(resource.m_JoinDistSq) {}
    void addRibbonsTo(RibbonStrip& strip) const override;

private:
    void ReleaseEffectUnit(EffectUnits units) override;
    void BuildDrawData(const Vec3& camera, float elapsed) override;
    Vec3 placeOf(EffectUnit unit) const;

    const float _joinDistanceSquared;
    /// Where a repeating picture begins, so that it stays in place when the oldest units die.
    float _texturePhase = 0;
};

}  // namespace engine
