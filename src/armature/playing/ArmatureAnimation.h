#pragma once

#include <deque>
#include <functional>

#include "armature/data/AnimationData.h"
#include "armature/playing/ProcessBase.h"
#include "script/ScriptCallback.h"

namespace engine::armature {

class Armature;
class Bone;

enum MovementEventType : int { START, COMPLETE, LOOP_COMPLETE };

/// Plays the movements of one armature. Events wait until all bones have moved; a listener may then do anything.
class ArmatureAnimation final : public ProcessBase {
public:
    using MovementListener = std::function<void(Armature*, MovementEventType, const std::string& movement)>;
    using FrameListener = std::function<void(Bone*, const std::string& event, int originFrame, int currentFrame)>;

    explicit ArmatureAnimation(Armature* armature);
    ~ArmatureAnimation() override;
    /// The armature is gone or has another player: nothing moves any more, and nobody hears the waiting events.
    void detach();

    /// -1 takes the movement's own value.
    bool play(const std::string& name, int durationTo = -1, int loop = -1);
    bool playWithIndex(int index, int durationTo = -1, int loop = -1);
    /// One pass of each, one after the other. What names no movement is left out.
    void playWithNames(const std::vector<std::string>& names, int durationTo = -1, bool loop = true);
    void playWithIndexes(const std::vector<int>& indexes, int durationTo = -1, bool loop = true);
    /// The key frames on the way raise no events.
    void gotoAndPlay(int frameIndex);
    void gotoAndPause(int frameIndex);
    void pause() override;
    void resume() override;
    void stop() override;
    void update(float dt) override;
    void setSpeedScale(float scale);
    float getSpeedScale() const { return _speedScale; }
    void forgetBone(Bone* bone);

    void setAnimationData(AnimationData* data) { _animationData = data; }
    AnimationData* getAnimationData() const { return _animationData; }
    MovementData* getMovement(const std::string& name) const;
    MovementData* getCurrentMovementData() const { return _movementData; }
    std::string getCurrentMovementID() const { return _isComplete ? std::string() : _movementID; }
    int getMovementCount() const;
    // An empty name and a negative index mean the current movement. -1 when there is none.
    int getAnimFrameCount(const std::string& name) const;
    int getAnimFrameCountByIndex(int index) const;
    void setUserObject(Ref* object) { _userObject = object; }
    Ref* getUserObject() const { return _userObject; }

    void setMovementEventCallFunc(MovementListener listener) { _movementListener = std::move(listener); }
    void setFrameEventCallFunc(FrameListener listener) { _frameListener = std::move(listener); }
    void setMovementScriptCallback(PyObject* callable) { _movementCallback = ScriptCallback(callable); }
    void setFrameScriptCallback(PyObject* callable) { _frameCallback = ScriptCallback(callable); }
    void frameEvent(Bone* bone, const std::string& name, int originFrameIndex, int currentFrameIndex);
    void movementEvent(MovementEventType type);

private:
    struct FrameEvent {
        RefPtr<Bone> bone;
        std::string name;
        int originFrameIndex;
        int currentFrameIndex;
    };
    struct MovementEvent {
        MovementEventType type;
        std::string movementID;
    };

    const std::string* movementName(int index) const;
    void start(const std::string& name, int durationTo, int loop);
    void startBone(Bone& bone, int durationTo, bool loop);
    void passSpeedOn(Bone& bone) const;
    void updateHandler() override;
    void updateMovementList();
    void dispatchEvents();
    void dispatch(const FrameEvent& event);
    void dispatch(const MovementEvent& event);

    Armature* _armature;  // It detaches its player.
    RefPtr<AnimationData> _animationData;
    RefPtr<MovementData> _movementData;
    std::string _movementID;
    float _speedScale = 1;
    Vector<Bone*> _movingBones;
    RefPtr<Ref> _userObject;

    std::vector<std::string> _movementList;  // Empty unless a list plays.
    size_t _movementIndex = 0;
    bool _movementListLoop = false;
    int _movementListDurationTo = -1;

    bool _ignoreFrameEvent = false;
    bool _isDispatching = false;
    std::deque<FrameEvent> _frameEvents;
    std::deque<MovementEvent> _movementEvents;
    ScriptCallback _movementCallback;
    ScriptCallback _frameCallback;
    MovementListener _movementListener;
    FrameListener _frameListener;
};

}  // namespace engine::armature
