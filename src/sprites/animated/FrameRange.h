#pragma once

#include <cstdint>

namespace engine::extension {

/// The way of a playback through the steps of an animation, pass after pass.
struct FrameRange {
    enum class Progress { GOES_ON, TURNS, ENDS };

    /// Brings the range, and the place in it, inside an animation of this many steps, and heads for its end.
    void fitInto(int frameCount);
    int clamp(int index) const { return index < start ? start : index > end && end >= 0 ? end : index; }
    /// False when that leads out of the range, as it does when the step before wasn't finished.
    bool step();
    /// At either end of the range: counts the pass, and decides where the next step leads.
    Progress finishStep();
    /// False where a bounce turns, and in a range of one frame.
    bool isMoving() const { return _direction != 0; }

    int start = 0;
    /// Inclusive. Negative for "to the last", while the animation isn't known.
    int end = 0;
    /// One before the start between a pass and the next.
    int current = 0;
    /// 0 or less never ends.
    int loopTimes = 0;
    /// Back and forth, with two steps at either end. Both of those at the start count as a pass.
    bool pingPong = false;

private:
    Progress countPass() { return ++_passes == loopTimes ? Progress::ENDS : Progress::GOES_ON; }

    int _direction = 0;
    bool _forward = true;
    int64_t _passes = 0;
};

}  // namespace engine::extension
