#include "particle3d/PSSimpleSpline.h"

#include <algorithm>

#include "math/curves.h"

namespace engine {

Vec3 PSSimpleSpline::interpolate(float t) const {
    if (_points.empty()) return {};
    const float place = (t > 0 ? std::min(t, 1.0f) : 0) * (_points.size() - 1);
    const auto segment = static_cast<size_t>(place);
    return interpolate(segment, place - segment);
}

Vec3 PSSimpleSpline::interpolate(size_t fromIndex, float t) const {
    if (fromIndex + 1 >= _points.size()) return _points.back();
    const size_t last = _points.size() - 1, toIndex = fromIndex + 1;
    const bool closed = _points.front() == _points.back();
    const size_t before = fromIndex > 0 ? fromIndex - 1 : closed ? last - 1 : 0;
    const size_t after = toIndex < last ? toIndex + 1 : closed ? 1 : last;
    return ccCardinalSplineAt(_points[before], _points[fromIndex], _points[toIndex], _points[after], 0, t);
}

}  // namespace engine
