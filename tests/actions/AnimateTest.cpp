#include "actions/Animate.h"

#include <gtest/gtest.h>

#include "actions/Flip.h"
#include "scene/Director.h"
#include "scene/events/EventCustom.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerCustom.h"
#include "sprites/Animation.h"
#include "support/GLTest.h"

using namespace engine;

namespace {

class AnimateTest : public GLTest {
protected:
    /// Three frames, of which the last lasts as long as the others together and says its name.
    Animation* make(unsigned loops) {
        Vector<AnimationFrame*> all;
        for (SpriteFrame* frame : frames) {
            const bool isLast = frame == frames[2];
            all.pushBack(
                AnimationFrame::create(frame, isLast ? 2 : 1, isLast ? ValueMap{{"name", Value("c")}} : ValueMap()));
        }
        return Animation::create(all, 0.25f, loops);
    }
    /// The number of the frame that the sprite shows after this time.
    int shownAfter(Action* action, float seconds) {
        action->step(seconds);
        return static_cast<int>(std::find(std::begin(frames), std::end(frames), sprite->getSpriteFrame()) - frames);
    }

    SpriteFrame* frames[3] = {SpriteFrame::createWithTexture(nullptr, {0, 0, 1, 1}),
                              SpriteFrame::createWithTexture(nullptr, {0, 0, 2, 2}),
                              SpriteFrame::createWithTexture(nullptr, {0, 0, 3, 3})};
    Sprite* sprite = Sprite::create();
};

}  // namespace

TEST_F(AnimateTest, ShowsItsFramesInTheirTime) {
    std::string names;
    EventListener* listener = EventListenerCustom::create(Animate::frameDisplayed, [&](EventCustom* event) {
        names += static_cast<Animate::FrameDisplayed*>(event->getUserData())->userInfo->at("name").asString();
    });
    EventDispatcher* dispatcher = Director::getInstance()->getEventDispatcher();
    dispatcher->setEnabled(true);
    dispatcher->addEventListenerWithFixedPriority(listener, 1);

    Animate* action = Animate::create(make(2));
    EXPECT_EQ(action->getDuration(), 2);
    action->startWithTarget(sprite);
    const std::pair<float, int> steps[] = {{9, 0}, {0.2f, 0}, {0.05f, 1}, {0.25f, 2}, {0.4f, 2}, {0.1f, 0}, {1, 2}};
    for (const auto& [seconds, frame] : steps) EXPECT_EQ(shownAfter(action, seconds), frame) << action->getElapsed();
    EXPECT_TRUE(action->isDone());
    EXPECT_EQ(names, "cc");
    dispatcher->removeEventListener(listener);
}

TEST_F(AnimateTest, MayGiveTheFormerFrameBack) {
    Animation* animation = make(1);
    animation->setRestoreOriginalFrame(true);
    sprite->setSpriteFrame(frames[1]);
    Animate* backwards = Animate::create(animation)->reverse();
    backwards->startWithTarget(sprite);
    backwards->step(0);
    EXPECT_EQ(sprite->getContentSize().width, 3);
    backwards->stop();
    EXPECT_EQ(sprite->getSpriteFrame(), frames[1]);
}

TEST_F(AnimateTest, FlipsTurnSpritesRound) {
    FlipX* flip = FlipX::create(true);
    flip->startWithTarget(sprite);
    flip->step(0);
    EXPECT_TRUE(sprite->isFlippedX() && !sprite->isFlippedY());
    FiniteTimeAction* back = flip->reverse();
    back->startWithTarget(sprite);
    back->step(0);
    EXPECT_FALSE(sprite->isFlippedX());
    flip->startWithTarget(Node::create());
    flip->step(0);  // Nothing to turn.
}

TEST_F(AnimateTest, TakesAnotherAnimation) {
    Animate* action = Animate::create(Animation::create(Vector<AnimationFrame*>(), 1, 1));
    action->setAnimation(make(2));
    EXPECT_EQ(action->getDuration(), 2);
    action->startWithTarget(sprite);
    EXPECT_EQ(shownAfter(action, 0), 0);
    EXPECT_EQ(shownAfter(action, 0.3f), 1);
}
