#include "transitions/grids/surfaceEffects.h"

#include <cmath>

namespace engine {

static constexpr float pi = std::numbers::pi_v<float>;

static float distanceInPlane(const Vec3& vertex, const Vec2& point) {
    return point.distance({vertex.x, vertex.y});
}

void Waves3D::deform(Grid3D& grid, float time) {
    grid.deform([&](Vec3& vertex, int, int) { vertex.z += swing(time, (vertex.x + vertex.y) * 0.01f); });
}

void Liquid::deform(Grid3D& grid, float time) {
    grid.deform([&](Vec3& vertex, int column, int row) {
        if (column == 0 || row == 0 || column == grid.getColumns() || row == grid.getRows()) return;
        vertex.x += swing(time, vertex.x * 0.01f);
        vertex.y += swing(time, vertex.y * 0.01f);
    });
}

Waves* Waves::create(float duration, const Size& gridSize, unsigned waves, float amplitude, bool horizontal,
                     bool vertical) {
    auto* effect = makeAction<Waves>(duration, gridSize, waves, amplitude);
    effect->_horizontal = horizontal;
    effect->_vertical = vertical;
    return effect;
}

void Waves::deform(Grid3D& grid, float time) {
    grid.deform([&](Vec3& vertex, int, int) {
        if (_vertical) vertex.x += swing(time, vertex.y * 0.01f);
        if (_horizontal) vertex.y += swing(time, vertex.x * 0.01f);
    });
}

Ripple3D* Ripple3D::create(float duration, const Size& gridSize, const Vec2& position, float radius, unsigned waves,
                           float amplitude) {
    auto* effect = makeAction<Ripple3D>(duration, gridSize, waves, amplitude);
    effect->_position = position;
    effect->_radius = radius;
    return effect;
}

void Ripple3D::deform(Grid3D& grid, float time) {
    grid.deform([&](Vec3& vertex, int, int) {
        const float inside = _radius - distanceInPlane(vertex, _position);
        if (inside > 0) vertex.z += swing(time, inside * 0.1f) * (inside / _radius) * (inside / _radius);
    });
}

Twirl* Twirl::create(float duration, const Size& gridSize, const Vec2& position, unsigned twirls, float amplitude) {
    auto* effect = makeAction<Twirl>(duration, gridSize, twirls, amplitude);
    effect->_position = position;
    return effect;
}

void Twirl::deform(Grid3D& grid, float time) {
    const float turnPerCell = -swing(time, 0) * 0.1f;
    const Vec2 middle(grid.getGridSize().width / 2, grid.getGridSize().height / 2);
    grid.deform([&](Vec3& vertex, int column, int row) {
        const float angle = turnPerCell * middle.distance({static_cast<float>(column), static_cast<float>(row)});
        const float x = vertex.x - _position.x, y = vertex.y - _position.y;
        vertex.x = _position.x + std::cos(angle) * x + std::sin(angle) * y;
        vertex.y = _position.y + std::cos(angle) * y - std::sin(angle) * x;
    });
}

void Lens3D::setPosition(const Vec2& position) {
    if (_position.equals(position)) return;
    _position = position;
    _dirty = true;
}

void Lens3D::deform(Grid3D& grid, float) {
    if (!std::exchange(_dirty, false)) return;
    constexpr float lensEffect = 0.7f;
    grid.deform([&](Vec3& vertex, int, int) {
        const float distance = distanceInPlane(vertex, _position);
        if (distance <= 0 || distance >= _radius) return;
        vertex.z += std::pow((_radius - distance) / _radius, lensEffect) * _radius * lensEffect;
    });
}

void Shaky3D::deform(Grid3D& grid, float) {
    grid.deform([&](Vec3& vertex, int, int) {
        vertex.x += randomShake(_range);
        vertex.y += randomShake(_range);
        if (_shakeZ) vertex.z += randomShake(_range);
    });
}

void flipGrid(Grid3D& grid, float Vec3::*axis, float time) {
    const float first = grid.getOriginalVertex({0, 0}).*axis, last = grid.getOriginalVertex({1, 1}).*axis;
    const float length = std::abs(last - first);
    const float inwards = length - length * std::cos(pi * time * 0.5f);
    const float rise = std::abs(std::floor(length * std::sin(pi * time) * 0.25f));
    grid.deform([&](Vec3& vertex, int, int) {
        const float side = vertex.*axis < (first + last) / 2 ? 1 : -1;
        vertex.*axis += side * inwards;
        vertex.z += side * rise;
    });
}

}  // namespace engine
