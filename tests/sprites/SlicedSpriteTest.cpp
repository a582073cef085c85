#include "SpriteScriptTest.h"
#include "renderer/textures/TextureCache.h"
#include "sprites/SpriteBatchNode.h"
#include "sprites/sliced/Scale9Sprite.h"

using namespace engine;
using namespace engine::extension;

namespace {

/// "nine.png" has nine squares of 10 pixels, which are also nine files and the frames of "nine.plist". The bars'
/// centres are green, then white.
class SlicedSpriteTest : public SpriteScriptTest {
protected:
    static constexpr uint32_t cyan = 0x00FFFF, magenta = 0xFF00FF;

    void SetUp() override {
        SpriteScriptTest::SetUp();
        const std::vector<uint32_t> colours = {red, green, blue, cyan, white, magenta, yellow, blue, red};
        const std::string suffixes[] = {"TL", "T", "TR", "L", "C", "R", "BL", "B", "BR"};
        std::vector<SheetFrame> frames;
        for (int i = 0; i < 9; ++i) {
            const std::string name = "nine" + suffixes[i] + ".png";
            const std::string corner = std::to_string(i % 3 * 10) + "," + std::to_string(i / 3 * 10);
            frames.push_back({name, "{{" + corner + "},{10,10}}", "{10,10}"});
            writeBlocks(name, 10, 10, 1, {colours[i]});
        }
        frames.push_back({"turned", "{{0,0},{30,30}}", "{30,30}", "{0,0}", true});
        frames.push_back({"trimmed", "{{4,0},{26,18}}", "{30,30}", "{2,6}"});
        writeBlocks("nine.png", 10, 10, 3, colours);
        writeSheet("nine", frames);

        for (const std::string cap : {"barL", "poleB"}) writeBlocks(cap + ".png", 10, 10, 1, {red});
        for (const std::string cap : {"barR", "poleT"}) writeBlocks(cap + ".png", 10, 10, 1, {blue});
        writeBlocks("barC.png", 2, 10, 2, {green, white});
        writeBlocks("poleC.png", 10, 2, 1, {white, green});
        writeBlocks("bar.png", 2, 10, 6, {red, red, green, white, blue, blue});
        run("class Panel(CScale9Sprite):\n"
            "    def OnAsyncDone(self, argument): heard.append(self.GetResState())\n"
            "def sized(node, width, height):\n"
            "    node.SetContentSize(width, height)\n"
            "    return show(node)\n"
            "def frames(): CSpriteFrameCache.GetInstance().AddSpriteFramesWithFile('nine.plist')\n");
    }

    static std::string threeRows(const Picture& picture) {
        return row(picture, 55) + " / " + row(picture, 30) + " / " + row(picture, 5);
    }
    const std::string panel = "R10 G70 B10 / C10 W70 M10 / Y10 B70 R10";
};

}  // namespace

TEST_F(SlicedSpriteTest, APanelKeepsItsCornersWhateverItIsMadeOf) {
    run("s = show(CScale9Sprite('', empty=1))");
    for (const char* load : {"s.InitWithImageName('nine.png')", "s.InitWithPlist('nine.plist')",
                             "s.InitWithImageName('nine.png', repeat=1)", "s.InitWithRepeatFile('nineTL.png')",
                             "s.InitWithGroupName('nine')", "s.InitWithRepeatFile('nine', useExistFrames=1)"}) {
        ASSERT_EQ(eval(load), "1") << load;
        run("s.SetAnchorPoint(0, 0); s.SetContentSize(90, 60)");
        for (const Picture& picture : {screen(), captured()}) {
            EXPECT_EQ(threeRows(picture), panel) << load;
            EXPECT_EQ(column(picture, 5), "Y10 C40 R10") << load;
        }
        EXPECT_EQ(eval("s.SetContentSize(15, 15) or s.GetContentSize()"), "(20.0, 20.0)") << load;
        EXPECT_EQ(row(screen(), 5), "Y10 R10") << load;
    }
}

TEST_F(SlicedSpriteTest, FramesMayBeTurnedOrTrimmed) {
    run("frames(); s = sized(CScale9Sprite.CreateWithImageName('turned', useExistFrames=1), 90, 60)");
    EXPECT_EQ(threeRows(screen()), "B10 M70 R10 / G10 W70 B10 / R10 C70 Y10");
    run("s.InitWithImageName('trimmed', useExistFrames=1)");
    const Picture picture = screen();
    EXPECT_EQ(row(picture, 55), ".4 R6 G70 B10");
    EXPECT_EQ(column(picture, 5), ".18 C32 R10") << "what is trimmed from the centre is stretched with it";
}

TEST_F(SlicedSpriteTest, BarsStretchOrTileBetweenTheirCaps) {
    const std::string tiled = "R10 G2 W2 G2 W2 G2 B10";
    run("s = sized(CScale3Sprite('bar', 1, repeat=1), 30, 20)");
    EXPECT_EQ(row(screen(), 18), tiled);
    run("s = sized(CScale3Sprite('poleC.png', 0, repeat=1), 20, 30)");
    EXPECT_EQ(column(screen(), 18), tiled);
    run("s = sized(CScale3Sprite('nine.plist', 1), 50, 30)");
    EXPECT_EQ(row(screen(), 28), "C10 W30 M10");
    run("s = sized(CScale3Sprite('nine.x', 0, useExistFrames=1), 30, 50)");
    EXPECT_EQ(column(screen(), 28), "B10 W30 G10");

    run("s = sized(CScale3Sprite.CreateWithImageName('bar.png', 1), 24, 20); s.SetCapInsets(4, 3, 4, 1)");
    EXPECT_EQ(row(screen(), 18), "R4 G8 W8 B4");
    run("s.InitWithImageName('bar.png', 1, repeat=1); s.SetContentSize(18, 20)");
    EXPECT_EQ(row(screen(), 18), "R4 G2 W2 G2 W2 G2 B4");
    run("s.SetCapInsets(2, 0, 0, 0)");
    EXPECT_EQ(row(screen(), 18), "R10 G2 W2 B4") << "a centre of no length";
}

TEST_F(SlicedSpriteTest, ThickCapsStandOutOnBothSidesOfATiledBar) {
    writeBlocks("barL.png", 10, 20, 1, {red});
    run("s = sized(CScale3Sprite('bar', 1, repeat=1), 30, 10); s.SetPos(0, 10)");
    const Picture picture = screen();
    EXPECT_EQ(column(picture, 5) + " / " + column(picture, 25), ".5 R20 / .10 B10");
}

TEST_F(SlicedSpriteTest, TilesStayUnderGreyAndLight) {
    run("s = sized(CScale3Sprite('bar', 1, repeat=1), 100, 10); s.SetGrey(1)");
    EXPECT_EQ(screen().at(86, 5), 0xB6B6B6u);
    EXPECT_EQ(screen().at(88, 5), white);
    run("s.SetLight(2)");
    EXPECT_EQ(screen().at(86, 5), 0x004000u);
    run("s.SetLight(8)");
    EXPECT_EQ(screen().at(86, 5), green);
}

TEST_F(SlicedSpriteTest, TilesThatAreTooManyForAMeshLookTheSame) {
    run("s = show(CScale9Sprite.CreateWithImageName('bar.png', repeat=1)); s.SetCapInsets(4, 2, 4, 6)");
    for (const char* size : {"408, 10", "16008, 10", "408, 1e6", "4e9, 4e9"}) {
        run("s.SetContentSize(" + std::string(size) + ")");
        const Picture picture = screen();
        for (const int y : {1, 5}) EXPECT_EQ(row(picture, y).substr(0, 17), "R4 G2 W2 G2 W2 G2") << size;
    }
    run("s.SetContentSize(16008, 10); s.SetPos(-16000, 0); s.SetColor(0, 255, 255)");
    EXPECT_EQ(row(screen(), 5), "G2 C2 B4");
    run("s.SetContentSize(float('nan'), float('inf')); s.SetCapInsets(-5, float('nan'), 1e30, 1e-30)");
    screen();
}

TEST_F(SlicedSpriteTest, WhatIsSetWhileItLoadsIsThereWhenItShows) {
    const char* const cases[][2] = {
        {"s.InitWithPlist('nine.plist')", "[2]"},
        {"s.InitWithRepeatFile('nine')", "[2]"},
        {"s.InitWithImageName('nine.png')", "[2]"},
        {"s.InitWithPlist('lost.plist'); s.InitWithImageName('nine.png')", "[2]"},
        {"s.InitWithPlist('lost.plist')", "[3]"},
        {"s.InitWithImageName('broken.png')", "[3]"},
    };
    write("broken.png", "no picture");
    for (const auto& [load, states] : cases) {
        TextureCache::getInstance()->removeAllTextures();
        run("del heard[:]; s = Panel('', empty=1); s.EnableAsync(1); s.SetColor(0, 255, 255)\n" + std::string(load) +
            "\nsized(s, 90, 60); s.SetLight(16)");
        EXPECT_EQ(eval("s.GetResState()"), "0") << load;
        for (int turn = 0; turn < 100000 && eval("heard") == "[]"; ++turn) {
            finishLoading();
            screen();
        }
        finishLoading();
        EXPECT_EQ(eval("heard"), states) << load;
        EXPECT_EQ(row(screen(), 30), states[1] == '2' ? "C80 B10" : "") << load;
    }
}

TEST_F(SlicedSpriteTest, AThousandPanelsAreOneDraw) {
    run("all = [sized(CScale9Sprite.CreateWithImageName('nine.png'), 90, 60) for i in range(1000)]");
    EXPECT_EQ(threeRows(screen()), panel);
    EXPECT_EQ(draws(), 1);
}

TEST_F(SlicedSpriteTest, AnImageIsCutOnlyWhileSlicingIsOn) {
    const RefPtr<Scale9Sprite> sprite = Scale9Sprite::create("nine.png", {0, 0, 30, 20});
    scene->addChild(sprite);
    sprite->setContentSize({50, 20});
    sprite->setSlicingEnabled(true);
    sprite->setInsetLeft(20);
    sprite->setInsetRight(5);
    EXPECT_EQ(row(screen(), 5), "C10 W10 M30");
    ASSERT_TRUE(sprite->initWithBatchNode(*SpriteBatchNode::create("nine.png"), {0, 20, 30, 10}, false));
    EXPECT_EQ(row(screen(), 5), "Y10 B30 R10");
    sprite->setSlicingEnabled(false);
    sprite->setPosition(15, 5);
    EXPECT_EQ(row(screen(), 5), "Y10 B10 R10") << "about its own middle";
}

TEST_F(SlicedSpriteTest, AnswersAsScriptsExpect) {
    run("s = CScale9Sprite('nine.plist'); child = CNode(); s.AddChild(child)");
    const char* const cases[][2] = {
        {"s.GetContentSize(), s.GetAnchorPoint(), s.GetResState()", "((30.0, 30.0), (0.5, 0.5), 2)"},
        {"s.GetChildrenCount(), s.GetChildren() == (child,)", "(0, True)"},
        {"s.SetGrey(1), s.IsGrey(), s.SetLight(20), s.IsGrey()", "(None, 1, None, 0)"},
        {"s.InitWithGroupName('nine.png'), s.GetResState()", "(0, 3)"},
        {"s.InitWithImageName('nobody', useExistFrames=1), CScale3Sprite.CreateWithImageName('no.png', 1)",
         "(0, None)"},
        {"CScale9Sprite('lost.plist')", "Exception"},
        {"CScale3Sprite('nine.plist')", "Exception"},
    };
    for (const auto& [expression, answer] : cases) EXPECT_EQ(eval(expression), answer) << expression;
}
