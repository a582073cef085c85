#pragma once

#include "effect/emitters/CEmitter.h"
#include "effect/resources/CRibbonEmitterRes.h"
#include "math/AABB.h"

namespace engine {

class RibbonStrip;

/// What the two kinds of emitters that draw ribbons do alike.
class RibbonEmitterBase : public CEmitter {
public:
    RibbonEmitterBase(CEffect& owner, const CRibbonEmitterRes& resource);

    std::shared_ptr<EffectCommand> createCommand() const override;
    void growBounds(AABB& worldBox) const override;
    virtual void addRibbonsTo(RibbonStrip& strip) const = 0;
    const CRibbonEmitterRes& getRibbons() const { return _ribbons; }

protected:
    /// Also starts the bounds anew.
    void placeUnits();
    /// From the middle of the ribbon to its edge.
    float widthOf(EffectUnit unit) const { return _pool.worldSize[unit].x * 50; }
    /// Where a point is drawn: between where it was left and where it would be had it moved along with `transform`.
    Vec3 pointInWorld(const Mat4& transform, const Vec3& localPosition, const Vec3& worldPosition) const;

    const CRibbonEmitterRes& _ribbons;
    /// Around all points, in the world.
    AABB _bounds;
};

}  // namespace engine
