#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

using testing::HasSubstr;

TEST(Window, Opens) {
    GameRun game("");
    game.start();
    ASSERT_TRUE(game.waitFor("GLX"));
    for (int tries = 0; tries < 100 && game.screen().width == 0; ++tries) usleep(20000);
    EXPECT_EQ(game.screen().width, 960);
    game.stop();
}
