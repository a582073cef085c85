#pragma once

#include <algorithm>
#include <vector>

#include "base/Clonable.h"
#include "base/Ref.h"
#include "base/autoreleased.h"
#include "math/Vec2.h"

namespace engine {

/// The control points of a curve. A change at an index outside of them is ignored.
class PointArray : public Ref, public Clonable {
public:
    static PointArray* create(std::vector<Vec2> points = {}) {
        auto* array = autoreleased(new PointArray);
        array->setControlPoints(std::move(points));
        return array;
    }
    PointArray* clone() const override { return create(_points); }
    PointArray* reverse() const { return create({_points.rbegin(), _points.rend()}); }

    int count() const { return static_cast<int>(_points.size()); }
    const std::vector<Vec2>& getControlPoints() const { return _points; }
    /// The first or the last point for an index before or behind them. There must be a point.
    const Vec2& getControlPointAtIndex(int index) const { return _points[std::clamp(index, 0, count() - 1)]; }

    void setControlPoints(std::vector<Vec2> points) { _points = std::move(points); }
    void addControlPoint(const Vec2& point) { _points.push_back(point); }
    void insertControlPoint(const Vec2& point, int index) {
        if (index >= 0 && index <= count()) _points.insert(_points.begin() + index, point);
    }
    void replaceControlPoint(const Vec2& point, int index) {
        if (index >= 0 && index < count()) _points[index] = point;
    }
    void removeControlPointAtIndex(int index) {
        if (index >= 0 && index < count()) _points.erase(_points.begin() + index);
    }
    void reverseInPlace() { std::ranges::reverse(_points); }

private:
    std::vector<Vec2> _points;
};

}  // namespace engine
