#pragma once

#include "actions/ActionInterval.h"
#include "math/Vec2.h"

namespace engine {

/// Moves a node along a curve, on top of whatever else moves it meanwhile.
class CurveAction : public ActionInterval {
public:
    using ActionInterval::ActionInterval;
    void startWithTarget(Node* target) override;
    void update(float time) override;

protected:
    /// The way from the start at this time.
    virtual Vec2 offsetAt(float time) const = 0;

    Vec2 _startPosition;
    Vec2 _previousPosition;  // Where this action last put the node.
};

class JumpBy : public CurveAction {
public:
    static JumpBy* create(float duration, const Vec2& delta, float height, int jumps) {
        return makeAction<JumpBy>(duration, delta, height, jumps);
    }
    /// A negative number of jumps counts as none.
    JumpBy(float duration, const Vec2& delta, float height, int jumps)
        : CurveAction(duration), _delta(delta), _height(height), _jumps(jumps > 0 ? jumps : 0) {}

    JumpBy* clone() const override { return create(_duration, _delta, _height, _jumps); }
    JumpBy* reverse() const override { return create(_duration, -_delta, _height, _jumps); }

protected:
    Vec2 offsetAt(float time) const override;

    Vec2 _delta;
    float _height;
    int _jumps;
};

class JumpTo : public JumpBy {
public:
    static JumpTo* create(float duration, const Vec2& position, float height, int jumps) {
        return makeAction<JumpTo>(duration, position, height, jumps);
    }
    JumpTo(float duration, const Vec2& position, float height, int jumps)
        : JumpBy(duration, position, height, jumps), _end(position) {}

    JumpTo* clone() const override { return create(_duration, _end, _height, _jumps); }
    JumpTo* reverse() const override { return nullptr; }
    void startWithTarget(Node* target) override;

private:
    Vec2 _end;
};

/// A cubic curve from where the node is.
struct BezierConfig {
    Vec2 endPosition;
    Vec2 controlPoint1;
    Vec2 controlPoint2;
};

/// The points are relative to the start.
class BezierBy : public CurveAction {
public:
    static BezierBy* create(float duration, const BezierConfig& config) {
        return makeAction<BezierBy>(duration, config);
    }
    BezierBy(float duration, const BezierConfig& config) : CurveAction(duration), _config(config) {}

    BezierBy* clone() const override { return create(_duration, _config); }
    BezierBy* reverse() const override;

protected:
    Vec2 offsetAt(float time) const override;

    BezierConfig _config;
};

/// The points are places.
class BezierTo : public BezierBy {
public:
    static BezierTo* create(float duration, const BezierConfig& config) {
        return makeAction<BezierTo>(duration, config);
    }
    BezierTo(float duration, const BezierConfig& config) : BezierBy(duration, config), _places(config) {}

    BezierTo* clone() const override { return create(_duration, _places); }
    BezierTo* reverse() const override { return nullptr; }
    void startWithTarget(Node* target) override;

private:
    BezierConfig _places;
};

}  // namespace engine
