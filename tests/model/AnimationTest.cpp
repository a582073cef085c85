#include "ModelTest.h"
#include "actions/Repeat.h"
#include "model/Sprite3DBatchNode.h"
#include "model/animation/Animate3D.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class ModelAnimationTest : public ModelTest {
protected:
    void SetUp() override {
        ModelTest::SetUp();
        arm = add(armFile());
        turn = Animation3D::create(armFile());
        lift = Animation3D::create(armFile(), "lift");
    }

    static Vec3 handOf(Sprite3D* model) { return model->getAttachNode("hand")->getPosition3D(); }
    Vec3 hand() const { return handOf(arm); }
    float angle() const { return std::atan2(hand().y, hand().x) * 57.29578f; }

    Sprite3D* arm = nullptr;
    Animation3D* turn = nullptr;
    Animation3D* lift = nullptr;
};

}  // namespace

TEST_F(ModelAnimationTest, MeshAndAttachNodeFollowTheBone) {
    EXPECT_THAT(arm->getSkeleton()->getBoneNames(), ElementsAre("upper", "hand"));
    EXPECT_FALSE(arm->getAttachNode("glove"));
    EXPECT_THAT(hand(), IsAt(10, 0, 0));
    arm->playAnimRange(turn, false, 0, 1, 0, 0);
    pass(5);
    EXPECT_THAT(hand(), IsAt(7.07f, 7.07f, 0));
    EXPECT_THAT(pixel(7, 7), IsColor(0xFFFFFF));
    EXPECT_THAT(pixel(10, 0), IsColor(0));
}

TEST_F(ModelAnimationTest, RangesLoopsAndSpeeds) {
    std::vector<bool> heard;
    arm->setAnimCallback([&](bool wrapped) { heard.push_back(wrapped); });
    arm->playAnimWithFrames(turn, 10, -1, true, 15, 10, 0);
    EXPECT_FLOAT_EQ(arm->getAnimOriginalInterval(), 1);
    pass(0.75f);
    EXPECT_FLOAT_EQ(arm->getCurAnimTime(), 1.25f);
    arm->setAnimSpeed(-2);
    pass(0.25f);
    EXPECT_FLOAT_EQ(arm->getCurAnimTime(), 1.75f);
    arm->pauseAnim();
    pass(1);
    arm->resumeAnim();
    arm->pause();
    pass(1);
    arm->resume();
    EXPECT_FLOAT_EQ(arm->getCurAnimTime(), 1.75f);

    arm->playAnim(turn, false, 0);
    EXPECT_EQ(arm->getAnimSpeed(), 1);
    arm->setAnimSpeed(-1);
    pass(0.5f);
    EXPECT_NEAR(angle(), 67.5f, 0.1f);
    pass(2);
    pass(2);
    EXPECT_THAT(heard, ElementsAre(true, true, false));
    EXPECT_THAT(hand(), IsAt(10, 0, 0));
}

TEST_F(ModelAnimationTest, ATransitionStartsFromThePoseShown) {
    arm->playAnim(turn, false, 0);
    pass(2);
    arm->playAnimRange(turn, true, 0, 0, 1, 0);
    EXPECT_NEAR(angle(), 90, 0.1f);
    pass(0.25f);
    EXPECT_NEAR(angle(), 67.5f, 0.1f);
    arm->stopAnim();
    pass(1);
    EXPECT_NEAR(angle(), 67.5f, 0.1f);
}

TEST_F(ModelAnimationTest, SubAnimationsLieOverTheMainOne) {
    arm->playSubAnim(lift, "hand", 0.5f);
    arm->playSubAnim(turn, "glove", 1);
    pass(3);
    EXPECT_THAT(hand(), IsAt(10, 5, 0)) << "without a main one its last pose stays";

    arm->playAnimRange(turn, true, 2, 0, 0, 0);
    arm->playSubAnim(lift, "", 1);
    pass(0.5f);
    EXPECT_THAT(hand(), IsAt(-5, 10, 0));
    pass(1);
    EXPECT_THAT(hand(), IsAt(0, 10, 0));

    arm->runAction(RepeatForever::create(Animate3D::create(lift)->reverse()));
    pass(0);
    pass(0.2f);
    EXPECT_THAT(hand(), IsAt(-8, 10, 0));
    arm->stopAllActions();
    for (int frame = 0; frame < 4; ++frame) pass(0.01f);
    EXPECT_THAT(hand(), IsAt(0, 10, 0));
}

TEST_F(ModelAnimationTest, KeysAreReadInEachWay) {
    const std::tuple<std::string, std::vector<float>, int, float> cases[] = {
        {"STEP", {0, 0, 0, 8, 0, 0}, 2, 0},
        {"LINEAR", {0, 0, 0, 8, 0, 0}, 2, 6},
        {"LINEAR", {0, 0, 0, 8, 0, 0}, 1, 8},
        {"CUBICSPLINE", {9, 9, 9, 0, 0, 0, 16, 0, 0, 0, 0, 0, 8, 0, 0, 9, 9, 9}, 2, 8.25f},
    };
    for (const auto& [interpolation, values, quality, x] : cases) {
        GltfFile gltf;
        gltf.floats("SCALAR", {0, 2});
        gltf.floats("VEC3", values);
        const std::string path = file(interpolation + ".c3b", gltf.binary(R"("nodes":[{"name":"tail"},{"name":"hand"}],
            "animations":[{"channels":[{"sampler":0,"target":{"node":0,"path":"scale"}},
                                       {"sampler":0,"target":{"node":1,"path":"translation"}}],
                           "samplers":[{"input":0,"output":1,"interpolation":")" +
                                                                          interpolation + "\"}]}]"));
        Configuration::getInstance()->updateDictValue("3d.animate_quality", Value(quality));
        arm->playAnimRange(Animation3D::create(path), false, 0, -1, 0, 1.5f);
        EXPECT_THAT(hand(), IsAt(x, 0, 0)) << interpolation;
    }
}

TEST_F(ModelAnimationTest, FewPosesASecondStillEndInTheLast) {
    hand();
    arm->setAnimFps(1);
    arm->playAnim(turn, false, 0);
    std::vector<int> angles;
    for (int frame = 0; frame < 3; ++frame) {
        pass(0.75f);
        angles.push_back(static_cast<int>(angle() + 0.1f));
    }
    EXPECT_THAT(angles, ElementsAre(0, 67, 90));
}

TEST_F(ModelAnimationTest, ACallbackMayPlayAnewOrEndTheModel) {
    int calls = 0;
    arm->setAnimCallback([&](bool) {
        if (++calls == 1) return arm->playAnim(lift, true, 0);
        arm->setAnimCallback({});
        arm->removeFromParent();
    });
    arm->playAnim(turn, false, 0);
    for (int frame = 0; frame < 4; ++frame) {
        endFrame();
        pass(2);
    }
    EXPECT_EQ(calls, 2);
}

TEST_F(ModelAnimationTest, SkinsJoinTheSkeleton) {
    const std::string coat = file("coat.glb", GltfFile::arm("turn", "coat"));
    std::string other = GltfFile::arm();
    other.replace(other.find("hand"), 4, "foot");
    EXPECT_FALSE(add(squareFile(), {500, 0, 0})->addSkin(coat, 1));
    EXPECT_FALSE(arm->addSkin(file("other.glb", other), 1));
    EXPECT_TRUE(arm->addSkin(coat, 1));
    EXPECT_TRUE(arm->addSkin(coat, 1));
    EXPECT_EQ(arm->getMeshes().size(), 2u);

    arm->setMeshVisible(false, "glove");
    arm->playAnim(turn, false, 0);
    pass(2);
    EXPECT_THAT(pixel(0, 10), IsColor(0xFFFFFF));
    arm->removeSkin(1);
    EXPECT_THAT(pixel(0, 10), IsColor(0));
}

TEST_F(ModelAnimationTest, ACloneKeepsThePoseUntilItIsSynchronised) {
    arm->getAttachNode("hand")->addChild(makeCube(1));
    arm->playAnim(turn, true, 0);
    pass(1);
    Sprite3D* copy = add(arm->clone());
    EXPECT_EQ(copy->getAttachNode("hand")->getChildrenCount(), 1);
    pass(0.5f);
    EXPECT_THAT(handOf(copy), IsAt(7.07f, 7.07f, 0));
    copy->copyPose(*arm);
    EXPECT_EQ(handOf(copy), hand());
    copy->syncAnimation(*arm, false, -1, 2);
    pass(0.125f);
    EXPECT_FLOAT_EQ(copy->getCurAnimTime(), 1.75f);
}

TEST_F(ModelAnimationTest, ABatchDrawsAllItsCopiesAtOnce) {
    arm->removeFromParent();
    Sprite3DBatchNode* batch = add(Sprite3DBatchNode::create(), {0, -10, 0});
    Sprite3D *empty = Sprite3D::create(), *foreign = Sprite3D::create(file("foreign.glb", GltfFile::arm("lift")));
    batch->addChildAndAnimation(empty, turn, 0, -1, false, 30, 0, 0);
    ASSERT_TRUE(batch->initWithFile(armFile()));
    for (int i = 0; i < 300; ++i) batch->addBatchChild(Sprite3D::create());
    batch->addChildAndAnimation(foreign, lift, 0, -1, false, 30, 0, 0);
    empty->setColor(Color3B::RED);
    foreign->setColor(Color3B::BLUE);
    foreign->setPositionX(10);
    pass(2);

    EXPECT_THAT(pixel(0, 0), IsColor(0xFF0000));
    EXPECT_THAT(pixel(10, -10), IsColor(0xFFFFFF));
    EXPECT_THAT(pixel(20, 0), IsColor(0x0000FF));
    EXPECT_EQ(director->getRenderer()->drawnBatches, 1u);
    empty->setVisible(false);
    foreign->setOpacity(128);
    EXPECT_THAT(pixel(0, 0), IsColor(0));
    EXPECT_THAT(pixel(20, 0), IsColor(0x000080));
}
