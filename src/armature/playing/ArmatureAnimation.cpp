#include "armature/playing/ArmatureAnimation.h"

#include <cmath>

#include "armature/Armature.h"
#include "base/log.h"
#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/wrapRef.h"

namespace engine::armature {

ArmatureAnimation::ArmatureAnimation(Armature* armature) : _armature(armature) {}
ArmatureAnimation::~ArmatureAnimation() = default;

void ArmatureAnimation::detach() {
    stop();
    _armature = nullptr;
    _frameEvents.clear();
    _movementEvents.clear();
}

void ArmatureAnimation::forgetBone(Bone* bone) {
    _movingBones.eraseObject(bone);
}

// --- Movements ---

MovementData* ArmatureAnimation::getMovement(const std::string& name) const {
    return _animationData ? _animationData->getMovement(name) : nullptr;
}

const std::string* ArmatureAnimation::movementName(int index) const {
    if (!_animationData || index < 0 || index >= std::ssize(_animationData->movementNames)) return nullptr;
    return &_animationData->movementNames[index];
}

int ArmatureAnimation::getMovementCount() const {
    return _animationData ? static_cast<int>(_animationData->getMovementCount()) : 0;
}

int ArmatureAnimation::getAnimFrameCount(const std::string& name) const {
    const MovementData* movement = name.empty() ? _movementData.get() : getMovement(name);
    return movement ? movement->duration : -1;
}

int ArmatureAnimation::getAnimFrameCountByIndex(int index) const {
    if (index < 0) return getAnimFrameCount("");
    return index < getMovementCount() ? getAnimFrameCount(*movementName(index)) : -1;
}

// --- Playing ---

bool ArmatureAnimation::play(const std::string& name, int durationTo, int loop) {
    if (name.empty()) {
        logDebug("_animationData can not be null");
        return false;
    }
    _movementData = getMovement(name);
    if (!_movementData || !_armature) {
        logError("_movementData can not be null: there is no animation %s", name.c_str());
        return false;
    }
    _movementList.clear();
    start(name, durationTo, loop);
    return true;
}

void ArmatureAnimation::start(const std::string& name, int durationTo, int loop) {
    _movementID = name;
    _movementData = getMovement(name);
    if (!_movementData || !_armature) return;
    const MovementData& movement = *_movementData;
    if (durationTo == -1) durationTo = movement.durationTo;
    const bool loops = loop < 0 ? movement.loop : loop != 0;
    begin(movement.duration, durationTo, loops, movement.easing);
    _processScale = _speedScale * movement.scale;
    _frameStepMode = _armature->isFrameStepMode();
    _durationTween = movement.durationTween != 0 ? movement.durationTween : movement.duration;

    _movingBones.clear();
    // A copy: the listeners of a nested armature run in between.
    for (Bone* bone : Vector<Bone*>(_armature->getBones())) {
        if (!_armature || _movementData != &movement) return;
        if (bone->getArmature() == _armature) startBone(*bone, durationTo, loops);
    }
    if (_armature) _armature->update(0);
}

void ArmatureAnimation::startBone(Bone& bone, int durationTo, bool loop) {
    Tween& tween = *bone.getTween();
    MovementBoneData* keyFrames = _movementData->getBoneMovement(bone.getName());
    if (keyFrames && !keyFrames->frames.empty()) {
        if (!_movingBones.contains(&bone)) _movingBones.pushBack(&bone);
        keyFrames->duration = static_cast<float>(_movementData->duration);
        tween.setFrameStepMode(_frameStepMode);
        tween.play(keyFrames, durationTo, _durationTween, loop, _tweenEasing);
        passSpeedOn(bone);
    } else if (!bone.isIgnoreMovementBoneData()) {
        FrameData& pose = *bone.getTweenData();
        pose.x = pose.y = pose.skewX = pose.skewY = 0;
        pose.scaleX = pose.scaleY = 1;
        bone.setTransformDirty(true);
        bone.changeDisplayWithIndex(-1, false);
        tween.setMovementBoneData(nullptr);
        tween.stop();
    }
}

bool ArmatureAnimation::playWithIndex(int index, int durationTo, int loop) {
    if (const std::string* name = movementName(index)) return play(*name, durationTo, loop);
    logDebug("Anim Index not valid!");
    return false;
}

void ArmatureAnimation::playWithNames(const std::vector<std::string>& names, int durationTo, bool loop) {
    _movementList = names;
    std::erase_if(_movementList, [&](const std::string& name) { return !getMovement(name); });
    _movementListLoop = loop;
    _movementListDurationTo = durationTo;
    _movementIndex = 0;
    updateMovementList();
}

void ArmatureAnimation::playWithIndexes(const std::vector<int>& indexes, int durationTo, bool loop) {
    std::vector<std::string> names;
    for (const int index : indexes) {
        if (const std::string* name = movementName(index)) names.push_back(*name);
    }
    playWithNames(names, durationTo, loop);
}

void ArmatureAnimation::updateMovementList() {
    if (_movementListLoop && _movementIndex >= _movementList.size()) _movementIndex = 0;
    if (_movementIndex < _movementList.size()) start(_movementList[_movementIndex++], _movementListDurationTo, 0);
}

void ArmatureAnimation::gotoAndPlay(int frameIndex) {
    if (!_armature || !_movementData || frameIndex < 0 || frameIndex > _movementData->duration) {
        logDebug("Please ensure you have played a movement, and the frameIndex is in the range.");
        return;
    }
    const bool ignored = std::exchange(_ignoreFrameEvent, true);
    gotoFrame(frameIndex);
    for (Bone* bone : _movingBones) bone->getTween()->gotoAndPlay(frameIndex);
    _armature->update(0);
    _ignoreFrameEvent = ignored;
}

void ArmatureAnimation::gotoAndPause(int frameIndex) {
    gotoAndPlay(frameIndex);
    pause();
}

void ArmatureAnimation::pause() {
    for (Bone* bone : _movingBones) bone->getTween()->pause();
    ProcessBase::pause();
    if (_armature) _armature->updateBoundingBox();
}

void ArmatureAnimation::resume() {
    for (Bone* bone : _movingBones) bone->getTween()->resume();
    ProcessBase::resume();
}

void ArmatureAnimation::stop() {
    for (Bone* bone : _movingBones) bone->getTween()->stop();
    _movingBones.clear();
    ProcessBase::stop();
}

void ArmatureAnimation::setSpeedScale(float scale) {
    if (scale == _speedScale || !_armature) return;
    _speedScale = scale;
    _processScale = _movementData ? scale * _movementData->scale : scale;
    for (Bone* bone : _armature->getBones()) passSpeedOn(*bone);
}

void ArmatureAnimation::passSpeedOn(Bone& bone) const {
    bone.getTween()->setProcessScale(_processScale);
    if (Armature* nested = bone.getChildArmature()) nested->getAnimation()->setSpeedScale(_processScale);
}

void ArmatureAnimation::updateHandler() {
    if (!(_currentPercent >= 1)) return;
    switch (_loopType) {
        case SINGLE_FRAME:
        case ANIMATION_MAX:
            complete();
            movementEvent(COMPLETE);
            return updateMovementList();
        case ANIMATION_NO_LOOP:
            _loopType = ANIMATION_MAX;
            _currentFrame = (_currentPercent - 1) * static_cast<float>(_nextFrameIndex);
            _currentPercent = _currentFrame / static_cast<float>(_durationTween);
            if (_currentPercent >= 1) return;
            _nextFrameIndex = _durationTween;
            return movementEvent(START);
        case ANIMATION_TO_LOOP_FRONT:
            _loopType = ANIMATION_LOOP_FRONT;
            _currentPercent = std::fmod(_currentPercent, 1.0f);
            _nextFrameIndex = std::max(_durationTween, 1);
            return movementEvent(START);
        default:
            return movementEvent(LOOP_COMPLETE);
    }
}

void ArmatureAnimation::update(float dt) {
    ProcessBase::update(dt);
    // By index: the listeners of a nested armature may change the list.
    for (ssize_t i = 0; i < _movingBones.size(); ++i) _movingBones.at(i)->getTween()->update(dt);
    if (!_isDispatching && !(_frameEvents.empty() && _movementEvents.empty())) dispatchEvents();
}

// --- Events ---

void ArmatureAnimation::frameEvent(Bone* bone, const std::string& name, int originFrameIndex, int currentFrameIndex) {
    if (_ignoreFrameEvent || !(_frameCallback || _frameListener)) return;
    _frameEvents.push_back({bone, name, originFrameIndex, currentFrameIndex});
}

void ArmatureAnimation::movementEvent(MovementEventType type) {
    if (_movementCallback || _movementListener) _movementEvents.push_back({type, _movementID});
}

template <typename Event>
static Event takeFirst(std::deque<Event>& events) {
    Event first = std::move(events.front());
    events.pop_front();
    return first;
}

void ArmatureAnimation::dispatchEvents() {
    // A listener that starts a movement whenever one starts would never let the frame end: the rest waits.
    constexpr size_t mostFollowUps = 64;
    const RefPtr<Armature> kept = _armature;
    _isDispatching = true;
    for (size_t left = _frameEvents.size() + _movementEvents.size() + mostFollowUps; left > 0 && _armature; --left) {
        if (!_frameEvents.empty()) {
            dispatch(takeFirst(_frameEvents));
        } else if (!_movementEvents.empty()) {
            dispatch(takeFirst(_movementEvents));
        }
    }
    _isDispatching = false;
}

// Listeners are called through copies, since they may replace themselves.

void ArmatureAnimation::dispatch(const FrameEvent& event) {
    const bool ignored = std::exchange(_ignoreFrameEvent, true);
    if (const ScriptCallback callback = _frameCallback) {
        const PythonHold hold;
        const PyOwned bone(wrapRef(event.bone.get()));
        callback.call("(Osii)", bone.get(), event.name.c_str(), event.originFrameIndex, event.currentFrameIndex);
    }
    if (const FrameListener listener = _frameListener) {
        listener(event.bone, event.name, event.originFrameIndex, event.currentFrameIndex);
    }
    _ignoreFrameEvent = ignored;
}

void ArmatureAnimation::dispatch(const MovementEvent& event) {
    Armature* armature = _armature;
    if (const ScriptCallback callback = _movementCallback) {
        const PythonHold hold;
        const PyOwned wrapper(wrapRef(armature));
        callback.call("(Ois)", wrapper.get(), static_cast<int>(event.type), event.movementID.c_str());
    }
    if (const MovementListener listener = _movementListener) listener(armature, event.type, event.movementID);
}

}  // namespace engine::armature
