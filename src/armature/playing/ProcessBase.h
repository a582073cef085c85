#pragma once

#include "base/Ref.h"

namespace engine::armature {

/// The phases of a movement. The negative ones come before its first pass.
enum AnimationType : int {
    SINGLE_FRAME = -4,
    ANIMATION_NO_LOOP,
    ANIMATION_TO_LOOP_FRONT,
    ANIMATION_TO_LOOP_BACK,
    ANIMATION_LOOP_FRONT,
    ANIMATION_LOOP_BACK,
    ANIMATION_MAX,
};

/// The clock of a movement, for the player and for each bone's tween: first the blend into it, then its passes.
class ProcessBase : public Ref {
public:
    static constexpr float framesPerSecond = 60;

    virtual void pause();
    virtual void resume();
    virtual void stop();
    /// More than a second is a stalled frame, and counts for nothing.
    virtual void update(float dt);

    int getCurrentFrameIndex() const { return truncated((static_cast<float>(_rawDuration) - 1) * _currentPercent); }
    float getCurrentPercent() const { return _currentPercent; }
    int getRawDuration() const { return _rawDuration; }
    void setProcessScale(float scale) { _processScale = scale; }
    float getProcessScale() const { return _processScale; }
    void setIsPause(bool paused) { _isPause = paused; }
    bool isPause() const { return _isPause; }
    void setIsComplete(bool complete) { _isComplete = complete; }
    bool isComplete() const { return _isComplete; }
    void setIsPlaying(bool playing) { _isPlaying = playing; }
    bool isPlaying() const { return _isPlaying; }
    /// Every update is one frame, however long it took.
    void setFrameStepMode(bool on) { _frameStepMode = on; }
    bool isFrameStepMode() const { return _frameStepMode; }

protected:
    /// Also for what no int holds: files may have any number.
    static int truncated(float value);

    void begin(int rawDuration, int durationTo, bool loop, int tweenEasing);
    /// Ends the blend, and plays on from there.
    void gotoFrame(int frameIndex);
    void complete();
    virtual void updateHandler() = 0;

    float _processScale = 1;
    bool _isPause = true;
    bool _isComplete = true;
    bool _isPlaying = false;
    bool _frameStepMode = false;
    float _currentPercent = 0;  // Of the phase; 1 or more when it is over.
    float _currentFrame = 0;
    int _nextFrameIndex = 0;  // The frames of the phase.
    int _rawDuration = 0;
    int _durationTween = 0;
    int _tweenEasing = 0;
    AnimationType _loopType = ANIMATION_LOOP_BACK;
};

}  // namespace engine::armature
