#pragma once

#include <chrono>

namespace engine {

/// When the frames come, how long they take, and whether time passes in the game. In seconds.
class FrameClock {
public:
    void startAnimation();
    /// No frames are run: only the window's events are looked after.
    void stopAnimation() { _invalid = true; }
    bool isAnimating() const { return !_invalid; }
    void setAnimationInterval(float seconds);
    float getAnimationInterval() const { return _animationInterval; }
    /// Timers and actions stand still, and frames become rare.
    void pause();
    void resume();
    bool isPaused() const { return _paused; }
    /// Frames pass without drawing.
    void setNotRender(bool notRender) { _notRender = notRender; }
    /// The same at another frame rate; 0 stops the frames altogether.
    void setNotRender(bool notRender, unsigned framesPerSecond);
    bool isNotRender() const { return _notRender; }

    float getDeltaTime() const { return _deltaTime; }
    float getTotalTime() const { return static_cast<float>(_totalTime); }
    unsigned getTotalFrames() const { return _totalFrames; }
    /// Added once, to the next scheduler update.
    void setExtraDeltaTime(float seconds) { _extraDeltaTime = seconds; }
    void setNextDeltaTimeZero(bool zero) { _nextDeltaTimeZero = zero; }

protected:
    FrameClock() = default;
    ~FrameClock() = default;

    /// A new game's time begins.
    void initTime(float animationInterval);
    /// A frame begins.
    void calculateDeltaTime();
    float secondsSinceFrameStart() const;

    float _deltaTime = 0;
    float _extraDeltaTime = 0;
    double _totalTime = 0;  // A float would stop growing after some days.
    unsigned _totalFrames = 0;

private:
    using Clock = std::chrono::steady_clock;

    Clock::time_point _frameStart = Clock::now();
    float _animationInterval = 0;
    float _savedAnimationInterval = 0;
    bool _nextDeltaTimeZero = true;
    bool _paused = false;
    bool _invalid = true;
    bool _notRender = false;
};

}  // namespace engine
