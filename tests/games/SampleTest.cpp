#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "support/GameRun.h"

using testing::HasSubstr;

TEST(Sample, IsPlayedWithKeysAndMouse) {
    GameRun game("");
    game.useSample().start();
    ASSERT_TRUE(game.waitFor("The title is shown"));
    game.key("Return");
    ASSERT_TRUE(game.waitFor("The hunt begins"));
    game.key("space");
    // The jar is dragged to and fro over the fire, where the fireflies gather.
    game.moveMouse(480, 520);
    game.pressMouse();
    for (int i = 0; i < 1000 && game.log().find("Caught") == std::string::npos; ++i) {
        game.moveMouse(130 + i * 17 % 220, 320 + i * 7 % 150);
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    game.releaseMouse();
    EXPECT_THAT(game.log(), HasSubstr("Caught 1"));
    game.key("Escape");
    EXPECT_TRUE(game.waitFor("in the jar"));
    game.pressCloseButton();
    game.finish();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), Not(HasSubstr("Error")));
}
