#include <gmock/gmock.h>

#include "animation/CMultiAnimSet.h"
#include "animation/COneAnim.h"
#include "animation/nodes/CAniSprite.h"
#include "animation/nodes/Follower.h"
#include "animation/nodes/PartPicture.h"
#include "base/AsyncTaskPool.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "files/FileUtils.h"
#include "particles/ParticleSystem.h"
#include "renderer/gl.h"
#include "renderer/textures/imageLoading.h"
#include "scene/ActionManager.h"
#include "scene/Director.h"
#include "skeleton/SpineAnimation.h"
#include "skeleton/SpineBone.h"
#include "sprites/SpriteFrame.h"
#include "sprites/effects/ShaderSprite.h"
#include "sprites/effects/StretchySprite.h"
#include "support/GLTest.h"
#include "support/animationFiles.h"
#include "support/damage.h"
#include "support/files.h"
#include "support/tempFolder.h"

using namespace engine;
using namespace engine::extension;
using testing::ElementsAre;

namespace {

const std::string walk = "State walk;Sequence;.MoveBy 1 10 0;.ActionEnd";
const std::string jump = "State jump;Sequence;.MoveBy 1 0 10;.ActionEnd";

ptrdiff_t linesOf(const std::string& log) {
    return std::ranges::count(log, '\n') / 2;  // An empty one follows each.
}

class AnimSets : public GLTest {
protected:
    void SetUp() override {
        FileUtils::getInstance()->addSearchPath(folder);
        writeFile(folder + "sheet.png", sheetPng());
        writeFile(folder + "sheet.plist", sheetPlist());
        writeFile(folder + "sheet.atlas", sheetAtlas);
        writeFile(folder + "arm.json", skeletonJson(R"('bones': [{'name': 'hand'}],
            'animations': {'wave': {'bones': {'hand': {'rotate': [{}, {'time': 9, 'angle': 90}]}}}})"));
        writeFile(folder + "sparks.plist",
                  "<plist><dict><key>maxParticles</key><integer>5</integer><key>duration</key><real>-1</real>"
                  "<key>textureFileName</key><string>red.png</string></dict></plist>");
        stage = Node::create();
        stage->onEnter();
    }
    void TearDown() override {
        stage->onExitAndCleanup();
        stage = nullptr;
        director->reset();
        director->initValues();
        animationLimits = {};
    }

    /// Under a name that no earlier text had.
    std::string write(const std::string& text) {
        const std::string name = "set" + std::to_string(++_files);
        writeFile(folder + name, text);
        return name;
    }
    template <typename Set = CAnimSet>
    Set* load(const std::vector<Block>& blocks, int flags = 0) {
        Set* set = Set::create();
        EXPECT_TRUE(set->initWithFile(write(setFile(blocks)), flags));
        if constexpr (std::is_same_v<Set, CAnimSet>) stage->addChild(set);
        return set;
    }
    template <typename T = Node>
    static T& nodeOf(const CAnimSet* set, const std::string& name = "body") {
        return dynamic_cast<T&>(*set->getAnimByName(name)->getNode());
    }
    /// An action that has just begun spends its first frame on that.
    void pass(float seconds) {
        director->getActionManager()->update(0);
        for (; seconds > 0; seconds -= 0.25f) director->getActionManager()->update(0.25f);
    }
    /// A sheet takes two turns, for its list and for its picture.
    void finishLoading() {
        for (int turn = 0; turn < 2; ++turn) {
            AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
            director->getScheduler()->performHandedOverFunctions();
            performAllWaitingWork();
        }
    }

    Director* director = Director::getInstance();
    const std::string folder = tempFolder() + testing::UnitTest::GetInstance()->current_test_info()->name() + "/";
    RefPtr<Node> stage;

private:
    int _files = 0;
};

}  // namespace

TEST_F(AnimSets, HeadersAreChecked) {
    const std::string rest = "\nName a\nRect 1 2 3 4 5 6\nCell 7 8\n";
    const std::pair<std::string, bool> cases[] = {
        {"Version 0.2" + rest, true},     {"Version 0.2.1" + rest, true},
        {"Version 0.1.9" + rest, false},  {"\xEF\xBB\xBFVersion 0.2.2\r" + rest, true},
        {"Edition 0.2" + rest, false},    {"Version 0.2" + rest + "Clip 1 2\n", false},
        {"Version 0.2\nName a\n", false}, {"Version 0.2\nName a\nRect 1 2 3 4 5\nCell 7 8\n", false},
    };
    for (const auto& [text, loads] : cases) EXPECT_EQ(CAnimSet::create()->initWithFile(write(text), 0), loads) << text;
}

TEST_F(AnimSets, AnyKindOfLineEndWillDo) {
    for (const char* lineEnd : {"\r\n", "\r"}) {
        std::string text;
        for (const char character : setFile({{.actions = walk}, {.name = "last"}}, "Clip 0 0 0\nStates stand\n")) {
            character == '\n' ? text += lineEnd : text += character;
        }
        CAnimSet* set = CAnimSet::create();
        ASSERT_TRUE(set->initWithFile(write(text), 0));
        EXPECT_THAT(set->getAllStates(), ElementsAre("stand", "walk"));
        EXPECT_TRUE(set->getAnimByName("last"));
    }
}

TEST_F(AnimSets, TheLogTellsOfEachSlipOnce) {
    // Without the blanks at their ends, a text to be replaced and what takes its place.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"Name", "Name", ""},
        {"\t\tPicture", "\t\tPictrue", "line 22: there is no such action: Pictrue blue.png"},
        {"\t\tPicture", "\t        Picture", "line 22: spaces stand before the text"},
        {"\t\tPicture blue.png\n", "", "line 21: the state look of body has no action"},
        {"AnimType 1", "AnimType 12", "line 6: no part is of this kind"},
        {"Rotation 0\n", "", "line 18: before this line the block lacks one of its 13 lines"},
        {"AnimAction\n", "", "line 20: AnimAction is expected here"},
        {"End\n\nAnimType", "End\nAnimType", "line 24: the block before this line lacks a line at its end"},
        {"End\n\n", "End\n\n\n", "line 26: no block begins here"},
        {"Cell 7 8\n\n", "Cell 7 8\nClip 0 0 0\n", "line 6: an empty line is missing before the first block"},
    };
    const std::string good = setFile({{.actions = "State look;Sequence;.Picture blue.png"}, {.name = "last"}});
    for (const auto& [from, to, line] : cases) {
        std::string text = good;
        text.replace(text.find(from), std::string(from).size(), to);
        const std::string name = write(text);
        testing::internal::CaptureStdout();
        CAnimSet::create()->initWithFile(name, 0);
        const std::string log = testing::internal::GetCapturedStdout();
        EXPECT_THAT(log, testing::HasSubstr(*line ? name + ", " + line : "")) << to;
        EXPECT_EQ(linesOf(log), *line ? 1 : 0) << log;
    }
}

TEST_F(AnimSets, AnotherLoadStartsAfresh) {
    CAnimSet* set = CAnimSet::create();
    const std::string first =
        write(setFile({{.actions = walk + ";State none;" + jump}}, "Clip 1 8 8\nStates stand  jump \nMore\n"));
    ASSERT_TRUE(set->initWithFile(first, 0));
    EXPECT_THAT(set->getAllStates(), ElementsAre("stand", "", "jump", "walk"));
    EXPECT_NE(nodeOf(set).getParent(), set);
    EXPECT_FALSE(set->initWithFile(first, 0));
    set->setAnim("walk", true);

    const std::string cut = setFile({{.actions = jump}, {.name = "cut", .actions = walk}});
    ASSERT_TRUE(set->initWithFile(write(cut.substr(0, cut.size() - 8)), 0));
    EXPECT_THAT(set->getAllStates(), ElementsAre("jump"));
    EXPECT_EQ(set->getChildrenCount(), 1);
    EXPECT_EQ(nodeOf(set).getParent(), set);
    set->addAnim("jump", false);
    EXPECT_EQ(set->getStateName(), "jump");
}

TEST_F(AnimSets, TheLastFilesReadAreKept) {
    animationLimits.fileCacheLimit = 2;
    std::vector<std::string> files;
    for (int i = 0; i < 3; ++i) {
        CAnimSet::create()->initWithFile(files.emplace_back(write(setFile({}))), 0);
        writeFile(folder + files.back(), "spoilt");
    }
    EXPECT_TRUE(CAnimSet::create()->initWithFile(files[1], 0));
    EXPECT_FALSE(CAnimSet::create()->initWithFile(files[0], 0));
}

TEST_F(AnimSets, QueuedStatesFollowWhenAllPartsThatPlayHaveEnded) {
    CAnimSet* set =
        load({{.actions = walk + ";" + jump, .children = {{.actions = "State walk;Sequence;.DelayTime 2;.ActionEnd"}}},
              {.name = "sword", .actions = "State walk;ActionEnd"},
              {.name = "halo", .actions = "RepeatForever;.RotateBy 1 90"}});
    for (const char* state : {"walk", "jump", "jump"}) set->addAnim(state, false);
    set->addAnim("walk", true);
    pass(1.5f);
    EXPECT_EQ(set->getStateName(), "walk") << "the child still plays";
    pass(1);
    EXPECT_EQ(set->getStateName(), "jump");
    EXPECT_FALSE(nodeOf(set, "sword").isVisible());
    pass(2);
    EXPECT_EQ(set->getStateName(), "walk");
    EXPECT_EQ(nodeOf(set).getPositionY(), 20);
    EXPECT_NEAR(nodeOf(set, "halo").getRotation(), 4.5 * 90, 0.01);
}

TEST_F(AnimSets, LinesBecomeActions) {
    using Look = float (*)(ShaderSprite&);
    const Look x = [](auto&node) { return node.getPositionX(); }, y = [](auto&node) { return node.getPositionY(); };
    const Look scaleY = [](auto&node) { return node.getScaleY(); },
               angle = [](auto&node) { return node.getRotation(); };
    const Look opacity = [](auto& node) -> float { return node.getOpacity(); };
    const Look green = [](auto& node) -> float { return node.getColor().g; };
    const Look hue = [](auto& node) -> float {
        int values[3];
        return node.getHSL(values[0], values[1], values[2]) ? values[0] : -1;
    };
    const std::tuple<const char*, Look, float> cases[] = {
        {"ActionReset 1 2 3 4 5 6", scaleY, 5},
        {"Place 10", x, 10},
        {"Place +1e1x \t2.5", y, 2.5},
        {"Scale 2 3", scaleY, 3},
        {"Rotate 30", angle, 30},
        {"Opacity 257", opacity, 1},
        {"SetColor 1 2 3", green, 2},
        {"Visible 0", [](auto& node) -> float { return node.isVisible(); }, 0},
        {"PlaceZ -4", [](auto& node) -> float { return node.getLocalZOrder(); }, -4},
        {"Picture some/folder/blue.png", [](auto& node) { return node.getTextureRect().origin.x; }, 128},
        {"Picture sheet.png", [](auto& node) { return node.getContentSize().width; }, 192},
        {"Picture missing.png", [](auto& node) -> float { return hasPicture(node); }, 0},
        {"MoveTo 2 4 8", y, 4},
        {"BezierBy 2 0 8 0 0 0 8", y, 4},
        {"ScaleTo 2 1 3", scaleY, 2},
        {"RotateTo 2 90", angle, 45},
        {"FadeTo 1 9", opacity, 9},
        {"TintTo 1 1 2 3", green, 2},
        {"HSLTo 2 35 0 0", hue, 17},
        {"Sequence;.SetHSL 1 10 0 0;.Nonsense;.HSLBy 1 5 0 0", hue, 15},
        {"Sequence;.PlaySwitch 0;.MoveBy 1 8 0", x, 0},
        {"Spawn;.MoveBy 1 1 0;.Repeat 4;..MoveBy 0.25 2 0", x, 9},
        {"RepeatForever;.Place 3 0", x, 3},
        {"Sequence;.SpineAnim a;.AnimSet 1;.ParticleSwitch 1;.Place 1 0", x, 1},
        {"Sequence;.Repeat 2000000000;..Sequence;...Rotate 1;.Place 2 0", x, 2},
    };
    for (const auto& [lines, look, expected] : cases) {
        CAnimSet* set = load({{.kind = 9, .actions = lines}});
        set->playAnim(false, false);
        pass(1);
        EXPECT_NEAR(look(nodeOf<ShaderSprite>(set)), expected, 0.001) << lines;
    }
}

TEST_F(AnimSets, SpeedAndLoopsWorkOnAnyAction) {
    CAnimSet* set = load({{.actions = walk}, {.name = "instant", .actions = "State walk;Place 5 5"}});
    set->setAnimSpeed(2);
    set->setAnim("walk", true);
    pass(1.25f);
    EXPECT_NEAR(nodeOf(set).getPositionX(), 25, 0.01);
    EXPECT_EQ(nodeOf(set, "instant").getPositionX(), 5);
    set->pauseAnim();
    pass(1);
    set->stepAnim(0.125f);
    EXPECT_NEAR(nodeOf(set).getPositionX(), 27.5, 0.01);
}

TEST_F(AnimSets, AStoppedStateKeepsNobodyWaiting) {
    CAnimSet* set = load({{.actions = walk + ";" + jump}});
    set->setAnim("walk", true);
    set->stopAnim();
    set->addAnim("jump", false);
    EXPECT_EQ(set->getStateName(), "jump");
}

TEST_F(AnimSets, AStateOutsideTheQueueHasItsNameForAsLongAsItPlays) {
    CAnimSet* set = load({{.actions = walk}});
    for (const bool loop : {true, false}) {
        set->playAnimByState("walk", loop);
        pass(5);
        EXPECT_EQ(set->getStateName(), loop ? "walk" : "");
    }
}

TEST_F(AnimSets, TheLogNamesAStateThatNoPartHas) {
    CAnimSet* set = load({{.actions = walk}});
    testing::internal::CaptureStdout();
    for (const char* state : {"walk", "wlak", "wlak"}) set->setAnim(state, false);
    const std::string log = testing::internal::GetCapturedStdout();
    EXPECT_THAT(log, testing::HasSubstr(set->getPath() + ": no part has the state wlak"));
    EXPECT_EQ(linesOf(log), 1) << log;
}

TEST_F(AnimSets, EachKindGetsItsNodeAndACloneTheSame) {
    const CAnimSet* source =
        load({{.blendMode = 2, .extraLines = "AnimExColor 1 2 3;Other 1"},
              {.kind = 0, .name = "plain"},
              {.kind = 12, .name = "unknown"},
              {.kind = 2, .name = "sparks", .files = "sparks.plist", .extraLines = "AnimPosType 2"},
              {.kind = 3, .name = "no sparks", .files = "missing.plist"},
              {.kind = 11, .name = "bar"},
              {.kind = 6,
               .name = "arm",
               .files = "arm.json sheet.atlas",
               .bones = "foot hand",
               .attached = {{.position = "1 0"}, {.position = "2 0"}}}},
             LOAD_SHADER_SPRITES);
    for (const CAnimSet* set : {source, static_cast<const CAnimSet*>(source->clone())}) {
        EXPECT_EQ(nodeOf<ShaderSprite>(set).getBlendFunc(), (BlendFunc{GL_ONE, GL_ONE}));
        EXPECT_EQ(nodeOf(set).getColor(), Color3B(1, 2, 3));
        EXPECT_EQ(nodeOf(set, "plain").getContentSize().height, 20);
        EXPECT_EQ(set->getAnimByName("unknown")->getAnimType(), PartKind::NODE);
        EXPECT_EQ(nodeOf<ParticleSystem>(set, "sparks").getPositionType(), 2);
        EXPECT_FALSE(nodeOf<ParticleSystem>(set, "sparks").isActive());
        EXPECT_TRUE(nodeOf<ParticleSystem>(set, "sparks").getTexture());
        EXPECT_FALSE(nodeOf<ParticleSystem>(set, "no sparks").getTexture());
        EXPECT_EQ(nodeOf<StretchySprite<ShaderSprite>>(set, "bar").getInnerSprite()->getScaleY(), 20 / 64.0f);
        const Node* hand = nodeOf<spine::SpineAnimation>(set, "arm").getBoneByName("hand", false);
        ASSERT_EQ(hand->getChildrenCount(), 1);
        EXPECT_EQ(hand->getChildren().at(0)->getPositionX(), 2);
    }
    animationLimits = {.noParticle = true, .noBlend = true};
    const CAnimSet* frugal = source->clone();
    EXPECT_EQ(frugal->getAnimByName("sparks")->getAnimType(), PartKind::NODE);
    EXPECT_NE(nodeOf<Sprite>(frugal).getBlendFunc().dst, static_cast<unsigned>(GL_ONE));
}

TEST_F(AnimSets, AStoppedSkeletonPlaysTheNextState) {
    CAnimSet* set = load({{.kind = 6, .files = "arm.json sheet.atlas", .actions = "State wave;SpineAnim wave 1"}});
    set->stopAnim();
    set->setAnim("wave", false);
    pass(0);
    director->getScheduler()->update(1.01f);
    EXPECT_NEAR(nodeOf<spine::SpineAnimation>(set).getSkeleton().bones[0].pose.rotation, 10, 0.01);
}

TEST_F(AnimSets, ASkeletonHoldsItsFirstFrameHoweverLongThatFrameWas) {
    CAnimSet* set = load({{.kind = 6, .files = "arm.json sheet.atlas", .actions = "State wave;SpineAnim wave 1"}});
    const float& angle = nodeOf<spine::SpineAnimation>(set).getSkeleton().bones[0].pose.rotation;
    set->enableSetupToFirstFramePos(true);
    set->setAnim("wave", false);
    for (int frame = 0; frame < 4; ++frame) director->getScheduler()->update(0.5f);
    EXPECT_NEAR(angle, 10 / 30.0, 0.01);
    set->enableSetupToFirstFramePos(false);
    director->getScheduler()->update(1);
    EXPECT_NEAR(angle, 10, 0.4);
}

TEST_F(AnimSets, PartsOnBonesFadeWithTheirSet) {
    CAnimSet* set = load({{.kind = 6, .files = "arm.json sheet.atlas", .bones = "hand", .attached = {{}}}});
    set->setOpacity(51);
    set->setColor({1, 2, 3});
    const Node& carried = *set->getAnimByName("body")->getAttached().at(0).part->getNode();
    EXPECT_EQ(carried.getDisplayedOpacity(), 51);
    EXPECT_EQ(carried.getDisplayedColor(), Color3B(1, 2, 3));
}

TEST_F(AnimSets, OneThatContainsItselfHasAnEmptySetThere) {
    writeFile(folder + "self", setFile({{.kind = 8, .files = "./self"}}));
    CAnimSet* set = CAnimSet::create();
    ASSERT_TRUE(set->initWithFile("self", 0));
    EXPECT_TRUE(nodeOf<CAnimSet>(set).getParts().empty());
    EXPECT_TRUE(nodeOf<CAnimSet>(set->clone()).getParts().empty());
}

TEST_F(AnimSets, SheetsLoadedInTheBackgroundShowWhatWasAskedForLastAlsoAfterARestart) {
    load({{}}, LOAD_ASYNC);
    director->reset();
    FileUtils::getInstance()->addSearchPath(folder);
    CAnimSet* set = load({{}, {.name = "changed", .actions = "Picture blue.png"}}, LOAD_ASYNC);
    set->playAnim(false, false);
    pass(0);
    EXPECT_FALSE(hasPicture(nodeOf<Sprite>(set)));
    finishLoading();
    EXPECT_TRUE(hasPicture(nodeOf<Sprite>(set)));
    EXPECT_EQ(nodeOf<Sprite>(set, "changed").getTextureRect().origin.x, 128);
}

TEST_F(AnimSets, TheLogNamesWhatIsMissingInTheBackgroundToo) {
    testing::internal::CaptureStdout();
    load({{.files = "rde.png"}}, LOAD_ASYNC);
    finishLoading();
    load({{.files = "bleu.png"}}, LOAD_ASYNC);
    std::string log = testing::internal::GetCapturedStdout();
    EXPECT_THAT(log, testing::AllOf(testing::HasSubstr("No sheet has the picture rde.png"),
                                    testing::HasSubstr("No sheet has the picture bleu.png")));
    EXPECT_EQ(linesOf(log), 2) << log;

    std::string text = setFile({{.files = "new.png"}});
    text.replace(text.find("sheet.plist"), 11, "sheat.plist");
    const std::string file = write(text);
    testing::internal::CaptureStdout();
    CAnimSet::create()->initWithFile(file, LOAD_ASYNC);
    finishLoading();
    log = testing::internal::GetCapturedStdout();
    EXPECT_THAT(log, testing::HasSubstr("The sheet can't be loaded: sheat.plist"));
    EXPECT_THAT(log, testing::Not(testing::HasSubstr("new.png")));
}

TEST_F(AnimSets, FollowersStandBesideTheirSetAndLookAsThoughTheyStoodInIt) {
    auto* set =
        load<CMultiAnimSet>({{.kind = 4,
                              .position = "1 2",
                              .z = 3,
                              .actions = "Sequence;.Scale 2 3;.PlaceZ -4;.Spawn;..MoveTo 2 21 2;..ScaleBy 1 2 2"},
                             {.name = "inside"}});
    Node& follower = nodeOf(set);
    const auto place = [&] { return follower.convertToWorldSpaceAR({}); };
    set->setParent(stage, 10, -1);
    EXPECT_EQ(follower.getParent(), stage);
    EXPECT_EQ(follower.getLocalZOrder(), 13);
    EXPECT_EQ(nodeOf(set, "inside").getParent(), set);
    set->setPosition(100, 50);
    set->setScale(10);
    set->setLocalZOrder(50);
    set->setOpacity(128);
    set->setColor({255, 0, 255});
    EXPECT_EQ(place(), Vec2(110, 70));
    EXPECT_EQ(follower.getLocalZOrder(), 53);
    EXPECT_EQ(follower.getDisplayedOpacity(), 128);
    EXPECT_EQ(follower.getDisplayedColor(), Color3B(255, 0, 255));

    set->playAnim(false, false);
    pass(1);
    EXPECT_EQ(place(), Vec2(210, 70));
    EXPECT_EQ(follower.getScaleY(), 6);
    EXPECT_EQ(follower.getLocalZOrder(), 46);
    set->setPosition(200, 50);
    set->setScaleX(-1);
    pass(1);
    EXPECT_EQ(place(), Vec2(179, 70));
    set->delParent(true);
    EXPECT_EQ(stage->getChildrenCount(), 0);
}

TEST_F(AnimSets, TheirSpritesCanBeMadeFromFramesAndTextures) {
    SpriteFrame* frame = nodeOf<Sprite>(load({{}})).getSpriteFrame();
    Texture2D* texture = frame->getTexture();
    const Rect rect = frame->getRect();
    const Sprite* sprites[] = {CBroSprite::createWithSpriteFrame(frame), CBroSprite::createWithTexture(texture, rect),
                               CBroShaderSprite::createWithSpriteFrame(frame),
                               CBroShaderSprite::createWithTexture(texture, rect),
                               CAniSprite::createWithTexture(texture, rect)};
    for (const Sprite* sprite : sprites) EXPECT_TRUE(sprite->isFrameDisplayed(frame));
    EXPECT_FALSE(CBroSprite::createWithSpriteFrame(nullptr));
}

TEST_F(AnimSets, AnyBytes) {
    const Block block{
        .extraLines = "AnimExColor 1 2 3",
        .actions = walk + ";RepeatForever;.Spawn;..Repeat 3;...HSLBy 0.1 1 2 3;..Picture blue.png;..AnimEnd",
        .children = {{.kind = 4, .actions = walk}}};
    const std::string text =
        setFile({block, {.kind = 6, .files = "arm.json sheet.atlas", .bones = "hand", .attached = {block}}},
                "Clip 1 8 8\nStates walk\n");
    animationLimits.fileCacheLimit = 0;
    damage(text, [&](const std::string& bytes) {
        writeFile(folder + "damaged", bytes);
        CAnimSet* set = CAnimSet::create();
        const bool loaded = set->initWithFile("damaged", 0);
        for (const char* state : {"other", "walk"}) {
            set->setAnim(state, true);
            set->stepAnim(1.5f);
        }
        PoolManager::getInstance()->getCurrentPool()->clear();
        DeleteQueue::getInstance().flush();
        return loaded;
    });
}
