#include "sprites/animated/FrameRange.h"

#include <algorithm>

namespace engine::extension {

void FrameRange::fitInto(int frameCount) {
    const int last = std::max(frameCount - 1, 0);
    if (end < 0 || end > last) end = last;
    start = std::clamp(start, 0, last);
    // A single frame has nowhere to go back to.
    if (start >= end) pingPong = false;
    current = start > end ? start : clamp(current);
    _direction = (end > start) - (end < start);
    _forward = true;
}

bool FrameRange::step() {
    current += _direction;
    return current >= std::min(start, end) && current <= std::max(start, end);
}

FrameRange::Progress FrameRange::finishStep() {
    if (current >= end || start > end) {
        current = end;
        if (pingPong) {
            _forward = false;
            _direction = std::max(_direction - 1, -1);
            return Progress::TURNS;
        }
        const Progress progress = countPass();
        if (progress == Progress::GOES_ON) current = start - _direction;
        return progress;
    }
    if (current > start) {
        // A script may have moved it here while it stood at a turn.
        _direction = _forward ? 1 : -1;
        return Progress::GOES_ON;
    }
    if (_forward && isMoving()) return Progress::GOES_ON;
    current = start;
    _forward = true;
    _direction = std::min(_direction + 1, 1);
    return countPass();
}

}  // namespace engine::extension
