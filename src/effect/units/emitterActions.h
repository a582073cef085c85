#pragma once

#include <variant>
#include <vector>

#include "effect/units/CDistribution.h"
#include "effect/units/CEffectUnitPool.h"

namespace engine {

// What an emitter does to a unit at its birth. Actions belong to the resource and keep no state. `time` is the ms since
// the emitter began to emit; angles are radians.

/// Base of the actions that place a unit anew when it starts over.
struct ReappliesOnRestart {};

// --- Where it is born ---

struct CEmitterArea1Action : ReappliesOnRestart {
    Vec3 halfExtents;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

/// The points in turn. There is at least one.
struct CEmitterArea2Action : ReappliesOnRestart {
    std::vector<Vec3> points;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

/// Any of the points.
struct CEmitterArea3Action : ReappliesOnRestart {
    std::vector<Vec3> points;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

/// The shell of a sphere. It and the next two replace the place that earlier actions gave.
struct CEmitterArea4Action : ReappliesOnRestart {
    ValueRange<float> radius;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

/// A ring around the y axis.
struct CEmitterArea5Action : ReappliesOnRestart {
    ValueRange<float> radius;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

/// A cone around the y axis.
struct CEmitterArea6Action : ReappliesOnRestart {
    ValueRange<float> length;
    ValueRange<float> turn;  // about y
    ValueRange<float> tilt;  // away from y
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

struct CEmitterOffAction : ReappliesOnRestart {
    Vec3 offset;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

/// The place of birth moves.
struct CEmitterVelocityAction {
    Vec3 velocity;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

/// The place of birth circles an axis.
struct CEmitterRotateAction {
    Vec3 axis;
    Vec3 center;
    float speed;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

// --- How it is turned. In the mirrored frame y comes before x ---

struct CEmitterInitOrgTransformAction {
    Mat4 base;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

/// Mode 0 turns about the base's own y axis, any other about all three.
struct CEmitterSelfRotateAction {
    Mat4 base;
    int mode;
    ValueRange<float> angle;
    bool zReversed;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

struct CEmitterSelfRotateActionXYZ {
    ValueRange<Vec3> angles;
    bool zReversed;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

/// For quads that face the camera.
struct CEmitterParticleSelfRotateAction {
    ValueRange<float> angle;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

// --- The cells of its picture ---

struct CEmitterTexGridDelayAction {
    ValueRange<int> delay;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

struct CEmitterTexGridRandomAction {
    int frameCount;
    void Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const;
};

using CEmitterAction = std::variant<CEmitterArea1Action, CEmitterArea2Action, CEmitterArea3Action, CEmitterArea4Action,
                                    CEmitterArea5Action, CEmitterArea6Action, CEmitterOffAction, CEmitterVelocityAction,
                                    CEmitterRotateAction, CEmitterInitOrgTransformAction, CEmitterSelfRotateAction,
                                    CEmitterSelfRotateActionXYZ, CEmitterParticleSelfRotateAction,
                                    CEmitterTexGridDelayAction, CEmitterTexGridRandomAction>;

void applyAction(const CEmitterAction& action, CEffectUnitPool& pool, EffectUnits units, float time);
bool reappliesOnRestart(const CEmitterAction& action);

}  // namespace engine
