#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

using testing::HasSubstr;
using testing::Not;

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
