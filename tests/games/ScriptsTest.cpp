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

TEST(Scripts, TextsKeepWhatWasPutIntoThem) {
    GameRun game(R"(
        import C_marshal, C_object

        def Start():
            C_object.CDisplayLinkDirector.GetInstance().StartAnimation()
            # Plain strings, until a game asks for more.
            before = ['%s has %d%%'.rplformat('Tom', 5), ', '.rpljoin(['x', 'y']), 'a'.rpladd('b'),
                      'a$b'.rplreplace('$b', 'c'), 'a$b'.xreplace('a', 'x', '$b', 'c')]
            print before, set(map(type, before))
            print C_marshal.loads('<$1@!,1@:Tom,>').packet()

            C_marshal.use_rplstr()
            r = '%s has %d%%'.rplformat('Tom', 5)
            print r, C_marshal.loads(C_marshal.dumps(r)), C_marshal.loads(C_marshal.dumps(r)).packet()

        def Loop(time):
            return 1
    )");
    game.run();
    EXPECT_THAT(game.log(), HasSubstr("['Tom has 5%', 'x, y', 'ab', 'ac', 'xc'] set([<type 'str'>])\nTom!\n"));
    EXPECT_THAT(game.log(), HasSubstr("Tom has 5% Tom has 5% ('$1@ has $2@%', {'1@': 'Tom', '2@': '5'})\n"));
}
