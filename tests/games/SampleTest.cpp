#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

TEST(Sample, ClosesWhenThePlayerClosesIt) {
    GameRun game("");
    game.useSample().start();
    ASSERT_TRUE(game.waitFor("Running for 1 s"));
    game.pressCloseButton();
    game.finish();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), testing::Not(testing::HasSubstr("Error")));
}
