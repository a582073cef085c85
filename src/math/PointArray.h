#pragma once

#include <algorithm>
#include <vector>

#include "base/Ref.h"
#include "math/Vec2.h"

namespace engine {

/// The control points of a curve.
class PointArray : public Ref {
public:
    static PointArray* create() {
        auto* points = new PointArray;
        points->autorelease();
        return points;
    }

    int count() const { return static_cast<int>(_points.size()); }
    void addControlPoint(const Vec2& point) { _points.push_back(point); }
    /// The first or the last point for an index before or behind them. There must be a point.
    const Vec2& getControlPointAtIndex(int index) const { return _points[std::clamp(index, 0, count() - 1)]; }

private:
    std::vector<Vec2> _points;
};

}  // namespace engine
