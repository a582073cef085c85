#pragma once

#include "actions/ActionInterval.h"
#include "math/Vec3.h"

namespace engine {

// Angles are degrees. A plain rotation has one for each axis of the picture, which differ only in a skewed turn.

class RotateBy : public ActionInterval {
public:
    static RotateBy* create(float duration, float angle) { return create(duration, angle, angle); }
    static RotateBy* create(float duration, float angleX, float angleY) {
        return makeAction<RotateBy>(duration, Vec3(angleX, angleY, 0), false);
    }
    static RotateBy* createWithAngle3D(float duration, const Vec3& angles) {
        return makeAction<RotateBy>(duration, angles, true);
    }
    RotateBy(float duration, const Vec3& angles, bool is3D) : ActionInterval(duration), _delta(angles), _is3D(is3D) {}

    RotateBy* clone() const override { return makeAction<RotateBy>(_duration, _delta, _is3D); }
    RotateBy* reverse() const override { return makeAction<RotateBy>(_duration, -_delta, _is3D); }
    void startWithTarget(Node* target) override;
    void update(float time) override;

protected:
    Vec3 _delta;
    Vec3 _start;
    bool _is3D;
};

/// Turns the shorter way.
class RotateTo : public RotateBy {
public:
    static RotateTo* create(float duration, float angle) { return create(duration, angle, angle); }
    static RotateTo* create(float duration, float angleX, float angleY) {
        return makeAction<RotateTo>(duration, Vec3(angleX, angleY, 0), false);
    }
    static RotateTo* createWithAngle3D(float duration, const Vec3& angles) {
        return makeAction<RotateTo>(duration, angles, true);
    }
    RotateTo(float duration, const Vec3& angles, bool is3D) : RotateBy(duration, {}, is3D), _end(angles) {}

    RotateTo* clone() const override { return makeAction<RotateTo>(_duration, _end, _is3D); }
    RotateTo* reverse() const override { return nullptr; }
    void startWithTarget(Node* target) override;

private:
    Vec3 _end;
};

/// The difference of two angles, the shorter way. `start` is brought into one turn of `turn` degrees first.
float shortestTurn(float& start, float end, float turn = 360);

}  // namespace engine
