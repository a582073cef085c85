#pragma once

#include <variant>

#include "effect/units/CDistribution.h"
#include "effect/units/CEffectUnitPool.h"

namespace engine {

// What happens to every live unit in every step of `ms` milliseconds. Curves run over the unit's age, and the unit
// keeps its place in their ranges for life. An action whose array the pool lacks does nothing.

struct CEffectUnitVelocityAction {
    RangeCurve<float> x, y, z;
    void Apply(CEffectUnitPool& pool, int ms) const;
};

/// Spins a quad, or turns a model about y.
struct CEffectUnitRotation1Action {
    RangeCurve<float> rate;
    void Apply(CEffectUnitPool& pool, int ms) const;
};

struct CEffectUnitRotation3Action {
    RangeCurve<Vec3> rates;
    void Apply(CEffectUnitPool& pool, int ms) const;
};

struct CEffectUnitTexGridAction {
    int frameCount;
    int frameTime;  // ms
    void Apply(CEffectUnitPool& pool, int ms) const;
};

/// Slides the picture by so much in each step, however long that is.
struct CEffectUnitUVIncAction {
    CDistribution<Vec2> slide;
    void Apply(CEffectUnitPool& pool, int ms) const;
};

struct CEffectUnitColorAction {
    RangeCurve<Vec4> color;
    void Apply(CEffectUnitPool& pool, int ms) const;
};

/// All three axes have the same place in their ranges, so a square stays one.
struct CEffectUnitScaleAction {
    RangeCurve<Vec3> scale;
    void Apply(CEffectUnitPool& pool, int ms) const;
};

/// The speed along the heading.
struct CEffectUnitScatterAction {
    RangeCurve<float> speed;
    void Apply(CEffectUnitPool& pool, int ms) const;
};

/// An orbit, or a spiral when its radius grows.
struct CEffectUnitRotateAction {
    Vec3 axis;
    Vec3 center;
    RangeCurve<float> rate;
    CDistribution<float> growth;
    void Apply(CEffectUnitPool& pool, int ms) const;
};

struct CEffectUnitAlphaCullAction {
    RangeCurve<float> threshold;
    void Apply(CEffectUnitPool& pool, int ms) const;
};

using CEffectUnitAction =
    std::variant<CEffectUnitVelocityAction, CEffectUnitRotation1Action, CEffectUnitRotation3Action,
                 CEffectUnitTexGridAction, CEffectUnitUVIncAction, CEffectUnitColorAction, CEffectUnitScaleAction,
                 CEffectUnitScatterAction, CEffectUnitRotateAction, CEffectUnitAlphaCullAction>;

}  // namespace engine
