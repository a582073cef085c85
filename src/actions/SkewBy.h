#pragma once

#include "actions/ActionInterval.h"
#include "math/Vec2.h"

namespace engine {

/// Angles are degrees.
class SkewTo : public ActionInterval {
public:
    static SkewTo* create(float duration, float x, float y) { return makeAction<SkewTo>(duration, Vec2(x, y)); }
    SkewTo(float duration, const Vec2& end) : ActionInterval(duration), _end(end) {}

    SkewTo* clone() const override { return makeAction<SkewTo>(_duration, _end); }
    SkewTo* reverse() const override { return nullptr; }
    void startWithTarget(Node* target) override;
    void update(float time) override;

protected:
    Vec2 _end;
    Vec2 _start;
    Vec2 _delta;
};

class SkewBy : public SkewTo {
public:
    static SkewBy* create(float duration, float x, float y) { return makeAction<SkewBy>(duration, Vec2(x, y)); }
    SkewBy(float duration, const Vec2& skew) : SkewTo(duration, skew), _skew(skew) {}

    SkewBy* clone() const override { return makeAction<SkewBy>(_duration, _skew); }
    SkewBy* reverse() const override { return makeAction<SkewBy>(_duration, -_skew); }
    void startWithTarget(Node* target) override;

private:
    Vec2 _skew;
};

}  // namespace engine
