#pragma once

#include <optional>

#include "effect/emitters/CRibbonEffect2.h"
#include "effect/emitters/RibbonEmitterBase.h"

namespace engine {

/// Each unit leaves a trail, which goes with it.
class CRibbonEmitter : public RibbonEmitterBase {
public:
    CRibbonEmitter(CEffect& owner, const CRibbonEmitterRes& resource) : RibbonEmitterBase(owner, resource) {
        _pool.allocate(_trails);
    }
    void addRibbonsTo(RibbonStrip& strip) const override;

private:
    void InitEffectUnit(EffectUnits units) override;
    void ReleaseEffectUnit(EffectUnits units) override;
    void BuildDrawData(const Vec3& camera, float elapsed) override;
    Vec3 placeOf(EffectUnit unit, const CRibbonEffect2::Point& point) const;
    void addTrailTo(RibbonStrip& strip, EffectUnit unit) const;

    std::vector<std::optional<CRibbonEffect2>> _trails;  // by unit
};

}  // namespace engine
