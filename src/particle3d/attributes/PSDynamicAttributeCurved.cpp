#include "particle3d/attributes/PSDynamicAttributeCurved.h"

#include <algorithm>

#include "math/keysAround.h"

namespace engine {

PSDynamicAttributeCurved::PSDynamicAttributeCurved(const PSDynamicAttributeCurved& other)
    : _interpolationType(other._interpolationType), _controlPoints(other._controlPoints) {
    processControlPoints();
}

float PSDynamicAttributeCurved::getValue(float x) const {
    if (_controlPoints.empty()) return 0;
    if (_interpolationType == IT_SPLINE) return _spline.interpolate(_range > 0 ? x / _range : 1).y;

    const auto [from, to, share] = keysAround(_controlPoints, x, &Vec2::x);
    return from.y + (to.y - from.y) * share;
}

void PSDynamicAttributeCurved::setInterpolationType(InterpolationType type) {
    if (type == _interpolationType) return;
    removeAllControlPoints();
    _interpolationType = type;
}

void PSDynamicAttributeCurved::processControlPoints() {
    if (_controlPoints.empty()) return;
    std::ranges::stable_sort(_controlPoints, {}, &Vec2::x);
    _range = _controlPoints.back().x - _controlPoints.front().x;
    if (_interpolationType != IT_SPLINE) return;
    _spline.clear();
    for (const Vec2& point : _controlPoints) _spline.addPoint({point.x, point.y, 0});
}

}  // namespace engine
