#include "particle3d/PSSimpleSpline.h"

#include <algorithm>

namespace engine {

Vec3 PSSimpleSpline::interpolate(float t) const {
    if (_points.empty()) return {};
    const float place = (t > 0 ? std::min(t, 1.0f) : 0) * (_points.size() - 1);
    const auto segment = static_cast<size_t>(place);
    return interpolate(segment, place - segment);
}

Vec3 PSSimpleSpline::interpolate(size_t fromIndex, float t) const {
    if (fromIndex + 1 >= _points.size()) return _points.back();
    const float square = t * t, cube = square * t;
    return _points[fromIndex] * (2 * cube - 3 * square + 1) + _points[fromIndex + 1] * (3 * square - 2 * cube) +
           tangentAt(fromIndex) * (cube - 2 * square + t) + tangentAt(fromIndex + 1) * (cube - square);
}

Vec3 PSSimpleSpline::tangentAt(size_t index) const {
    const size_t last = _points.size() - 1;
    const bool closed = _points.front() == _points.back();
    const size_t before = index > 0 ? index - 1 : closed ? last - 1 : 0;
    const size_t after = index < last ? index + 1 : closed ? 1 : last;
    return (_points[after] - _points[before]) * 0.5f;
}

}  // namespace engine
