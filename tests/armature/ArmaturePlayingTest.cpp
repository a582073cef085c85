#include <gmock/gmock.h>

#include "armature/Armature.h"
#include "armature/data/ArmatureDataManager.h"
#include "scene/Director.h"
#include "support/GLTest.h"
#include "support/files.h"
#include "support/tempFolder.h"

using namespace engine;
using namespace engine::armature;
using testing::ElementsAre;

namespace {

/// A body, an arm and a hand, each 20 points beyond the one before. Neither movement loops.
constexpr char figureJson[] = R"({
    "armature_data": [{"name": "figure", "version": 1.1, "bone_data": [
        {"name": "hand", "parent": "arm", "x": 20},
        {"name": "body"},
        {"name": "arm", "parent": "body", "x": 20, "display_data": [{"name": ""}, {"name": ""}]}]}],
    "animation_data": [{"name": "figure", "mov_data": [
        {"name": "raise", "dr": 31, "lp": false, "mov_bone_data": [
            {"name": "body", "frame_data": [{"fi": 0}, {"fi": 30, "kX": -1.5708, "kY": 1.5708, "cX": 2}]},
            {"name": "arm", "frame_data": [{"fi": 0}, {"fi": 10, "dI": -1}, {"fi": 20}, {"fi": 30}]}]},
        {"name": "slide", "dr": 31, "lp": false, "mov_bone_data": [
            {"name": "body", "frame_data": [{"fi": 0}, {"fi": 30, "x": 31}]}]}]}]})";

class ArmaturePlaying : public GLTest {
protected:
    void SetUp() override {
        Director::getInstance();
        const std::string path = tempFolder() + "figure.json";
        writeFile(path, figureJson);
        ArmatureDataManager::getInstance()->addArmatureFileInfo(path);
        figure = Armature::create("figure");
        figure->setFrameStepMode(true);
    }
    void TearDown() override { ArmatureDataManager::destroyInstance(); }

    ArmatureAnimation& player() const { return *figure->getAnimation(); }
    void step(int frames) const {
        for (int i = 0; i < frames; ++i) figure->update(0);
    }
    void expectAt(const std::string& bone, const Vec2& place) const {
        const Vec2 position = figure->getBone(bone)->getPosition();
        EXPECT_LT(position.distance(place), 0.01f) << bone << " is at " << position.x << ", " << position.y;
    }
    int armDisplay() const { return figure->getBone("arm")->getDisplayManager()->getCurrentDisplayIndex(); }

    RefPtr<Armature> figure;
};

}  // namespace

TEST_F(ArmaturePlaying, BonesTurnAndStretchWithThoseAboveThem) {
    player().play("raise");
    step(40);
    expectAt("arm", {0, 40});
    expectAt("hand", {0, 80});

    figure->changeBoneParent(figure->getBone("hand"), "body");
    player().gotoAndPause(30);
    expectAt("hand", {0, 40});
}

TEST_F(ArmaturePlaying, AListPlaysEachMovementOnceAndHoldsTheLastPose) {
    std::vector<std::string> heard;
    player().setMovementEventCallFunc([&](Armature*, MovementEventType type, const std::string& name) {
        heard.push_back(name + (type == START ? " starts" : " ends"));
    });
    player().playWithIndexes({0, 7, 1}, 5, false);
    step(100);
    EXPECT_THAT(heard, ElementsAre("raise starts", "raise ends", "slide starts", "slide ends"));
    EXPECT_EQ(player().getCurrentMovementID(), "");
    expectAt("hand", {71, 0});
    EXPECT_EQ(armDisplay(), -1) << "it has no key frames in the last movement";
}

TEST_F(ArmaturePlaying, WaitsInAPauseAndGoesOnAtItsSpeed) {
    player().play("slide");
    step(10);
    player().pause();
    const Vec2 paused = figure->getBone("body")->getPosition();
    step(10);
    expectAt("body", paused);
    player().setSpeedScale(2);
    player().resume();
    step(5);
    expectAt("body", paused + Vec2(10, 0));
}

TEST_F(ArmaturePlaying, AForcedDisplayComesBackAfterAKeyFrameThatHidesTheBone) {
    player().play("raise");
    figure->getBone("arm")->changeDisplayWithIndex(1, true);
    std::vector<int> shown;
    for (const int frames : {5, 10, 10}) {
        step(frames);
        shown.push_back(armDisplay());
    }
    EXPECT_THAT(shown, ElementsAre(1, -1, 1));
}

TEST_F(ArmaturePlaying, ANodeBelongsToOneBoneAndNoRingCloses) {
    Bone* loose = Bone::create("loose");
    loose->addDisplay(figure.get(), 0);
    loose->changeDisplayWithIndex(0, true);
    ASSERT_EQ(loose->getDisplayRenderNode(), figure.get());
    figure->addChild(loose);
    EXPECT_EQ(loose->getParent(), nullptr);

    Bone* other = Bone::create("other");
    other->addDisplay(figure.get(), 0);
    EXPECT_EQ(loose->getDisplayRenderNode(), nullptr);
    figure->removeFromParent();
    EXPECT_EQ(other->getDisplayManager()->getDecorativeDisplayByIndex(0)->getDisplay(), nullptr);

    const RefPtr<Bone> body = figure->getBone("body");
    figure->removeBone(body, false);
    figure->getBone("hand")->addChild(body);
    EXPECT_TRUE(body->getChildren().empty());
}
