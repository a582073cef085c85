#include "sprites/animated/AdvanceSprite.h"

#include "SpriteScriptTest.h"
#include "scene/Director.h"
#include "sprites/animated/AdvanceSpriteConfig.h"
#include "sprites/animated/AnimationBundle.h"
#include "support/damage.h"

using namespace engine;
using namespace engine::extension;

namespace {

const std::string animations = R"xml(<Animations><Plist path="gone.plist"/>
    <Anim name="walk"/><Anim><frame id="f0"/></Anim>
    <Anim name="walk" framesPerSecond="4">
        <frame id="f0"/><frame id="f1"/><frame id="f2"/><frame id="f3"/><frame id="f4"/></Anim>
    <Anim name="hit" framesPerSecond="4" flipX="1">
        <frame id="f0" offset="(10,-20)" circlecount="2"/><frame/><frame id="unknown"/>
        <frame id="f1" iskeyframe="1" framedescription="blow" circlecount="-3"/>
        <frame id="f2" isvisible="0"/><frame id="f3" offset="10,20"/></Anim>
    <Anim name="long"><frame id="f0" circlecount="2000000000"/><frame id="f1"/></Anim></Animations>)xml";

/// The five frames of "hero.plist" are red, green, blue, yellow and white.
class AdvanceSpriteTest : public SpriteScriptTest {
protected:
    static constexpr float step = 0.25f;

    void SetUp() override {
        SpriteScriptTest::SetUp();
        writeBlocks("hero.png", 8, 8, 5, {red, green, blue, yellow, white});
        std::vector<SheetFrame> frames;
        for (const int i : {4, 0, 1, 2, 3}) {
            frames.push_back({"f" + std::to_string(i), "{{" + std::to_string(i * 8) + ",0},{8,8}}", "{8,8}"});
        }
        writeSheet("hero", frames);
        write("hero.xml", animations);
        run("s = show(CAdvanceSprite())\n"
            "def done(): heard.append('done')\n"
            "def load(name): s.InitWithAnimConfig('hero.xml'); s.SetCurAnimation(name)\n");
    }

    /// The frame that shows now and after each step, until the playback has ended.
    std::string watch(int mostSteps = 12) {
        std::string seen;
        for (int i = 0; i < mostSteps; ++i) {
            const AdvanceSprite& sprite = *object<AdvanceSprite>("s");
            seen += std::to_string(static_cast<int>(sprite.getTextureRect().origin.x) / 8);
            if (!sprite.isPlaying()) return seen + ".";
            passTime(step);
        }
        return seen;
    }
};

}  // namespace

TEST_F(AdvanceSpriteTest, PlaysLoopsAndBounces) {
    run("load('walk')");
    const char* const cases[][2] = {
        {"0, 3, 2, done, -1, 0", "01230123."},    {"-1, 99, 1, done, 4, 0", "01234."},
        {"1, 2, -1, done, 4, 0", "121212121212"}, {"0, 2, 1, done, 4, 1", "012210."},
        {"1, 3, -1, done, 4, 1", "123321123321"}, {"2, 2, 3, done, 4, 1", "2222."},
        {"77, -1, 1, done, 4, 0", "44."},         {"0, 4, 1, done, 2, 0", "001122334."},
        {"0, 4, 1, done, 0, 0", "000000000000"},  {"0, 4, 1, done, -7, 0", "000000000000"},
    };
    for (const auto& [arguments, frames] : cases) {
        run("del heard[:]; s.StartAnimation(" + std::string(arguments) + ", 0)");
        const std::string seen = watch();
        EXPECT_EQ(seen, frames) << arguments;
        passTime(step);
        EXPECT_EQ(eval("heard"), seen.ends_with('.') ? "['done']" : "[]") << arguments;
    }
}

TEST_F(AdvanceSpriteTest, FramesAreMovedHeldAndHidden) {
    run("load('hit'); s.PlayAnimation('hit', 1, None)");
    EXPECT_EQ(eval("s.GetCurAnimFrameAmount(), s.GetCurFrameOffset(), s.IsFlippedX()"), "(5, (10.0, 20.0), 1)");
    run("s.SetFlippedX(0)");
    for (const std::string seen : {"/.10 R8", "/.10 R8", "G8/", "/", "Y8/"}) {
        const Picture picture = screen();
        EXPECT_EQ(row(picture, 4) + "/" + row(picture, 24), seen);
        passTime(step);
    }
}

TEST_F(AdvanceSpriteTest, CatchingUpMissesNoKeyFrame) {
    run("load('hit'); s.SetKeyFrameCallback(lambda text: heard.append(text) or answer); s.SetKeyFrameCallback(3)\n"
        "answer = True; s.PlayAnimation('hit', 2, done)");
    passTime(100);
    EXPECT_EQ(eval("heard"), "['blow', 'blow', 'done']");
    EXPECT_EQ(row(screen(), 4), "Y8") << "it rests on its last frame";
    run("answer = None; s.PlayAnimation('hit', 1, done)");
    passTime(100);
    EXPECT_EQ(eval("s.GetCurFrameIndex()"), "2");

    run("del heard[:]; answer = True; s.SetTimeScale(1e30); s.SetTimeScale(-1); s.PlayAnimation('hit', -1, done)");
    passTime(1e20f);
    EXPECT_EQ(eval("len(heard)"), "200") << "a thousand steps";
}

TEST_F(AdvanceSpriteTest, NothingHoldsItWhereItTurns) {
    run("load('hit'); s.SetKeyFrameCallback(lambda text: None)");
    // The key frame is the third.
    for (const std::string range : {"0, 2, 3, done, 4, 1", "2, 4, 3, done, 4, 1", "2, 2, 3, done, 4, 0"}) {
        run("s.StartAnimation(" + range + ", 0)");
        EXPECT_TRUE(watch(30).ends_with('.')) << range;
    }
    run("load('walk'); s.StartAnimation(0, 4, 1, done, 4, 1, 0)");
    EXPECT_EQ(watch(4), "0123");
    run("s.SetFrameIndex(2)");
    EXPECT_EQ(watch(), "2210.");
}

TEST_F(AdvanceSpriteTest, CallbacksMayStopRestartAndDestroy) {
    const char* const cases[][3] = {
        {"s.PlayAnimationAndDelItself('walk', 1, None)", "s.GetParent()", "None"},
        {"s.PlayAnimationAndDelItself('walk', 1, lambda: True)", "s.GetParent()", "None"},
        {"s.PlayAnimationAndDelItself('walk', 1, done)", "s.GetParent() is scene", "True"},
        {"s.PlayAnimationAndDelItself('walk', 1, lambda: s.PlayAnimationAndDelItself('long', 1, None) or 1)",
         "s.GetParent() is scene, s.GetCurAnimFrameAmount()", "(True, 65536)"},
        {"s.PlayAnimationAndDelItself('walk', 1, lambda: s.Destroy() or 1)", "s.GetParent()", "None"},
        {"s.SetKeyFrameCallback(lambda text: s.StopAnimation() or 1); s.PlayAnimation('hit', 1, done)",
         "s.GetCurFrameIndex(), heard", "(2, [])"},
        {"s.SetKeyFrameCallback(lambda text: s.Destroy() or 1); s.PlayAnimation('hit', 1, done)", "heard", "[]"},
        {"class A:\n  def f(self): done()\ns.PlayAnimation('walk', 1, A().f)", "heard", "[]"},
    };
    for (const auto& [lines, expression, answer] : cases) {
        run("del heard[:]; s = show(CAdvanceSprite()); load('walk')");
        ASSERT_TRUE(run(lines));
        passTime(10);
        screen();
        EXPECT_EQ(eval(expression), answer) << lines;
    }
}

TEST_F(AdvanceSpriteTest, WhatIsAskedForWhileItLoadsStartsWhenItIsThere) {
    run("s.EnableAsync(1); s.InitWithAnimConfig('hero.xml'); s.PlayAnimation('walk', 1, done); s.SetFrameIndex(1)\n"
        "C_sys.PreloadAdvanceSpriteAsync('hero.xml', heard.append, 7)\n"
        "C_sys.PreloadAdvanceSpriteAsync('nothing.xml', heard.append, 8)");
    EXPECT_EQ(eval("s.FindAnimation('walk')"), "0");
    finishLoading();
    EXPECT_EQ(watch(), "1234.");
    EXPECT_EQ(eval("heard"), "[8, 7, 'done']");
}

TEST_F(AdvanceSpriteTest, LoadsDoNotOutliveTheGame) {
    run("C_sys.PreloadAdvanceSpriteAsync('hero.xml', heard.append, 7)");
    Director::getInstance()->reset();
    finishLoading();
    EXPECT_EQ(eval("heard"), "[]");
}

TEST_F(AdvanceSpriteTest, SheetsAndGifsAreAnimationsToo) {
    using namespace std::string_literals;
    const std::string image = ",\0\0\0\0\1\0\1\0\0\2\2"s;
    write("a.gif", "GIF89a\1\0\1\0\x80\0\0\xFF\0\0\0\0\xFF"s + image + "\x44\1\0"s + image + "\x4C\1\0;"s);
    run("s.InitWithPlistFile('all', 'hero.plist'); s.StartAnimation(0, -1, 1, None, 4, 0, 0)");
    EXPECT_EQ(watch(), "01234.");
    run("s.InitWithGif('all', 'a.gif'); s.SetScale(8); s.PlayAnimation('all', 1, None)");
    EXPECT_EQ(row(screen(), 4), "R8");
    passTime(0.13f);
    EXPECT_EQ(row(screen(), 4), "B8");
}

TEST_F(AdvanceSpriteTest, AnswersAsScriptsExpect) {
    write("bad.xml", "<Animations><Plist>");
    write("other.xml", "<Animations/>");
    const char* const cases[][2] = {
        {"s.GetFramesPerSecondByName(), s.GetFramesPerSecondDict(), s.GetCurAnimFrameAmount()", "(-1, None, 0)"},
        {"[s.InitWithAnimConfig(f) for f in 'bad.xml', 'other.xml', 'nothing.xml', 'hero.xml']", "[0, 0, 0, 1]"},
        {"s.InitWithGif('a', 'hero.png'), s.InitWithPlistFile('a', 'no.plist'), s.SetCurAnimation('a')", "(0, 0, 0)"},
        {"sorted(s.GetFramesPerSecondDict().items())", "[('hit', 4), ('long', 8), ('walk', 4)]"},
        {"s.StartAnimation(0, 0, 1, None, 4, 0, 0), s.GetFramesPerSecondByName(animName='long')", "(None, 8)"},
        {"s.PlayAnimation('walk', 1, 0), s.SetFrameIndex(9), s.GetCurFrameIndex()", "(None, None, 4)"},
    };
    for (const auto& [expression, answer] : cases) EXPECT_EQ(eval(expression), answer) << expression;
}

TEST_F(AdvanceSpriteTest, SpritesShareAnimationsUntilTheFileIsForgotten) {
    run("load('walk'); a = s; s = CAdvanceSprite(); load('walk')");
    EXPECT_EQ(object<AdvanceSprite>("a")->getFrame(0), object<AdvanceSprite>("s")->getFrame(0));
    write("hero.xml", R"(<Animations><Plist path="hero.plist"/><Anim name="new"><frame id="f0"/></Anim></Animations>)");
    run("C_sys.ClearAllAdvanceSpriteConfigs(); s = CAdvanceSprite(); load('new')");
    EXPECT_EQ(eval("s.GetFramesPerSecondDict(), a.GetCurAnimFrameAmount()"), "({'new': 8}, 5)");
}

TEST_F(AdvanceSpriteTest, AnAnimationFileMayBeDamaged) {
    run("load('walk')");
    damage(animations, [&](const std::string& bytes) {
        write("damaged.xml", bytes);
        const auto config = AdvanceSpriteConfig::parseConfigData(folder + "damaged.xml");
        return config && !AnimationBundle(*config, "damaged.xml").animations.empty();
    });
}
