#pragma once

#include "transitions/grids/GridAction.h"

namespace engine {

// The effects that bend the picture as one surface. Positions and lengths are in points.

/// Waves roll across it, from corner to corner.
class Waves3D : public PlainSwing<Waves3D, Grid3D> {
    using PlainSwing::PlainSwing;
    void deform(Grid3D& grid, float time) override;
};

/// It sloshes inside its edges.
class Liquid : public PlainSwing<Liquid, Grid3D> {
    using PlainSwing::PlainSwing;
    void deform(Grid3D& grid, float time) override;
};

/// It waves in its own plane.
class Waves : public SwingingGridAction<Grid3D> {
public:
    static Waves* create(float duration, const Size& gridSize, unsigned waves, float amplitude, bool horizontal,
                         bool vertical);
    using SwingingGridAction::SwingingGridAction;
    Waves* clone() const override { return create(_duration, _gridSize, _swings, _amplitude, _horizontal, _vertical); }

private:
    void deform(Grid3D& grid, float time) override;

    bool _horizontal = false, _vertical = false;
};

/// Rings around a point.
class Ripple3D : public SwingingGridAction<Grid3D> {
public:
    static Ripple3D* create(float duration, const Size& gridSize, const Vec2& position, float radius, unsigned waves,
                            float amplitude);
    using SwingingGridAction::SwingingGridAction;
    Ripple3D* clone() const override { return create(_duration, _gridSize, _position, _radius, _swings, _amplitude); }
    void setPosition(const Vec2& position) { _position = position; }

private:
    void deform(Grid3D& grid, float time) override;

    Vec2 _position;
    float _radius = 0;
};

/// It is wound to and fro about a point.
class Twirl : public SwingingGridAction<Grid3D> {
public:
    static Twirl* create(float duration, const Size& gridSize, const Vec2& position, unsigned twirls, float amplitude);
    using SwingingGridAction::SwingingGridAction;
    Twirl* clone() const override { return create(_duration, _gridSize, _position, _swings, _amplitude); }
    void setPosition(const Vec2& position) { _position = position; }

private:
    void deform(Grid3D& grid, float time) override;

    Vec2 _position;
};

/// A bulge that doesn't change with time.
class Lens3D : public Grid3DAction {
public:
    static Lens3D* create(float duration, const Size& gridSize, const Vec2& position, float radius) {
        return makeAction<Lens3D>(duration, gridSize, position, radius);
    }
    Lens3D(float duration, const Size& gridSize, const Vec2& position, float radius)
        : GridAction(duration, gridSize), _position(position), _radius(radius) {}
    Lens3D* clone() const override { return create(_duration, _gridSize, _position, _radius); }
    void setPosition(const Vec2& position);

private:
    void prepare(const Grid3D&) override { _dirty = true; }
    void deform(Grid3D& grid, float time) override;

    Vec2 _position;
    float _radius;
    bool _dirty = true;
};

/// Every point trembles.
class Shaky3D : public Grid3DAction {
public:
    static Shaky3D* create(float duration, const Size& gridSize, int range, bool shakeZ) {
        return makeAction<Shaky3D>(duration, gridSize, range, shakeZ);
    }
    Shaky3D(float duration, const Size& gridSize, int range, bool shakeZ)
        : GridAction(duration, gridSize), _range(range), _shakeZ(shakeZ) {}
    Shaky3D* clone() const override { return create(_duration, _gridSize, _range, _shakeZ); }

private:
    void deform(Grid3D& grid, float time) override;

    int _range;
    bool _shakeZ;
};

void flipGrid(Grid3D& grid, float Vec3::*axis, float time);

/// It turns over, so that its edges along an axis change places.
template <bool AlongX>
class Flip3D : public Grid3DAction {
public:
    static Flip3D* create(float duration) { return makeAction<Flip3D>(duration, Size(1, 1)); }
    using GridAction::GridAction;
    Flip3D* clone() const override { return create(_duration); }

private:
    void deform(Grid3D& grid, float time) override { flipGrid(grid, AlongX ? &Vec3::x : &Vec3::y, time); }
};
using FlipX3D = Flip3D<true>;
using FlipY3D = Flip3D<false>;

}  // namespace engine
