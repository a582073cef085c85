#include "actions/CardinalSpline.h"

#include "scene/Node.h"

namespace engine {

void CardinalSplineTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _previousPosition = target->getPosition();
    _offset = {};
}

void CardinalSplineTo::update(float time) {
    if (!_target || _points->count() == 0) return;
    const float way = time * static_cast<float>(_points->count() - 1);
    const auto piece = static_cast<int>(way);
    const auto point = [&](int step) { return _points->getControlPointAtIndex(piece + step); };
    _offset += _target->getPosition() - _previousPosition;
    _previousPosition =
        ccCardinalSplineAt(point(-1), point(0), point(1), point(2), _tension, way - static_cast<float>(piece)) +
        _offset;
    _target->setPosition(_previousPosition);
}

void CardinalSplineBy::startWithTarget(Node* target) {
    CardinalSplineTo::startWithTarget(target);
    _offset = _previousPosition;
}

/// The same points from the last to the first, moved so that they begin at minus the first.
PointArray* CardinalSplineBy::wayBack() const {
    std::vector<Vec2> points = _points->reverse()->getControlPoints();
    if (points.empty()) return nullptr;
    const Vec2 shift = points.front() + points.back();
    for (Vec2& point : points) point -= shift;
    return PointArray::create(std::move(points));
}

}  // namespace engine
