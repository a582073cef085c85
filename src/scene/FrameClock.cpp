#include "scene/FrameClock.h"

#include <utility>

#include "platform/ApplicationProtocol.h"

namespace engine {

void FrameClock::initTime(float animationInterval) {
    _animationInterval = _savedAnimationInterval = animationInterval;
    _deltaTime = 0;
    _totalTime = 0;
    _totalFrames = 0;
    _nextDeltaTimeZero = true;
    _paused = false;
}

// --- Frames ---

void FrameClock::startAnimation() {
    _frameStart = Clock::now();
    _invalid = false;
    _nextDeltaTimeZero = true;
    if (auto* application = ApplicationProtocol::getInstance()) application->setAnimationInterval(_animationInterval);
}

void FrameClock::setAnimationInterval(float seconds) {
    _animationInterval = seconds;
    if (!_invalid) startAnimation();
}

void FrameClock::pause() {
    if (_paused) return;
    if (!_notRender) _savedAnimationInterval = _animationInterval;
    setAnimationInterval(0.25f);
    _paused = true;
}

void FrameClock::resume() {
    if (!_paused) return;
    setAnimationInterval(_savedAnimationInterval);
    _paused = false;
    _deltaTime = 0;
    _nextDeltaTimeZero = true;
}

void FrameClock::setNotRender(bool notRender, unsigned framesPerSecond) {
    _notRender = notRender;
    if (notRender) {
        _savedAnimationInterval = _animationInterval;
        if (framesPerSecond == 0) return stopAnimation();
        setAnimationInterval(1.0f / framesPerSecond);
    } else if (framesPerSecond == 0) {
        startAnimation();
    } else {
        setAnimationInterval(_savedAnimationInterval);
        _deltaTime = 0;
        _nextDeltaTimeZero = true;
    }
}

// --- Time ---

float FrameClock::secondsSinceFrameStart() const {
    using std::chrono::microseconds;
    const auto passed = std::chrono::duration_cast<microseconds>(Clock::now() - _frameStart);
    return static_cast<float>(passed.count()) / 1000000;
}

void FrameClock::calculateDeltaTime() {
    _deltaTime = std::exchange(_nextDeltaTimeZero, false) ? 0 : secondsSinceFrameStart();
    // The machine has slept, or was stopped in a debugger.
    if (_deltaTime > 60) _deltaTime = 1;
    _frameStart = Clock::now();
}

}  // namespace engine
