#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

using testing::HasSubstr;
using testing::Not;

TEST(Road, RunsTheScriptsUntilLoopAsksForTheEnd) {
    GameRun game(R"(
        import C_object

        def Start():
            print 'started'
            C_object.CDisplayLinkDirector.GetInstance().StartAnimation()

        frames = 0
        def Loop(time):
            global frames
            frames += 1
            if frames == 5: print 'fifth frame'
            return frames == 5
    )");
    game.run();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("started\n"));
    EXPECT_THAT(game.log(), HasSubstr("fifth frame\n"));
}

TEST(Road, ScriptsLieWhereTheSettingsSay) {
    GameRun game("print 'the wrong main'");
    game.setting("ScriptPath", "Contents\\Resources\\Other\\");
    game.resource("Other/init.py", "").resource("Other/main.py", "print 'the right main'\n1 / 0\n");
    game.start();
    EXPECT_TRUE(game.waitFor("ZeroDivisionError"));
    EXPECT_THAT(game.log(), HasSubstr("the right main"));
    EXPECT_THAT(game.log(), Not(HasSubstr("the wrong main")));
    game.stop();
}

TEST(Road, FailsWithAReasonWhenThereIsNoDisplay) {
    GameRun game("print 'never'");
    game.environment("DISPLAY", "").run();
    EXPECT_EQ(game.status(), 1);
    EXPECT_THAT(game.log(), HasSubstr("Error launch application: Can't create window\nMore info: \nX11: "));
}
