#pragma once

#include <vector>

#include "effect/units/curveBuilders.h"
#include "math/Vec2.h"
#include "math/Vec3.h"

namespace engine {

class CEmitterRes;
class CGetInfo;

/// Collects what a file says of the course of a unit's life, and makes the emitter's unit actions of it.
struct UnitTimeline {
    template <typename Value>
    using Segments = std::vector<CurveSegment<Value>>;
    struct Axis {
        std::vector<RangeKeys> speeds;
        std::vector<RateSegment> changes;
    };

    explicit UnitTimeline(CEmitterRes& emitter) : emitter(emitter) {}

    /// The emitter's second block of keywords.
    void read(CGetInfo& input);
    void buildActions();

    CEmitterRes& emitter;
    /// The two times that every record begins with. A key has the second.
    int from = 0;
    int to = 0;

    Axis axes[3];
    Segments<ValueRange<float>> spin;
    Segments<ValueRange<Vec3>> rotation;
    Segments<ValueRange<float>> scatter;
    Segments<ValueRange<float>> orbit;
    Segments<float> orbitGrowth;
    Vec3 orbitAxis;
    Vec3 orbitCenter;
    Segments<Vec2> scroll;
    // The emitter's first block gives these their keys at time 0.
    ColorKeys colors;
    ColorKeys alphas;
    RangeCurve<Vec3>::Keys scales;
    RangeKeys alphaCulls;

private:
    template <typename Value>
    CDistribution<Value> curveOf(const Segments<Value>& segments) const;
    void buildVelocity();
    void buildScatter();
};

}  // namespace engine
