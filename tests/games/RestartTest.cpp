#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <sstream>

#include "support/GameRun.h"

/// The numbers behind every occurrence of a word in the log.
static std::vector<double> numbersAfter(const std::string& log, const std::string& word) {
    std::vector<double> numbers;
    for (size_t at = 0; (at = log.find(word, at)) != std::string::npos; at += word.size()) {
        numbers.push_back(std::stod(log.substr(at + word.size(), 30)));
    }
    return numbers;
}

TEST(Restart, LeavesNothingBehindHoweverOftenAGameAsksForIt) {
    GameRun game(R"(
        import C_sys
        from C_object import *

        big = range(500000)  # Would be noticed if it stayed.
        me = CNode()
        me.itself = me
        scene = CScene()
        nodes = [CNode() for i in range(200)]
        first = True

        def Start():
            director = CDisplayLinkDirector.GetInstance()
            director.StartAnimation()
            for node in nodes: scene.AddChild(node)
            director.RunWithScene(scene)
            C_sys.SaveUserData('starts', (C_sys.LoadUserData('starts') or '') + 'x')

        def Loop(time):
            global first
            if first: print 'clock', time, 'memory', C_sys.GetUsedMemory()
            first = False
            if time < 0.1: return
            if len(C_sys.LoadUserData('starts')) == 11: return 1
            C_sys.RestartGame(reCopyRes=1)
    )");
    // The address sanitizer would keep what was freed, to catch its late users.
    game.environment("ASAN_OPTIONS", "detect_leaks=0:quarantine_size_mb=1").run();
    EXPECT_EQ(game.status(), 0);
    const std::vector<double> clocks = numbersAfter(game.log(), "clock "), memory = numbersAfter(game.log(), "memory ");
    ASSERT_EQ(clocks.size(), 11u);
    EXPECT_THAT(clocks, testing::Each(testing::Lt(0.1)));
    EXPECT_LT(memory[10], memory[3] + 1000) << "KiB: " << testing::PrintToString(memory);
}

TEST(Restart, MayBeAskedForWhileTheScriptsStart) {
    GameRun game(R"(
        import __builtin__, C_object, C_sys

        def Start():
            C_object.CDisplayLinkDirector.GetInstance().StartAnimation()
            __builtin__.starts = getattr(__builtin__, 'starts', 0) + 1
            if starts < 3: C_sys.RestartGame()

        def Loop(time):
            print 'runs after', starts
            return 1
    )");
    game.run();
    EXPECT_THAT(game.log(), testing::HasSubstr("runs after 3\n"));
}

TEST(Restart, KeepsTheConfiguredFrameRate) {
    GameRun game(R"(
        import C_sys, os
        from C_object import *
        def Start():
            if 'RESTARTED' not in os.environ:
                os.environ['RESTARTED'] = 'yes'
                return C_sys.RestartGame()
            director = CDisplayLinkDirector.GetInstance()
            print 'frames a second: %.0f' % (1 / director.GetAnimationInterval())
            director.StartAnimation()
        def Loop(time):
            return True
    )");
    game.setting("FPS", "25").run();
    EXPECT_THAT(game.log(), testing::HasSubstr("frames a second: 25"));
}

TEST(Restart, ShowsTheNewGameAndLetsItsTimePassThoughTheOldOneWasHiddenAndFrozen) {
    GameRun game(R"(
        import C_sys, os
        from C_object import *
        isNew = 'RESTARTED' in os.environ

        def Start():
            global scene, layer
            scene, layer = CScene(), CLayerColor(0, 255 if isNew else 0, 0, 255)
            scene.AddChild(layer)
            layer.RunAction(CMoveTo(0.1, 0, 20))
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        def Loop(time):
            if time < 0.5: return
            if isNew:
                print 'moved to', layer.GetPos()
                return
            os.environ['RESTARTED'] = 'yes'
            director = CDisplayLinkDirector.GetInstance()
            director.SetNotRender(1)
            director.SetNotSwapBuffer(1)
            director.GetScheduler().SetTimeScale(0)
            C_sys.RestartGame()
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("moved to (0.0, 20.0)"));
    EXPECT_EQ(game.screen().at(100, 100), 0x00FF00u);
    game.stop();
}
