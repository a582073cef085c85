#pragma once

#include <deque>

#include "math/Vec3.h"

namespace engine {

/// The trail of one unit: the places where it was drawn, the oldest first. Times are seconds.
class CRibbonEffect2 {
public:
    struct Point {
        Vec3 worldPosition;
        Vec3 localPosition;
        float width = 0;
        float remainingLife = 0;
        /// How many points came before it.
        float index = 0;
    };
    /// More would not fit into a draw.
    static constexpr int maxPoints = 1023;
    static constexpr float longestTime = maxPoints / 60.0f;

    CRibbonEffect2(float pointLife, float breakDistanceSquared);

    /// At most 60 points a second are added; in between the newest one moves.
    void addPoint(const Vec3& worldPosition, const Vec3& localPosition, float width, float elapsed);
    void age(float elapsed);

    const std::deque<Point>& getPoints() const { return _points; }
    float getPointLife() const { return _pointLife; }
    /// How many points were ever added.
    float getPointCounter() const { return static_cast<float>(_pointCounter); }

private:
    float _pointLife;
    float _breakDistanceSquared;
    size_t _capacity;
    std::deque<Point> _points;
    /// Where the newest point was when it was added.
    Vec3 _newestStart;
    float _sinceLastPoint = 0;
    uint32_t _pointCounter = 0;
};

}  // namespace engine
