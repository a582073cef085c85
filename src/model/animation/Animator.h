#pragma once

#include <string>
#include <vector>

#include "base/RefPtr.h"
#include "model/animation/Animation3D.h"
#include "model/files/NodePose.h"

namespace engine {

class Skeleton3D;

/// What one model plays: a main animation, which may fade in from the pose before it, and layers over that.
///
/// Time passing only moves clocks. The pose is worked out when somebody asks for it, so a model that nobody sees costs
/// next to nothing.
class Animator {
public:
    enum class Event { NONE, WRAPPED, ENDED };

    /// An animation mixed in over the main one.
    struct Layer {
        /// In place of an owner: the animator plays the layer once by itself.
        static constexpr int SELF = 0;

        int owner = SELF;  // The id of the action that moves its time on.
        RefPtr<Animation3D> animation;
        std::string root;
        float weight = 1;
        float time = 0;
    };

    /// The skeleton must outlive it.
    explicit Animator(Skeleton3D& skeleton) : _skeleton(skeleton) {}
    /// The skeleton has other nodes now.
    void findNodesAnew();

    // --- The main animation ---
    void play(Animation3D* animation, Animation3D::Range range, bool loop, float firstTime, float transTime);
    /// Holds the pose for good.
    void stop();
    void setPaused(bool paused) { _paused = paused; }
    void setSpeed(float speed);
    float getSpeed() const { return _speed; }
    void setFps(int fps) { _poseInterval = fps > 0 ? 1.0f / static_cast<float>(fps) : 0; }
    /// Null before the first play.
    Animation3D* getAnimation() const { return _animation; }
    const Animation3D::Range& getRange() const { return _range; }
    float getTime() const { return _time; }
    bool isLooping() const { return _loop; }
    bool isPlaying() const { return _playing; }

    // --- Layers ---
    /// Starts the layer, or moves on the one that its owner has.
    void showLayer(const Layer& layer);
    void endLayer(int owner);

    /// Is there anything for `advance` to do?
    bool isActive() const;
    Event advance(float dt);
    void updatePose();

private:
    struct PlayedLayer : Layer {
        std::vector<int> nodes;
        bool ended = false;  // It holds its last pose.
        int idleFrames = 0;  // Since its owner moved it on.
    };

    Event advanceMain(float dt);
    /// True when one has ended.
    bool advanceLayers(float dt);
    void dropEndedLayers();

    Skeleton3D& _skeleton;

    RefPtr<Animation3D> _animation;
    std::vector<int> _nodes;
    Animation3D::Range _range;
    float _time = 0;
    float _speed = 1;
    bool _loop = false;
    bool _playing = false;
    bool _paused = false;
    bool _advanced = false;

    std::vector<NodePose> _fadeFrom;  // Empty without a transition.
    float _fadeDuration = 0;
    float _fadeElapsed = 0;

    std::vector<PlayedLayer> _layers;

    float _poseInterval = 0;
    float _sincePose = 0;
    bool _poseDue = false;
};

}  // namespace engine
