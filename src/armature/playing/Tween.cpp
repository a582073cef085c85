#include "armature/playing/Tween.h"

#include <cmath>

#include "actions/easing.h"
#include "armature/Armature.h"

namespace engine::armature {

void Tween::forgetSegment() {
    _toIndex = 0;
    _segmentStart = _segmentLength = 0;
}

void Tween::play(MovementBoneData* keyFrames, int durationTo, int durationTween, bool loop, int easing) {
    begin(truncated(keyFrames->duration), durationTo, loop, easing);
    forgetSegment();
    _passLastFrame = false;
    const bool playsAgain = _keyFrames == keyFrames;
    _keyFrames = keyFrames;
    _durationTween = truncated(static_cast<float>(durationTween) * keyFrames->scale);

    const FrameData& first = *keyFrames->getFrame(0);
    FrameData& pose = *_bone.getTweenData();
    pose.displayIndex = first.displayIndex;
    pose.hasColor = first.hasColor;
    pose.setColor(first.getColor());

    if (_rawDuration == 0) {
        setBetween(durationTo == 0 ? first : pose, first);
        _frameTweenEasing = 0;
    } else if (keyFrames->frames.size() > 1 && loop && keyFrames->delay != 0) {
        tweenNodeTo(updateFrameData(1 - keyFrames->delay), _between);
        setBetween(pose, _between);
    } else {
        setBetween(durationTo == 0 || playsAgain ? first : pose, first);
    }
    tweenNodeTo(0, pose);
}

void Tween::gotoAndPlay(int frameIndex) {
    gotoFrame(frameIndex);
    forgetSegment();
}

void Tween::gotoAndPause(int frameIndex) {
    gotoAndPlay(frameIndex);
    pause();
}

void Tween::endPhase() {
    const auto pass = static_cast<float>(_durationTween);
    switch (_loopType) {
        case SINGLE_FRAME:
        case ANIMATION_MAX:
            return complete();
        case ANIMATION_NO_LOOP:
            _loopType = ANIMATION_MAX;
            if (_durationTween <= 0) return complete();
            _currentPercent = (_currentPercent - 1) * static_cast<float>(_nextFrameIndex) / pass;
            if (_currentPercent >= 1) return complete();
            _nextFrameIndex = _durationTween;
            _currentFrame = pass * _currentPercent;
            return forgetSegment();
        case ANIMATION_TO_LOOP_FRONT:
            _loopType = ANIMATION_LOOP_FRONT;
            _nextFrameIndex = std::max(_durationTween, 1);
            _currentPercent = _keyFrames->delay != 0 ? 1 - _keyFrames->delay : 0;
            _currentFrame = _currentPercent * static_cast<float>(_nextFrameIndex);
            return forgetSegment();
        default:
            return;  // The clock has wrapped by itself.
    }
}

void Tween::updateHandler() {
    if (!_keyFrames) return;
    if (_currentPercent >= 1) endPhase();
    float percent = _currentPercent;
    if (_loopType >= 0) {
        percent = updateFrameData(percent);
    } else if (percent < 1) {
        percent = _currentPercent = static_cast<float>(std::sin(percent * M_PI_2));
    }
    if (_frameTweenEasing != TWEEN_EASING_MAX) tweenNodeTo(percent, *_bone.getTweenData());
}

float Tween::updateFrameData(float percent) {
    if (percent > 1 && _keyFrames->delay != 0) percent = std::fmod(percent, 1.0f);
    const float played = (static_cast<float>(_rawDuration) - 1) * percent;
    const bool isInSegment = played >= _segmentStart && played < _segmentStart + _segmentLength;
    if (!isInSegment && !findSegment(played)) return _currentPercent;
    return eased(_segmentLength == 0 ? 0 : (played - _segmentStart) / _segmentLength);
}

bool Tween::findSegment(float played) {
    const auto start = [](const FrameData* frame) { return static_cast<float>(frame->frameIndex); };
    const Vector<FrameData*>& frames = _keyFrames->frames;
    const bool isBefore = played < start(frames.front()), isAfter = played >= start(frames.back());
    if (isBefore || (isAfter && _passLastFrame)) {
        const FrameData& held = isBefore ? *frames.front() : *frames.back();
        setBetween(held, held);
        return false;
    }
    _passLastFrame = isAfter;

    const FrameData *from = nullptr, *to = nullptr;
    // Once round at most: a file's key frames may be in any order.
    for (ssize_t left = frames.size(); left > 0; --left) {
        from = frames.at(_toIndex);
        _toIndex = (_toIndex + 1) % static_cast<int>(frames.size());
        to = frames.at(_toIndex);
        if (!from->eventName.empty() && _bone.getArmature()) {
            _bone.getArmature()->getAnimation()->frameEvent(&_bone, from->eventName, from->frameIndex,
                                                            truncated(played));
        }
        if (played == start(from) || (_passLastFrame && _toIndex == 0)) break;
        if (played > start(from) && played < start(to)) break;
    }
    _segmentStart = start(from);
    _segmentLength = start(to) - start(from);
    _frameTweenEasing = from->easing;
    setBetween(*from, *to, false);
    return true;
}

float Tween::eased(float share) const {
    constexpr size_t customCurveParameters = 8;
    const int kind = _frameTweenEasing != 0 ? _frameTweenEasing : _tweenEasing;
    if (kind == 0 || kind == TWEEN_EASING_MAX || _passLastFrame) return share;
    const auto type = static_cast<easing::EasingType>(kind);
    const std::vector<float>& parameters = _from.easingParams;
    if (type == easing::EasingType::Custom && parameters.size() < customCurveParameters) return share;
    return easing::easeByType(share, type, parameters.empty() ? nullptr : parameters.data());
}

void Tween::setBetween(const FrameData& from, const FrameData& to, bool limitSkew) {
    // A bone that appears or vanishes doesn't move meanwhile.
    const bool appears = from.displayIndex < 0 && to.displayIndex >= 0;
    const bool vanishes = to.displayIndex < 0 && from.displayIndex >= 0;
    _from.copyFrom(appears ? to : from);
    _between.setDifference(appears || vanishes ? to : from, to, limitSkew);
    if (!from.isTweenFrame) {
        _bone.getTweenData()->copyFrom(from);
        _bone.getTweenData()->isTweenFrame = true;
    }
    arriveKeyFrame(from);
}

void Tween::tweenNodeTo(float percent, FrameData& node) {
    if (!_from.isTweenFrame) percent = 0;
    for (const auto field :
         {&BaseData::x, &BaseData::y, &BaseData::skewX, &BaseData::skewY, &BaseData::scaleX, &BaseData::scaleY}) {
        node.*field = _from.*field + percent * _between.*field;
    }
    _bone.setTransformDirty(true);
    if (!_between.hasColor) return;
    for (const auto channel : {&BaseData::alpha, &BaseData::red, &BaseData::green, &BaseData::blue}) {
        node.*channel = truncated(static_cast<float>(_from.*channel) + percent * static_cast<float>(_between.*channel));
    }
    _bone.updateColor();
}

void Tween::showDisplay(int index) {
    DisplayManager& displays = *_bone.getDisplayManager();
    if (!displays.isForceChangeDisplay()) return displays.changeDisplayWithIndex(index, false);
    // A key frame may hide the bone, but the script's choice comes back after it.
    const int forced = displays.getForcedDisplayIndex();
    const bool hides = index < 0 && _keyFrames && _keyFrames->frames.size() != 1;
    displays.changeDisplayWithIndex(hides ? index : forced, true);
    displays.setForcedDisplayIndex(forced);
}

void Tween::arriveKeyFrame(const FrameData& keyFrame) {
    showDisplay(keyFrame.displayIndex);
    _bone.getTweenData()->zOrder = keyFrame.zOrder;
    _bone.updateZOrder();
    _bone.setBlendFunc(keyFrame.blendFunc);
    Armature* nested = _bone.getChildArmature();
    if (nested && !keyFrame.movementName.empty()) nested->getAnimation()->play(keyFrame.movementName);
}

}  // namespace engine::armature
