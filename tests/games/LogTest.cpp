#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "support/GameRun.h"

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
    std::ifstream file(game.resources() + "Resources/EngineLog.txt");
    const std::string text(std::istreambuf_iterator<char>(file), {});
    EXPECT_THAT(text, HasSubstr("name 'unknown' is not defined"));
}
