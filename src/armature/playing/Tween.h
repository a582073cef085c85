#pragma once

#include "armature/data/MovementBoneData.h"
#include "armature/playing/ProcessBase.h"

namespace engine::armature {

class Bone;

/// As an easing: the bone doesn't move between the key frames.
inline constexpr int TWEEN_EASING_MAX = 10000;

/// Takes one bone through its key frames, and writes the pose into the bone's tween data.
class Tween final : public ProcessBase {
public:
    /// The bone owns its tween.
    explicit Tween(Bone& bone) : _bone(bone) {}

    /// There must be a key frame.
    void play(MovementBoneData* keyFrames, int durationTo, int durationTween, bool loop, int easing);
    void gotoAndPlay(int frameIndex);
    void gotoAndPause(int frameIndex);
    void setMovementBoneData(MovementBoneData* keyFrames) { _keyFrames = keyFrames; }
    /// Null for a bone that takes no part in the movement.
    MovementBoneData* getMovementBoneData() const { return _keyFrames; }

private:
    void updateHandler() override;
    void endPhase();
    void forgetSegment();
    /// From the share of the pass to the eased share of the segment, which it looks for first.
    float updateFrameData(float percent);
    /// False before the first key frame and after the last.
    bool findSegment(float played);
    float eased(float share) const;
    void setBetween(const FrameData& from, const FrameData& to, bool limitSkew = true);
    void tweenNodeTo(float percent, FrameData& node);
    void arriveKeyFrame(const FrameData& keyFrame);
    void showDisplay(int index);

    Bone& _bone;
    RefPtr<MovementBoneData> _keyFrames;
    // The segment between two key frames: its first pose, and the change up to its end.
    FrameData _from;
    FrameData _between;
    float _segmentStart = 0;
    float _segmentLength = 0;
    int _frameTweenEasing = 0;
    int _toIndex = 0;
    bool _passLastFrame = false;
};

}  // namespace engine::armature
