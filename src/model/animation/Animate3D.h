#pragma once

#include "actions/ActionInterval.h"
#include "model/animation/Animator.h"

namespace engine {

class Sprite3D;

/// Plays an animation on a model, over its main one. On any other node it only takes its time.
class Animate3D : public ActionInterval {
public:
    // Null without an animation. A duration that isn't above 0, or a negative end frame, means to the end.
    static Animate3D* create(Animation3D* animation) { return createWithRange(animation, 0, -1); }
    static Animate3D* createWithRange(Animation3D* animation, float fromTime, float duration);
    static Animate3D* createWithFrames(Animation3D* animation, int startFrame, int endFrame, float frameRate);
    Animate3D(Animation3D* animation, Animation3D::Range range);

    /// It moves this bone and those below it; an empty name means all.
    void setSubBoneRoot(const std::string& name) { _layer.root = name; }
    void setWeight(float weight);
    /// Below 0 it plays backwards.
    void setSpeed(float speed);
    float getSpeed() const { return _speed; }
    /// The duration at speed 1.
    float getOriginalInterval() const { return _range.length(); }

    Animate3D* clone() const override;
    Animate3D* reverse() const override;
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float time) override;

private:
    Animator::Layer _layer;
    Animation3D::Range _range;
    float _speed = 1;
    Sprite3D* _model = nullptr;  // The target, while there is one.
};

}  // namespace engine
