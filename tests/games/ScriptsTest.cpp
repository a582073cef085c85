#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

using testing::ContainsRegex;
using testing::HasSubstr;

TEST(Scripts, ErrorsAreToldAndTheGameGoesOn) {
    GameRun game(R"(
        # coding: utf-8
        import C_debug, C_object

        def tell(text):
            print 'told', len(text) > 50

        def Start():
            C_object.CDisplayLinkDirector.GetInstance().StartAnimation()
            C_debug.SetErrorCallback(tell)
            print 'start'
            unknown

        def Loop(time):
            if time > 0.2: return 1
            if time == 0: raise ValueError(u'第一')
    )");
    game.run();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), ContainsRegex("start\n.*\nFile '.*main.py', line 12 ,in 'Start'\n.*NameError'>: .*unknown"));
    EXPECT_THAT(game.log(), HasSubstr("ValueError'>: 第一\n"));
    EXPECT_THAT(game.log(), HasSubstr("told True\n"));
}
