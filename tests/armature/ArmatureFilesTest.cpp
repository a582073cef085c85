#include <gmock/gmock.h>

#include <numbers>

#include "armature/data/TransformHelp.h"
#include "armature/files/readers.h"
#include "base/DeleteQueue.h"
#include "support/armatureFiles.h"
#include "support/damage.h"

using namespace engine;
using namespace engine::armature;
using std::string;
using testing::ElementsAre;

namespace {

constexpr float pi = std::numbers::pi_v<float>;

const std::map<string, bool (*)(std::string_view, LoadContext&)> readers = {
    {".json", parseJson}, {".csb", parseCsb}, {".c2b", parseC2b}, {".xml", parseXml}};

const string everyField = R"({"content_scale": 2,
    "armature_data": [{"strVersion": "", "version": 1.1, "name": "hero", "bone_data": [
        {"name": "arm", "parent": "body", "x": 1, "y": 2, "z": 3, "kX": 0.5, "kY": 0.25, "cX": 4, "cY": 5, "display_data": [
            {"name": "arm.png", "displayType": 0, "skin_data": [{"x": 6, "y": 7, "cX": 8, "cY": 9, "kX": 0.75, "kY": 0}]},
            {"name": "", "displayType": 7}, {"name": "pet", "displayType": 1}, {"plist": "fire.plist", "displayType": 2}]}]}],
    "animation_data": [{"name": "hero", "mov_data": [
        {"name": "wave", "dr": 256, "drTW": 300, "to": 6, "lp": false, "sc": 0.5, "twE": 2, "mov_bone_data": [
            {"name": "arm", "dl": 0.25, "frame_data": [{"kX": 3}, {"fi": 256, "kX": -3, "twE": 4, "dI": -1, "bd_src": 770, "bd_dst": 1,
                "tweenFrame": false, "twEP": [0.5, null, 2], "color": {"a": 1, "r": 2, "g": 3, "b": 4}}]}]}]}],
    "texture_data": [{"name": "arm", "width": 8, "height": 9, "pX": 1, "pY": 0,
        "contour_data": [{"vertex": [{"x": 1, "y": 2}, {"x": 3, "y": 4}]}]}],
    "config_file_path": ["a.png", "b.png"]})";

LoadContext read(const string& extension, const string& bytes) {
    LoadContext context;
    context.basePath = "art/";
    EXPECT_TRUE(readers.at(extension)(bytes, context));
    return context;
}

const MovementBoneData& track(const LoadContext& context, const string& movement, const string& bone) {
    return *context.animations.at(0)->getMovement(movement)->getBoneMovement(bone);
}

template <typename T, typename Owner>
std::vector<T> column(const MovementBoneData& bone, T Owner::*field) {
    std::vector<T> values;
    for (const FrameData* frame : bone.frames) values.push_back(frame->*field);
    return values;
}

std::vector<float> transformOf(const BaseData& pose) {
    return {pose.x, pose.y, pose.skewX, pose.skewY, pose.scaleX, pose.scaleY};
}

auto isNear(const std::vector<float>& values) {
    return testing::Pointwise(testing::FloatNear(1e-4f), values);
}

class ArmatureFormat : public testing::TestWithParam<string> {};
class FullArmatureFormat : public ArmatureFormat {};

}  // namespace

INSTANTIATE_TEST_SUITE_P(, ArmatureFormat, testing::Values(".json", ".csb", ".c2b", ".xml"));
INSTANTIATE_TEST_SUITE_P(, FullArmatureFormat, testing::Values(".json", ".csb", ".c2b"));

TEST_P(ArmatureFormat, GivesTheSameHero) {
    const LoadContext hero = read(GetParam(), armatureFile(heroJson, GetParam()));
    EXPECT_EQ(hero.armatures.at(0)->getBone("body")->getDisplay(0)->displayName, "body.png");
    EXPECT_EQ(hero.animations.at(0)->getMovement("walk")->duration, 31);
    const FrameData& step = *track(hero, "walk", "body").getFrame(1);
    EXPECT_EQ(std::tie(step.frameIndex, step.x, step.eventName), std::tuple(15, 100.f, "step"));
    EXPECT_EQ(Vec2(hero.textures.at(0)->pivotX, hero.textures.at(0)->pivotY), Vec2(0.25f, 0.75f));
}

TEST_P(ArmatureFormat, SurvivesCutsAndDamage) {
    const auto tryRead = [&](const string& bytes) {
        DeleteQueue::getInstance().flush();
        LoadContext context;
        return readers.at(GetParam())(bytes, context);
    };
    std::vector<string> files = {armatureFile(heroJson, GetParam()), armatureFile(everyField, GetParam())};
    if (GetParam() == ".csb") files.push_back(compressedCsb(files.back()));
    for (const string& file : files) {
        for (size_t length = 0; length < file.size(); ++length) EXPECT_FALSE(tryRead(file.substr(0, length))) << length;
        damage(file, tryRead);
    }
}

TEST_P(FullArmatureFormat, FillsEveryField) {
    const LoadContext file = read(GetParam(), armatureFile(everyField, GetParam()));
    const BoneData& arm = *file.armatures.at(0)->getBone("arm");
    EXPECT_THAT(transformOf(arm), ElementsAre(2, 4, 0.5, 0.25, 4, 5));
    EXPECT_EQ(std::tie(arm.parentName, arm.zOrder, arm.hasColor), std::tuple("body", 3, false));
    std::vector<string> displays;
    for (const DisplayData* display : arm.displays)
        displays.push_back(std::to_string(display->displayType) + display->displayName);
    EXPECT_THAT(displays, ElementsAre("0arm.png", "7", "1pet", "2art/fire.plist"));
    EXPECT_THAT(transformOf(dynamic_cast<SpriteDisplayData&>(*arm.getDisplay(0)).skinTransform),
                ElementsAre(12, 14, 0.75, 0, 8, 9));

    const MovementData& wave = *file.animations.at(0)->getMovement("wave");
    EXPECT_EQ(std::tie(wave.durationTween, wave.durationTo, wave.loop, wave.scale, wave.easing),
              std::tuple(300, 6, false, 0.5f, 2));
    const MovementBoneData& frames = track(file, "wave", "arm");
    EXPECT_EQ(frames.delay, 0.25f);
    EXPECT_THAT(column(frames, &FrameData::skewX), ElementsAre(3, -3));
    const FrameData& last = *frames.getFrame(1);
    EXPECT_EQ(std::tie(last.frameIndex, last.easing, last.displayIndex, last.isTweenFrame),
              std::tuple(256, 4, -1, false));
    EXPECT_EQ(last.blendFunc, BlendFunc::ADDITIVE);
    EXPECT_EQ(last.getColor(), Color4B(2, 3, 4, 1));
    EXPECT_THAT(last.easingParams, ElementsAre(0.5, 0, 2));

    EXPECT_THAT(file.textures.at(0)->getContour(0)->vertices, ElementsAre(Vec2(3, 4), Vec2(1, 2)));
    EXPECT_THAT(file.sheetPaths, ElementsAre("a.png", "b.png"));
}

TEST_P(FullArmatureFormat, NumbersUnwindsAndClosesOldFrames) {
    const LoadContext file = read(GetParam(), armatureFile(R"({
        "armature_data": [{"strVersion": "", "version": 0.2, "name": "old", "bone_data": []}],
        "animation_data": [{"name": "old", "mov_data": [{"name": "m", "mov_bone_data": [
            {"name": "b", "frame_data": [{"dr": 3, "kX": 3}, {"dr": 2, "fi": 9, "kX": -3, "evt": "e"}]}]}]}]})",
                                                           GetParam()));
    const MovementBoneData& bone = track(file, "m", "b");
    EXPECT_THAT(column(bone, &FrameData::frameIndex), ElementsAre(0, 3, 5));
    EXPECT_THAT(column(bone, &FrameData::skewX), isNear({3 - 2 * pi, -3, -3}));
    EXPECT_THAT(column(bone, &FrameData::eventName), ElementsAre("", "e", ""));
}

TEST(ArmatureJson, HasItsOwnDefaultsAndIgnoresWrongTypes) {
    const LoadContext file = read(".json",
                                  "\xEF\xBB\xBF"
                                  R"({
        "armature_data": [{"bone_data": [{"name": 5, "x": "7", "cX": true, "z": 2.9, "display_data": [{"skin_data": [{}]}]}]}],
        "animation_data": [{"mov_data": [{"sc": 2, "lp": 0}]}], "texture_data": [{}], "config_file_path": ["a", null, "b"]})");
    const BoneData& bone = *file.armatures.at(0)->getBone("");
    EXPECT_EQ(std::tie(bone.x, bone.scaleX, bone.zOrder), std::tuple(0.f, 1.f, 2));
    EXPECT_EQ(dynamic_cast<SpriteDisplayData&>(*bone.getDisplay(0)).skinTransform.skewX, 1);
    EXPECT_EQ(file.animations.at(0)->getMovement("")->scale, 1);
    EXPECT_TRUE(file.animations.at(0)->getMovement("")->loop);
    EXPECT_EQ(file.textures.at(0)->pivotX, 0);
    EXPECT_THAT(file.sheetPaths, ElementsAre("a"));

    LoadContext deep;
    EXPECT_FALSE(parseJson(string(1'000'000, '['), deep));
}

TEST(ArmatureXml, TurnsFramesIntoTheSpaceOfTheParent) {
    const LoadContext file = read(".xml", R"(<figures version="2.0">
        <armatures><armature/><armature name="a"><b name="body"/><b name="arm" parent="body"><d name="pet" isArmature="1"/></b></armature></armatures>
        <animations><animation name="stranger"/><animation name="a"><mov name="m" twE="2">
            <b name="nobody"/>
            <b name="arm" dl="3">
                <f frame2d_x="15" frame2d_y="20" x="99" dr="2" bd="8" twE="NaN">
                    <colorTransform a="0" aM="100" r="10" rM="50"/></f>
                <f frame2d_x="10" frame2d_y="30" kX="90" kY="90" dr="3"/></b>
            <b name="body"><f frame2d_x="10" dr="2"/><f frame2d_x="10" kX="90" kY="90"/></b>
        </mov></animation></animations>
        <TextureAtlas><SubTexture name="t" frame2d_pX="3"><con><con_vt x="1" y="2"/></con></SubTexture></TextureAtlas></figures>)");
    ASSERT_EQ(file.armatures.size(), 1u);
    ASSERT_EQ(file.animations.size(), 1u);
    EXPECT_EQ(file.armatures[0]->getBone("arm")->getDisplay(0)->displayType, DISPLAY_ARMATURE);
    EXPECT_EQ(file.animations[0]->getMovement("m")->easing, 3);
    EXPECT_EQ(file.animations[0]->getMovement("m")->boneMovements.size(), 2);
    const MovementBoneData& arm = track(file, "m", "arm");
    EXPECT_EQ(arm.delay, 2);
    EXPECT_THAT(column(arm, &FrameData::frameIndex), ElementsAre(0, 2, 5));
    EXPECT_THAT(transformOf(*arm.getFrame(0)), isNear({5, -20, 0, 0, 1, 1}));
    EXPECT_THAT(transformOf(*arm.getFrame(1)), isNear({30, 0, 0, 0, 1, 1}));
    EXPECT_EQ(arm.getFrame(0)->getColor(), Color4B(137, 0, 100, 254));
    EXPECT_EQ(arm.getFrame(0)->blendFunc, BlendFunc::ADDITIVE);
    EXPECT_EQ(Vec2(file.textures.at(0)->pivotX, file.textures.at(0)->pivotY), Vec2(0.5f, 0.5f));
    EXPECT_THAT(file.textures[0]->getContour(0)->vertices, ElementsAre(Vec2(1, -2)));
}

TEST(ArmatureC2b, EndsAtATextLongerThanTheRest) {
    string bytes = armatureFile(heroJson, ".c2b");
    bytes[bytes.find("step") - 1] = 1;
    LoadContext context;
    EXPECT_FALSE(parseC2b(bytes, context));
    EXPECT_EQ(context.armatures.size(), 1u);
    EXPECT_TRUE(context.animations.empty());
    EXPECT_TRUE(context.textures.empty());
}

TEST(ArmatureCsb, RefusesMoreRecordsThanNodes) {
    // Every node is a list of all nodes, under the names that lead down to the key frames.
    const auto field = [](uint32_t value) { return string(reinterpret_cast<const char*>(&value), 4); };
    const std::vector<string> names = {"animation_data", "mov_data", "mov_bone_data", "frame_data"};
    string texts, nodes = field(0xFFFF0000) + field(200) + field(0) + field(16);
    for (const string& name : names) {
        for (int i = 0; i < 50; ++i) nodes += field(0xFFFFFFFF) + field(200) + field(texts.size()) + field(16);
        texts += name + '\0';
    }
    const string header = string(64, ' ') + field(nodes.size() + texts.size()) + string(16, '\0') + field(nodes.size());
    LoadContext context;
    EXPECT_FALSE(parseCsb(header + nodes + texts, context));
    EXPECT_TRUE(context.animations.empty());
}

TEST(ArmatureData, ADifferenceGoesTheShortWayAndAddsFullTurns) {
    BaseData from, to, change;
    from.skewX = -3;
    to.skewX = 3;
    change.setDifference(from, to, false);
    EXPECT_EQ(std::tie(change.skewX, change.hasColor, change.red), std::tuple(6.f, false, 0));
    to.rotationTurns = 2;
    to.hasColor = true;
    to.red = 55;
    change.setDifference(from, to, true);
    EXPECT_THAT(transformOf(change), isNear({0, 0, 6 + 2 * pi, -4 * pi, 0, 0}));
    EXPECT_EQ(change.red, -200);
}

TEST(ArmatureData, TransformsGoToTheParentAndBack) {
    BaseData node, parent;
    node.x = 1;
    parent.skewY = -(parent.skewX = pi / 2);
    parent.scaleX = parent.scaleY = 2;
    TransformHelp::transformToParent(node, parent);
    EXPECT_THAT(transformOf(node), isNear({0, -2, pi / 2, -pi / 2, 2, 2}));
    TransformHelp::transformFromParentWithoutScale(node, parent);
    EXPECT_THAT(transformOf(node), isNear({2, 0, 0, 0, 2, 2}));
}
