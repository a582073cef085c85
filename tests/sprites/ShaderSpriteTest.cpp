#include "sprites/effects/ShaderSprite.h"

#include "SpriteScriptTest.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Director.h"
#include "sprites/SpriteFrame.h"
#include "sprites/effects/StretchySprite.h"
#include "sprites/palettes/PaletteFile.h"
#include "sprites/palettes/TColorManager.h"
#include "support/damage.h"

using namespace engine;
using namespace engine::extension;

namespace {

const std::string palettes = R"(<tcolor><colors>
    <red><color name="1" value="0,0,256"/><color name="2" value="0,0,0, 0,0,0, 256,0,0, 1,2,3"/></red>
    <green><color name="1" value="256,0,0"/></green><blue><color name="1" value="0,256,0"/></blue></colors>
    <sprites><sprite name="hero"/><sprite name="masked" texture="mask.png" se="0,0.5"/>
    <sprite name="lost" texture="lost.png"/></sprites></tcolor>)";

class ShaderSpriteTest : public SpriteScriptTest {
protected:
    void SetUp() override {
        SpriteScriptTest::SetUp();
        writeBlocks("red.png", 16, 16, 1, {red});
        writeBlocks("white.png", 16, 16, 1, {white});
        writeBlocks("four.png", 8, 8, 2, {red, green, blue, white});
        writeBlocks("mask.png", 4, 8, 4, {0, 0, 0, 0, red, green, blue, yellow});
        write("pal.xml", palettes);
        run("manager = CTColorManager.GetInstance()\n"
            "def sprite(file, **rect): return show(CShaderSprite.CreateWithFile(file, **rect))\n"
            "def program(matrix):\n"
            "    return ('attribute vec4 a_position; void main() { gl_Position = %s * a_position; }' % matrix,\n"
            "            'void main() { gl_FragColor = vec4(1.0, 1.0, 0.0, 1.0); }')\n");
    }
};

}  // namespace

TEST_F(ShaderSpriteTest, EffectsComeAndGoInAnyOrder) {
    run("manager.LoadPalProject('pal.xml')\n"
        "own, batched = [CShaderState.CreateFromSource(*program(m)) for m in ('CC_MVPMatrix', 'CC_PMatrix')]\n"
        "s = sprite('red.png')\n"
        "s.SetPos(100, 50)");
    const std::pair<const char*, uint32_t> steps[] = {
        {"s.SetGrey(1)", 0x363636},
        {"s.SetLight(8); s.SetHSL(0); s.SetBlur(0); s.SetCustomEffect(1, None)", 0x363636},
        {"s.SetLight(2)", 0x400000},
        {"s.SetLight(-5)", 0},
        {"s.SetHSL(1, hue=120)", green},
        {"s.SetHSL(0)", red},
        {"s.SetCustomEffect(1, own)", yellow},
        {"s.SetCustomEffect(1, batched, enableBatchDraw=1)", yellow},
        {"s.SetCustomEffect(0, None)", red},
        {"s.SetPalProject([2], 'hero')", blue},
        {"s.SetGrey(1)", 0x121212},
        {"s.SetLight(2)", 0x000040},
        {"s.SetHSL(1, 120)", green},
        {"s.SetHSL(0)", blue},
        {"s.SetCustomEffect(1, own)", yellow},
        {"s.SetCustomEffect(0, None)", blue},
        {"s.SetGrey(1); s.ClearPalProject('hero')", 0x363636},
        {"s.SetPalProject((2, -1), 'hero'); s.SetGrey(0)", blue},
        {"s.SetPalProject([2], 'nobody')", red},
    };
    for (const auto& [lines, colour] : steps) {
        ASSERT_TRUE(run(lines));
        EXPECT_EQ(screen().at(108, 58), colour) << lines;
        EXPECT_EQ(captured().at(108, 58), colour) << lines;
    }
}

TEST_F(ShaderSpriteTest, ItMovesWhileAnotherCommandDrawsIt) {
    run("manager.LoadPalProject('pal.xml'); s = sprite('red.png')");
    EXPECT_EQ(row(screen(), 4), "R16");
    run("s.SetPalProject([2], 'hero'); s.SetPos(10, 0); s.SetTextureRect(0, 0, 8, 8)");
    EXPECT_EQ(row(screen(), 4), ".10 B8");
    run("s.ClearPalProject('hero')");
    EXPECT_EQ(row(screen(), 4), ".10 R8");
}

TEST_F(ShaderSpriteTest, BlurMixesNeighbours) {
    run("s = sprite('four.png'); s.SetBlur(1)");
    const uint32_t colour = screen().at(7, 13);
    EXPECT_GT(colour >> 16, 0x40u);
    EXPECT_GT(colour >> 8 & 0xFF, 0x40u);
}

TEST_F(ShaderSpriteTest, TheTileStaysWhenItTurnsGreyAndBack) {
    run("s = sprite('four.png'); s.SetRepeat(1, 2); s.SetTextureRect(0, 0, 40, 24)");
    EXPECT_EQ(row(screen(), 4), "B8 W8 B8 W8 B8");
    EXPECT_EQ(column(captured(), 4), "B8 R8 B8");
    run("s.SetGrey(1)");
    EXPECT_EQ(row(screen(), 4), ".8 W8 .8 W8");
    run("s.SetGrey(0)");
    EXPECT_EQ(row(screen(), 4), "B8 W8 B8 W8 B8");
    run("s.SetGrey(1); s.SetRepeat(0, 0)");
    EXPECT_EQ(object<ShaderSprite>("s")->getEffectMode(), ShaderSprite::EffectMode::GREY);
}

TEST_F(ShaderSpriteTest, GreySpritesOfOneTextureAreOneDraw) {
    run("all = [sprite('red.png') for i in range(50)]\nfor s in all: s.SetGrey(1)");
    screen();
    EXPECT_EQ(draws(), 1);
}

TEST_F(ShaderSpriteTest, AMaskChoosesTheRegions) {
    run("manager.LoadPalProject('pal.xml'); s = sprite('white.png'); s.SetPalProject([1, 1, 1], 'masked')");
    EXPECT_EQ(row(screen(), 4), "B4 R4 G4 W4");
    run("s.SetPalProject([1, 9], 'masked')");
    EXPECT_EQ(row(screen(), 4), "B4 W12") << "a colour that the file lacks changes nothing";
    run("half = [128, 0, 0, 0, 0, 0] + [0] * 30\n"
        "s.SetPal([64] + half[1:], 'hero', '7,0,0'); s.SetPalProject([7], 'hero')");
    EXPECT_EQ(screen().at(4, 4), 0x400000u);
    run("manager.AddPalProject('hero', '7,0,0', [255] + half[1:]); s.SetPalProject([7], 'hero')");
    EXPECT_EQ(screen().at(4, 4), red);
    run("manager.SetShaderProgram(*program('CC_PMatrix'))");
    EXPECT_EQ(screen().at(4, 4), red);
    run("s.SetPalProject([7], 'hero')");
    EXPECT_EQ(screen().at(4, 4), yellow);
}

TEST_F(ShaderSpriteTest, ItWaitsForItsPaletteButNotForWhatNeverComes) {
    run("manager.EnableAsync(1); manager.LoadPalProject('pal.xml')\n"
        "all = [sprite('white.png') for i in range(3)]\n"
        "for i, name in enumerate(['masked', 'lost', 'nobody']):\n"
        "    all[i].SetPos(16 * i, 0)\n"
        "    heard.append(all[i].SetPalProject([1, 1, 1], name))");
    EXPECT_EQ(eval("heard"), "[1, 1, 1]");
    EXPECT_EQ(row(screen(), 4), "");
    finishLoading();
    EXPECT_EQ(row(screen(), 4), ".32 W16") << "the masks are on their way";
    finishLoading();
    EXPECT_EQ(row(screen(), 4), "B4 R4 G4 W36");
}

TEST_F(ShaderSpriteTest, AnswersAsScriptsExpect) {
    write("bad.xml", "<tcolor><colors>");
    run("s = CShaderSprite()");
    const char* const cases[][2] = {
        {"s.SetHSL(1, 10, -20, bright=30), s.GetHSL()", "(None, (1, 10, -20, 30))"},
        {"s.SetHSL(0), s.GetHSL(), s.IsGrey()", "(None, (0, 0, 0, 0), 0)"},
        {"CShaderSprite.CreateWithTexture(None, 0, 0, 16, 8).GetContentSize()", "(16.0, 8.0)"},
        {"CShaderSprite.CreateWithFile('nothing.png')", "None"},
        {"manager.LoadPalProject('bad.xml'), manager.LoadPalProject('nothing.xml')", "(0, 0)"},
        {"manager.LoadPalProject('pal.xml'), s.SetPalProject((), 'hero'), s.SetPalProject([1], 'hero')", "(1, 0, 1)"},
        {"s.SetPal([0] * 35, 'hero', 'a')", "TypeError"},
        {"[manager.AddPalProject(n, 'a', [0] * c) for n, c in ('hero', 35), ('x', 36), ('hero', 36)]", "[-1, 0, 1]"},
        {"manager.AddPalProject(1)", "-1"},
        {"manager.SetShaderProgram('', 'x'), manager.SetShaderProgram(*program('CC_PMatrix'))", "(0, 2)"},
        {"[manager.UnloadPalProject('pal.xml') for i in 1, 2], s.SetPalProject([1], 'hero')", "([1, 0], 0)"},
        {"manager is CTColorManager.GetInstance(), manager.Destroy(), manager is CTColorManager.GetInstance()",
         "(True, None, False)"},
    };
    for (const auto& [expression, answer] : cases) EXPECT_EQ(eval(expression), answer) << expression;
}

TEST_F(ShaderSpriteTest, PalettesDoNotOutliveTheGame) {
    run("manager.EnableAsync(1); manager.LoadPalProject('pal.xml')");
    Director::getInstance()->reset();
    finishLoading();
    EXPECT_EQ(TColorManager::getInstance()->getPalProjectState("hero"), TColorManager::UNKNOWN);
}

TEST_F(ShaderSpriteTest, APaletteFileMayBeDamaged) {
    damage(palettes, [&](const std::string& bytes) {
        write("damaged.xml", bytes);
        return PaletteFile::read(folder + "damaged.xml").has_value();
    });
}

TEST_F(ShaderSpriteTest, AStretchySpriteFillsItsSizeOnceThePictureIsThere) {
    const RefPtr<StretchySprite<ShaderSprite>> sprite = StretchySprite<ShaderSprite>::create();
    scene->addChild(sprite);
    sprite->setAnchorPoint({0, 0});
    sprite->setStretchSize({32, 64});
    sprite->setTexture(TextureCache::getInstance()->addImage("four.png", true));
    EXPECT_EQ(row(screen(), 4), "");
    finishLoading();
    EXPECT_EQ(row(screen(), 4), "B16 W16");
    sprite->setSpriteFrame(SpriteFrame::create("red.png", {0, 0, 4, 4}));
    EXPECT_EQ(column(screen(), 4), "R64");
    sprite->setStretchSize({});
    EXPECT_EQ(row(screen(), 2), "R4");
}
