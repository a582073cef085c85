#include "drawing/MotionStreak3D.h"

#include "scene/Director.h"
#include "support/GLTest.h"

using namespace engine;

namespace {

class MotionStreak3DTest : public GLTest {
protected:
    void TearDown() override {
        Director::getInstance()->reset();
        Director::getInstance()->initValues();
    }

    /// The pairs of a streak that lasts a second, after its blade has been at these places.
    static size_t pairsAfter(float minimumSegment, std::initializer_list<float> places) {
        Node* blade = Node::create();
        MotionStreak3D* streak = MotionStreak3D::create(blade, blade, Color3B::WHITE, nullptr, 1, minimumSegment);
        streak->start();
        for (const float x : places) {
            blade->setPositionX(x);
            streak->update(0.01f);
        }
        return streak->getPairCount();
    }
};

}  // namespace

TEST_F(MotionStreak3DTest, GrowsByTheWayThatItsBladeHasGone) {
    Director::getInstance()->setAnimationInterval(1 / 60.0f);
    EXPECT_EQ(pairsAfter(-1, {0, 1, 2}), 1u);
    EXPECT_EQ(pairsAfter(-1, {0, 100}), 2u);
    EXPECT_EQ(pairsAfter(2, {0, 2, 22}), 12u);
    EXPECT_EQ(pairsAfter(2, {0, 2, 1e30f}), 62u);
    EXPECT_EQ(pairsAfter(0, {0, 0, 50, 100}), 4u);
    EXPECT_EQ(MotionStreak3D::create(Node::create(), Node::create(), Color3B::WHITE, nullptr, 0, 1), nullptr);
}
