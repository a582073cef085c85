#include "map/walking/Direction.h"

#include <cmath>

#include "map/Cell.h"

namespace engine {

static int eighthOf(const Vec2& movement) {
    if (movement.y == 0) return movement.x < 0 ? 3 : 4;
    const float ratio = movement.x / movement.y;
    const int sector = (ratio > -2) + (ratio > -0.5f) + (ratio > 0.5f) + (ratio > 2);
    constexpr int upwards[] = {3, 0, 1, 2, 4}, downwards[] = {4, 7, 6, 5, 3};
    return (movement.y > 0 ? upwards : downwards)[sector];
}

Direction Direction::of(const Vec2& movement) {
    // In ten-thousandths of a radian.
    constexpr int firstSector = 8831, circle = 62800, sector = 1962;
    const int angle = truncated(std::atan2(movement.x, -movement.y) * 10000);
    return {eighthOf(movement), (firstSector - angle) % circle / sector & 31};
}

}  // namespace engine
