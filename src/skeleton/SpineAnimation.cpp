#include "skeleton/SpineAnimation.h"

#include <cmath>

#include "base/Scheduler.h"
#include "base/log.h"
#include "base/once.h"
#include "scene/Director.h"
#include "skeleton/AtlasAttachmentLoader.h"

namespace engine::spine {

SpineAnimation::SpineAnimation() : SpineAnimation(std::make_unique<AtlasAttachmentLoader>()) {}

SpineAnimation::SpineAnimation(std::unique_ptr<AttachmentLoader> loader) : SkeletonRenderer(std::move(loader)) {
    _state.listener = [this](const TrackReport& report) { onTrackReport(report); };
}

void SpineAnimation::setGLProgramState(GLProgramState* state) {
    Node::setGLProgramState(state);
    for (const AttachmentPicture& picture : _pictures) {
        if (picture.sprite) picture.sprite->setGLProgramState(state);
    }
}

// --- Tracks ---

const AnimationData* SpineAnimation::findAnimation(const std::string& name, int track) const {
    const bool isTrack = track >= 0 && track < AnimationState::maxTracks;
    const AnimationData* animation = isTrack ? findByName(getSkeletonData().animations, name) : nullptr;
    if (!animation) log("Spine: Animation not found: %s", name.c_str());
    return animation;
}

std::shared_ptr<TrackEntry> SpineAnimation::setAnimation(int track, const std::string& name, bool loop) {
    const AnimationData* animation = findAnimation(name, track);
    return animation ? _state.setAnimation(track, *animation, loop) : nullptr;
}

std::shared_ptr<TrackEntry> SpineAnimation::addAnimation(int track, const std::string& name, bool loop, float delay) {
    const AnimationData* animation = findAnimation(name, track);
    return animation ? _state.addAnimation(track, *animation, loop, delay) : nullptr;
}

void SpineAnimation::setMix(const std::string& from, const std::string& to, float duration) {
    const AnimationData *first = findAnimation(from), *second = findAnimation(to);
    if (first && second) _state.setMix(*first, *second, duration);
}

const AnimationState::Track* SpineAnimation::findTrack(int track) const {
    return track >= 0 && track < std::ssize(getTracks()) ? &getTracks()[track] : nullptr;
}

std::optional<float> SpineAnimation::getCurrentTimeOnTrackIndex(int index) const {
    const AnimationState::Track* track = findTrack(index);
    if (!track || track->empty()) return std::nullopt;
    return static_cast<float>(track->front()->time / (_timeScale == 0 ? 1 : _timeScale));
}

float SpineAnimation::getAnimationDuration(const std::string& name) const {
    const AnimationData* animation = findByName(getSkeletonData().animations, name);
    return animation ? animation->duration : 0;
}

// --- Time ---

void SpineAnimation::onEnter() {
    Node::onEnter();
    scheduleUpdate();
}

void SpineAnimation::onExit() {
    unscheduleUpdate();
    Node::onExit();
}

void SpineAnimation::gotoPause(float seconds) {
    pause();
    advance(seconds);
}

void SpineAnimation::gotoPlay(float seconds) {
    gotoPause(seconds);
    resume();
}

static constexpr float usualStep = 1.0f / 30;

/// In slow motion the steps get shorter, so that the movement stays as smooth.
static float stepLength(float dt, float gameSpeed) {
    constexpr float shortest = 1e-4f;  // Less than this would be lost when it is taken off the waiting time.
    if (!(gameSpeed > 0 && gameSpeed < 1)) return usualStep;
    return std::max({gameSpeed / 30, std::min(usualStep, std::fabs(dt)), shortest});
}

void SpineAnimation::update(float dt) {
    // The frame after a load is a long one, and would carry it far beyond the pose that is to be held.
    advance(_holdFirstFrame ? std::min(dt, usualStep) : dt);
}

void SpineAnimation::advance(float dt) {
    constexpr float longestTime = 3600;
    if ((_holdFirstFrame && _skeletonTime > 0) || !(std::fabs(dt) <= longestTime)) return;
    const float length = stepLength(dt, _director->getScheduler()->getTimeScale());
    _stepAccumulator += dt;
    if (std::fabs(_stepAccumulator) <= length) return;

    const float step = std::copysign(length, _stepAccumulator);
    const float seconds = (_forward ? step : -length) * _timeScale;
    for (; std::fabs(_stepAccumulator) > length; _stepAccumulator -= step) {
        _skeletonTime += seconds;
        _state.step(*_skeleton, seconds);
    }
    _skeleton->updateWorldTransforms();
    onPosed();
}

// --- Listeners ---

void SpineAnimation::setTrackCallback(TrackEntry& entry, TrackReport::Kind kind, const ScriptCallback& callback) {
    if (!entry.listeners) entry.listeners = RefPtr<Ref>::adopt(new TrackEntryListeners);
    const RefPtr<Ref> listeners = entry.listeners;  // The callback that goes may take the entry with it.
    static_cast<TrackEntryListeners&>(*listeners).callbacks[kind] = callback;
}

void SpineAnimation::onTrackReport(const TrackReport& report) {
    if (report.entry.listeners) {
        execCallback(static_cast<TrackEntryListeners&>(*report.entry.listeners).callbacks[report.kind], report);
        if (report.kind == TrackReport::START) _holdFirstFrame = false;
    }
    execCallback(_callbacks[report.kind], report);
}

/// Counts the lives of the scripts: a call that waits is only for the one in which it was queued.
static unsigned scriptLife() {
    static unsigned life = 0;
    once([] { Director::addResetStep(ResetStep::SCRIPTS, [] { ++life; }); });
    return life;
}

void SpineAnimation::execCallback(const ScriptCallback& callback, const TrackReport& report) {
    if (!callback || isPendingDelete()) return;
    // The event lies in the node's data.
    _director->getScheduler()->performFunctionInMainThread([node = RefPtr(this), life = scriptLife(), callback,
                                                            kind = report.kind, track = report.track,
                                                            loopCount = report.loopCount, event = report.event] {
        if (life != scriptLife()) return;
        if (kind == TrackReport::EVENT) {
            callback.call("(isifs)", track, event->name.c_str(), event->intValue, event->floatValue,
                          event->stringValue ? event->stringValue->c_str() : nullptr);
        } else if (kind == TrackReport::COMPLETE) {
            callback.call("(ii)", track, loopCount);
        } else {
            callback.call("(i)", track);
        }
    });
}

// --- What it can't do ---

static void refuseBones() {
    logError(
        "%s",
        "CreateWithFile接口创建的动画，绘制机制不支持子节点穿插在spine中表现，"
        "在初始化的时候不会创建可供引擎挂载的CSpineBone对象,推荐CreateFromSpriteFrame来创建需要绑定子对象的动画。");
}

void SpineAnimation::setGrey(bool) {
    logError("%s", "CreateWithFile接口创建的动画，不支持灰化功能，推荐CreateFromSpriteFrame来创建需要灰化的spine对象");
}

bool SpineAnimation::isGrey() const {
    logError("%s",
             "CreateWithFile接口创建的动画，不支持灰化功能，始终返回False，"
             "推荐CreateFromSpriteFrame来创建需要灰化的spine对象");
    return false;
}

SpineBone* SpineAnimation::getBoneByName(const std::string&, bool) {
    refuseBones();
    return nullptr;
}

std::vector<std::string> SpineAnimation::getBoneNames() const {
    refuseBones();
    return {};
}

std::optional<size_t> SpineAnimation::getBoneIndexByName(const std::string&) const {
    refuseBones();
    return std::nullopt;
}

}  // namespace engine::spine
