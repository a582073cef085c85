#pragma once

#include "actions/FiniteTimeAction.h"

namespace engine {

/// An action over a time: turns the frames' times into a part of its duration, from 0 to 1, and updates itself with it.
/// The first step always gives 0, whatever the frame took.
class ActionInterval : public FiniteTimeAction {
public:
    ActionInterval() = default;
    /// A duration of 0 becomes the smallest one, so that the action still gets its 0 and its 1.
    explicit ActionInterval(float duration);

    ActionInterval* clone() const override { return nullptr; }
    ActionInterval* reverse() const override { return nullptr; }

    float getElapsed() const { return _elapsed; }
    bool isDone() const override { return _elapsed >= _duration; }
    void startWithTarget(Node* target) override;
    void step(float dt) override;

    /// For effects with a strength; the others have none.
    virtual void setAmplitudeRate(float) {}
    virtual float getAmplitudeRate() const { return 0; }

protected:
    void setDurationAboveZero(float duration);

private:
    float _elapsed = 0;
    bool _firstTick = true;
};

}  // namespace engine
