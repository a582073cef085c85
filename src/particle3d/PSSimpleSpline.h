#pragma once

#include <vector>

#include "math/Vec3.h"

namespace engine {

/// A Catmull-Rom curve through points, closed when the last one is the first again.
class PSSimpleSpline {
public:
    void addPoint(const Vec3& point) { _points.push_back(point); }
    void clear() { _points.clear(); }
    const Vec3& getPoint(size_t index) const { return _points[index]; }
    size_t getPointCount() const { return _points.size(); }

    /// From 0 to 1 along the whole curve, in which every segment has the same share. Zero without points.
    Vec3 interpolate(float t) const;
    /// From 0 to 1 along the segment that starts at a point.
    Vec3 interpolate(size_t fromIndex, float t) const;

private:
    std::vector<Vec3> _points;
};

}  // namespace engine
