#pragma once

#include "actions/ActionInterval.h"
#include "math/Vec3.h"

namespace engine {

class ScaleTo : public ActionInterval {
public:
    static ScaleTo* create(float duration, float scale) { return create(duration, scale, scale, scale); }
    static ScaleTo* create(float duration, float x, float y, float z = 1) {
        return makeAction<ScaleTo>(duration, Vec3(x, y, z));
    }
    ScaleTo(float duration, const Vec3& end) : ActionInterval(duration), _end(end) {}

    ScaleTo* clone() const override { return makeAction<ScaleTo>(_duration, _end); }
    ScaleTo* reverse() const override { return nullptr; }
    void startWithTarget(Node* target) override;
    void update(float time) override;

protected:
    Vec3 _end;
    Vec3 _start;
    Vec3 _delta;
};

/// Multiplies the scale.
class ScaleBy : public ScaleTo {
public:
    static ScaleBy* create(float duration, float factor) { return create(duration, factor, factor, factor); }
    static ScaleBy* create(float duration, float x, float y, float z = 1) {
        return makeAction<ScaleBy>(duration, Vec3(x, y, z));
    }
    using ScaleTo::ScaleTo;

    ScaleBy* clone() const override { return makeAction<ScaleBy>(_duration, _end); }
    ScaleBy* reverse() const override { return create(_duration, 1 / _end.x, 1 / _end.y, 1 / _end.z); }
    void startWithTarget(Node* target) override;
};

}  // namespace engine
