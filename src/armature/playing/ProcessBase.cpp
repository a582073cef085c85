#include "armature/playing/ProcessBase.h"

#include <algorithm>
#include <cmath>

namespace engine::armature {

int ProcessBase::truncated(float value) {
    return std::isnan(value) ? 0 : static_cast<int>(std::clamp(value, -2e9f, 2e9f));
}

void ProcessBase::begin(int rawDuration, int durationTo, bool loop, int tweenEasing) {
    _isComplete = _isPause = false;
    _isPlaying = true;
    _currentFrame = 0;
    _rawDuration = rawDuration;
    _nextFrameIndex = durationTo;
    _tweenEasing = tweenEasing;
    _loopType = rawDuration == 0 ? SINGLE_FRAME : loop ? ANIMATION_TO_LOOP_FRONT : ANIMATION_NO_LOOP;
}

void ProcessBase::pause() {
    _isPause = true;
    _isPlaying = false;
}

void ProcessBase::resume() {
    _isPause = false;
    _isPlaying = true;
}

void ProcessBase::stop() {
    _isComplete = true;
    _isPlaying = false;
}

void ProcessBase::complete() {
    _currentPercent = 1;
    ProcessBase::stop();
}

void ProcessBase::update(float dt) {
    if (_isComplete || _isPause || dt > 1 || _rawDuration <= 0) return;
    if (_nextFrameIndex <= 0) {
        _currentPercent = 1;
        _currentFrame = 0;
    } else {
        const auto length = static_cast<float>(_nextFrameIndex);
        _currentFrame += _frameStepMode ? _processScale : _processScale * (dt / (1 / framesPerSecond));
        _currentPercent = _currentFrame / length;
        if (std::fabs(_currentFrame) >= length) _currentFrame = std::fmod(_currentFrame, length);
    }
    updateHandler();
}

void ProcessBase::gotoFrame(int frameIndex) {
    if (_loopType == ANIMATION_NO_LOOP) _loopType = ANIMATION_MAX;
    if (_loopType == ANIMATION_TO_LOOP_FRONT) _loopType = ANIMATION_LOOP_FRONT;
    _isComplete = _isPause = false;
    _isPlaying = true;
    _nextFrameIndex = _durationTween;
    _currentPercent = _rawDuration > 1 ? static_cast<float>(frameIndex) / static_cast<float>(_rawDuration - 1) : 0;
    _currentFrame = static_cast<float>(_nextFrameIndex) * _currentPercent;
}

}  // namespace engine::armature
