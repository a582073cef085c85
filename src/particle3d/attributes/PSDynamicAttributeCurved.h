#pragma once

#include <vector>

#include "math/Vec2.h"
#include "particle3d/PSSimpleSpline.h"

namespace engine {

/// A value along control points. Scripts make only straight lines between them.
class PSDynamicAttributeCurved {
public:
    enum InterpolationType { IT_LINEAR, IT_SPLINE };

    PSDynamicAttributeCurved() = default;
    /// A copy has its control points processed.
    PSDynamicAttributeCurved(const PSDynamicAttributeCurved& other);
    PSDynamicAttributeCurved(PSDynamicAttributeCurved&&) = default;
    PSDynamicAttributeCurved& operator=(PSDynamicAttributeCurved&&) = default;

    /// Before the first point the first line goes on; after the last one the value stays.
    float getValue(float x) const;

    /// Another type drops the control points.
    void setInterpolationType(InterpolationType type);
    void addControlPoint(const Vec2& point) { _controlPoints.push_back(point); }
    void removeAllControlPoints() { _controlPoints.clear(); }
    /// Sorts the points and lays the spline through them.
    void processControlPoints();

private:
    InterpolationType _interpolationType = IT_LINEAR;
    std::vector<Vec2> _controlPoints;
    PSSimpleSpline _spline;
    float _range = 0;
};

}  // namespace engine
