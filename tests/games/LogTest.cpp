#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"
#include "support/files.h"

using testing::HasSubstr;

TEST(Log, HoldsTheErrorsOfScripts) {
    GameRun game(R"(
        import C_object

        def Start():
            C_object.CDisplayLinkDirector.GetInstance().StartAnimation()
            unknown

        def Loop(time):
            return time > 0.1
    )");
    game.resource("Resources/any.txt", "").run();
    const std::string text = readFile(game.resources() + "Resources/EngineLog.txt");
    EXPECT_THAT(text, HasSubstr("name 'unknown' is not defined"));
}
