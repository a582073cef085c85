#pragma once

#include "actions/ActionInterval.h"
#include "math/Vec2.h"
#include "math/Vec3.h"

namespace engine {

/// Moves a node by a distance, on top of whatever else moves it meanwhile.
class MoveBy : public ActionInterval {
public:
    static MoveBy* create(float duration, const Vec3& delta) { return makeAction<MoveBy>(duration, delta); }
    static MoveBy* create(float duration, const Vec2& delta) { return create(duration, Vec3(delta.x, delta.y, 0)); }
    MoveBy(float duration, const Vec3& delta) : ActionInterval(duration), _delta(delta) {}

    MoveBy* clone() const override { return create(_duration, _delta); }
    MoveBy* reverse() const override { return create(_duration, -_delta); }
    void startWithTarget(Node* target) override;
    void update(float time) override;

protected:
    Vec3 _delta;
    Vec3 _startPosition;
    Vec3 _previousPosition;  // Where this action last put the node.
};

/// Moves a node to a place, which may change on the way.
class MoveTo : public MoveBy {
public:
    static MoveTo* create(float duration, const Vec3& position) { return makeAction<MoveTo>(duration, position); }
    static MoveTo* create(float duration, const Vec2& position) {
        return create(duration, Vec3(position.x, position.y, 0));
    }
    MoveTo(float duration, const Vec3& position) : MoveBy(duration, {}), _endPosition(position) {}

    /// Only while the action runs.
    void setEndPos(const Vec3& position);
    MoveTo* clone() const override { return create(_duration, _endPosition); }
    MoveTo* reverse() const override { return nullptr; }
    void startWithTarget(Node* target) override;
    void update(float time) override;

private:
    Vec3 _endPosition;
    bool _retarget = false;
};

}  // namespace engine
