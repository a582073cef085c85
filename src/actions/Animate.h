#pragma once

#include <vector>

#include "actions/ActionInterval.h"
#include "base/RefPtr.h"
#include "base/Value.h"

namespace engine {

class Animation;
class Sprite;
class SpriteFrame;

/// Shows a sprite the frames of an animation, one after another. A frame with user information is announced by the
/// custom event `frameDisplayed`, whose user data is a FrameDisplayed.
class Animate : public ActionInterval {
public:
    static constexpr const char* frameDisplayed = "CCAnimationFrameDisplayedNotification";
    struct FrameDisplayed {
        Node* target;
        const ValueMap* userInfo;
    };

    static Animate* create(Animation* animation);
    explicit Animate(Animation* animation);
    ~Animate() override;

    Animation* getAnimation() const { return _animation; }
    /// The action takes the animation's duration, too. Null changes nothing.
    void setAnimation(Animation* animation);
    Animate* clone() const override;
    Animate* reverse() const override;
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float time) override;

private:
    void showFrame(size_t index);

    RefPtr<Animation> _animation;
    std::vector<float> _begins;  // Of the frames, in parts of one loop.
    size_t _nextFrame = 0;
    unsigned _loop = 0;
    Sprite* _sprite = nullptr;  // The target, while there is one.
    RefPtr<SpriteFrame> _frameBefore;
};

}  // namespace engine
