#include "effect/emitters/CRibbonEffect2.h"

#include <algorithm>

namespace engine {

static constexpr float pointInterval = 1 / 60.0f;

CRibbonEffect2::CRibbonEffect2(float pointLife, float breakDistanceSquared)
    : _pointLife(pointLife),
      _breakDistanceSquared(breakDistanceSquared),
      _capacity(std::min(static_cast<int>(pointLife / pointInterval) + 1, maxPoints)) {}

void CRibbonEffect2::addPoint(const Vec3& worldPosition, const Vec3& localPosition, float width, float elapsed) {
    _sinceLastPoint += elapsed;
    if (_sinceLastPoint < pointInterval) {
        if (_points.empty()) return;
        Point& newest = _points.back();
        newest = {worldPosition, localPosition, newest.width, _pointLife, newest.index};
        return;
    }
    _sinceLastPoint = 0;
    if (!_points.empty()) {
        const float movedSquared = worldPosition.distanceSquared(_points.back().worldPosition);
        if (movedSquared < 0.001f) return;
        if (movedSquared > _breakDistanceSquared) _points.clear();
    }
    _points.push_back({worldPosition, localPosition, width, _pointLife, static_cast<float>(_pointCounter++)});
    if (_points.size() > _capacity) _points.pop_front();
}

void CRibbonEffect2::age(float elapsed) {
    for (Point& point : _points) point.remainingLife -= elapsed;
    while (!_points.empty() && _points.front().remainingLife <= 0) _points.pop_front();
}

}  // namespace engine
