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
    const bool isDue = _sinceLastPoint >= pointInterval;
    if (isDue) _sinceLastPoint = 0;
    if (!_points.empty() && worldPosition.distanceSquared(_points.back().worldPosition) < 0.001f) return;
    if (worldPosition.distanceSquared(_newestStart) > _breakDistanceSquared) _points.clear();
    if (isDue) {
        _newestStart = worldPosition;
        _points.push_back({worldPosition, localPosition, width, _pointLife, static_cast<float>(_pointCounter++)});
        if (_points.size() > _capacity) _points.pop_front();
    } else if (!_points.empty()) {
        _points.back() = {worldPosition, localPosition, _points.back().width, _pointLife, _points.back().index};
    }
}

void CRibbonEffect2::age(float elapsed) {
    for (Point& point : _points) point.remainingLife -= elapsed;
    while (!_points.empty() && _points.front().remainingLife <= 0) _points.pop_front();
}

}  // namespace engine
