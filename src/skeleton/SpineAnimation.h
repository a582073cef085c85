#pragma once

#include <array>
#include <optional>

#include "script/ScriptCallback.h"
#include "skeleton/SkeletonRenderer.h"
#include "skeleton/runtime/AnimationState.h"

namespace engine::spine {

class SpineBone;

/// Plays a skeleton's animations, in steps of a thirtieth of a second, and tells scripts what happens. By itself it
/// draws from the pages of its atlas; `SpineAnimationManager` makes it.
///
/// Scripts are never called from within a step: their calls wait in the scheduler's queue.
class SpineAnimation : public SkeletonRenderer {
public:
    SpineAnimation();

    // --- Tracks. An unknown animation or track gives a log line and null ---
    std::shared_ptr<TrackEntry> setAnimation(int track, const std::string& name, bool loop);
    std::shared_ptr<TrackEntry> addAnimation(int track, const std::string& name, bool loop, float delay);
    void setMix(const std::string& from, const std::string& to, float duration);
    const std::vector<AnimationState::Track>& getTracks() const { return _state.getTracks(); }
    /// Null for one above the highest that was ever used.
    const AnimationState::Track* findTrack(int track) const;
    /// Of the track's current entry, divided by the time scale.
    std::optional<float> getCurrentTimeOnTrackIndex(int track) const;
    /// 0 for an unknown name.
    float getAnimationDuration(const std::string& name) const;

    // --- Time ---
    float getTimeScale() const { return _timeScale; }
    void setTimeScale(float scale) { _timeScale = scale; }
    void setForward(bool forward) { _forward = forward; }
    /// Stands still after its first step, until an entry with a listener of its own starts.
    void setHoldFirstFrame(bool hold) { _holdFirstFrame = hold; }
    // Both advance by the time.
    void gotoPause(float seconds);
    void gotoPlay(float seconds);
    void update(float dt) override;
    void onEnter() override;
    void onExit() override;

    // --- Listeners ---
    void setCallback(TrackReport::Kind kind, const ScriptCallback& callback) { _callbacks[kind] = callback; }
    static void setTrackCallback(TrackEntry& entry, TrackReport::Kind kind, const ScriptCallback& callback);

    // --- What only SpineAnimationExtend can do: here they log that ---
    virtual void setGrey(bool grey);
    virtual bool isGrey() const;
    virtual SpineBone* getBoneByName(const std::string& name, bool cover);
    virtual std::vector<std::string> getBoneNames() const;
    virtual std::optional<size_t> getBoneIndexByName(const std::string& name) const;

    /// The attachments are drawn with it.
    void setGLProgramState(GLProgramState* state) override;

protected:
    explicit SpineAnimation(std::unique_ptr<AttachmentLoader> loader);

    /// The bones have moved.
    virtual void onPosed() {}

private:
    using Callbacks = std::array<ScriptCallback, TrackReport::kindCount>;
    /// A `Ref`, so that it goes at the end of the frame: dropping a callback may run scripts.
    struct TrackEntryListeners : Ref {
        Callbacks callbacks;
    };

    /// Logs when there is none, or when there is no such track.
    const AnimationData* findAnimation(const std::string& name, int track = 0) const;
    /// By whole steps; the rest waits.
    void advance(float dt);
    void onTrackReport(const TrackReport& report);
    void execCallback(const ScriptCallback& callback, const TrackReport& report);

    AnimationState _state;
    Callbacks _callbacks;
    float _timeScale = 1;
    float _stepAccumulator = 0;  // Time that is still to be advanced.
    double _skeletonTime = 0;
    bool _forward = true;
    bool _holdFirstFrame = false;
};

}  // namespace engine::spine
