#pragma once

#include "effect/emitters/CEmitter.h"
#include "effect/resources/COverlayEmitterRes.h"

namespace engine {

/// Lays a picture over the model that the effect hangs under, and lets it look as its oldest unit would. A model has
/// one overlay at most: that of the lowest sort layer, and among equals the latest.
class COverlayEmitter : public CEmitter {
public:
    COverlayEmitter(CEffect& owner, const COverlayEmitterRes& resource);
    void attachToParent() override;

private:
    void InitEffectUnit(EffectUnits) override { attachToParent(); }
    void BuildDrawData(const Vec3& camera, float elapsed) override;
    /// The picture's scale in x and y, its offset in z and w.
    Vec4 placementOf(EffectUnit unit) const;

    const COverlayEmitterRes& _overlay;
};

}  // namespace engine
