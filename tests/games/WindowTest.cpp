#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "support/GameRun.h"

using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {

/// A game that prints what the player does and ends with the escape key.
const char* const listener = R"(
    import C_object
    director = C_object.CDisplayLinkDirector.GetInstance()

    class Keys:
        ended = False
        def OnKeyPressed(self, code):
            print 'key', code
            self.ended = code == 6
    keys = Keys()

    def touched(code, number, x, y):
        print 'touch', code, number, x, y
        return 1

    def Start():
        view = director.GetOpenGLView()
        view.SetDesignResolutionSize(160, 120, 0)
        view.SetTouchFilterCallback(touched)
        director.SetKeyPressedTarget(keys)
        director.StartAnimation()

    def Loop(time):
        if not Loop.shown: print 'ready'
        Loop.shown = True
        return keys.ended
    Loop.shown = False
)";

}  // namespace

TEST(Window, PlayersInputReachesTheScripts) {
    GameRun game(listener);
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    game.click(100, 50);
    EXPECT_TRUE(game.waitFor("touch 0 0 50.0 25.0\ntouch 2 0 50.0 25.0\n"));
    game.key("F5");
    EXPECT_TRUE(game.waitFor("key 116\n"));
    game.key("a");
    game.key("Return");
    EXPECT_TRUE(game.waitFor("key 13\n"));
    game.key("Escape");
    game.finish();
    EXPECT_EQ(game.status(), 0);
}

TEST(Window, HasTheConfiguredSizeAndFrameRate) {
    GameRun game(R"(
        import C_object
        def Start():
            C_object.CDisplayLinkDirector.GetInstance().StartAnimation()
        frames = 0
        def Loop(time):
            global frames
            frames += 1
            if time < 1: return
            print 'rate %d' % (frames / time)
            return 1
    )");
    game.setting("FPS", "").setting("FPS ", " 25").setting("WindowWidth", "640").setting("WindowHeight", "360");
    game.start();
    ASSERT_TRUE(game.waitFor("CAPI"));
    const Picture screen = game.screen();
    game.finish();
    EXPECT_EQ(screen.width, 640);
    EXPECT_EQ(screen.height, 360);
    // A busy machine may give less.
    const std::string log = game.log();
    ASSERT_THAT(log, HasSubstr("rate "));
    EXPECT_LE(std::stoi(log.substr(log.find("rate ") + 5)), 27);
}

TEST(Window, CloseButtonIsAKeyThatTheGameAnswers) {
    GameRun game(R"(
        import C_object
        director = C_object.CDisplayLinkDirector.GetInstance()
        codes = []
        def OnKey(event, pressed, code):
            codes.append(code)
            print 'codes', codes
        def Start():
            director.AddEventListenerWithFixPriority(C_object.CEventListener(3, OnKey), 1)
            director.StartAnimation()
            print 'ready'
        def Loop(time):
            return len(codes) == 3
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    game.pressCloseButton();
    EXPECT_TRUE(game.waitFor("codes [200]"));
    // The window is still there.
    game.key("a");
    game.finish();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("codes [200, 124, 124]"));
}

TEST(Window, ClosesWhenTheScriptsCannotAnswer) {
    GameRun game("this is no script");
    game.start();
    ASSERT_TRUE(game.waitFor("Can't load main"));
    game.pressCloseButton();
    game.finish();
    EXPECT_EQ(game.status(), 0);
}

TEST(Window, OddSizesAndFurtherWindowsLeaveTheGameAlone) {
    GameRun game(R"(
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()
        frames = 0

        def Start():
            global scene
            scene = CScene()
            director.RunWithScene(scene)

        def Loop(time):
            global frames, other
            frames += 1
            view = director.GetOpenGLView()
            if frames == 2: view.SetFrameSize(0.5, 10)
            if frames == 4: view.SetFrameSize(65536, 1)
            if frames == 6: view.SetFrameSize(320, 240)
            if frames == 8: other = CGLView('other', 50, 50)
            if frames == 10: del other
            if frames == 12:
                layer = CLayerColor(255, 0, 0, 255)
                layer.Entrust()
                scene.AddChild(layer)
            if frames == 20: print 'drawn'
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("drawn"));
    EXPECT_EQ(game.screen().at(160, 120), 0xFF0000u);
    game.stop();
}

TEST(Window, TakesTheLastOfSeveralSizesAskedForInOneFrame) {
    GameRun game(R"(
        import C_object
        director = C_object.CDisplayLinkDirector.GetInstance()
        view = director.GetOpenGLView()
        frames = []
        def Start():
            view.SetDesignResolutionSize(320, 240, 2)
            for size in (800, 600), (400, 300), (200, 150):
                view.SetFrameSize(*size)
            director.StartAnimation()
        def Loop(time):
            frames.append(time)
            if len(frames) < 5:
                return False
            print 'size %d x %d' % view.GetFrameSize()
            return True
    )");
    game.run();
    EXPECT_THAT(game.log(), HasSubstr("size 200 x 150"));
}

TEST(Window, ClicksGoByTheWindowAsItIs) {
    GameRun game(R"(
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()
        view = director.GetOpenGLView()
        def touched(code, number, x, y):
            if code == 0: print 'touch', x, y
            return 1
        class Keys:
            def OnKeyPressed(self, code):
                if code == 112: view.SetDesignResolutionSize(160, 120, 2)
                if code == 113: view.SetFrameSize(200, 100)
                print 'size', view.GetFrameSize(), director.GetWinSize()
        keys = Keys()
        def Start():
            global scene, layer
            view.SetTouchFilterCallback(touched)
            director.SetKeyPressedTarget(keys)
            scene = CScene()
            layer = CLayerColor(255, 0, 0, 255)
            scene.AddChild(layer)
            director.RunWithScene(scene)
            print 'ready'
        def Loop(time): pass
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    game.resizeWindow(640, 400);
    game.key("F3");
    ASSERT_TRUE(game.waitFor("size (640.0, 400.0) (320.0, 240.0)"));
    // Without a policy the picture stays as large as it was, in the middle.
    game.click(170, 310);
    EXPECT_TRUE(game.waitFor("touch 10.0 230.0"));
    for (int i = 0; i < 100 && game.screen().at(160, 319) != 0xFF0000; ++i) std::this_thread::sleep_for(50ms);
    EXPECT_EQ(game.screen().count(0xFF0000), 320 * 240);

    game.key("F1");
    game.click(320, 200);
    EXPECT_TRUE(game.waitFor("touch 80.0 60.0"));
    game.key("F2");
    EXPECT_TRUE(game.waitFor("size (200.0, 100.0) (200.0, 100.0)"));
    game.stop();
}
