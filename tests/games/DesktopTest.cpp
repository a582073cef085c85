#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <functional>
#include <thread>

#include "support/GameRun.h"

using namespace std::chrono_literals;
using testing::HasSubstr;
using testing::Not;

// The game among the programs of a player's desktop.

/// Prints each text that the field has, and the keys that reach the game.
static const char* const fieldGame = R"(
    from C_object import *

    class Delegate(object):
        def OnEditChanged(self, field): print 'text', repr(field.GetString())
        def OnEditReturn(self, field): print 'sent'

    def OnKey(event, pressed, code):
        if pressed: print 'key', code

    def Start():
        global scene, fields, delegate
        scene = CScene()
        delegate = Delegate()
        fields = [CEditText('', 'DejaVu Sans', 20, 200, 30) for _ in range(2)]
        for field, y in zip(fields, (150, 50)):
            field.SetPos(50, y)
            field.SetDelegate(delegate)
            field.SetString('Abcd')
            scene.AddChild(field)
        fields[0].SetFocus(1)
        director = CDisplayLinkDirector.GetInstance()
        director.AddEventListenerWithFixPriority(CEventListener(3, OnKey), 1)
        director.RunWithScene(scene)

    def Loop(time):
        if time > 0.2 and not Loop.ready: print 'ready'
        Loop.ready = time > 0.2
    Loop.ready = False
)";

namespace {

/// A player who writes Chinese by its sound.
class ChinesePlayer : public GameRun {
public:
    ChinesePlayer() : GameRun(fieldGame) { environment("XMODIFIERS", "@im=ibus"); }

    bool startInputMethod() {
        return startBeside({"dbus-run-session", "--", "ibus-daemon", "--xim", "--panel=disable"}) &&
               soon([&] { return isRunning(); }) && soon([&] {
                   return runBeside({"sh", "-c", "ibus engine libpinyin; ibus engine | grep -q libpinyin"});
               });
    }
    /// Keys that are typed until it has really gone may go with it.
    bool killInputMethod() {
        stopBeside();
        return soon([&] { return !isRunning(); });
    }

private:
    bool isRunning() const { return isSelectionOwned("@server=ibus"); }
    static bool soon(const std::function<bool()>& isTrue) {
        for (int i = 0; i < 200; ++i) {
            if (isTrue()) return true;
            std::this_thread::sleep_for(50ms);
        }
        return false;
    }
};

}  // namespace

TEST(Desktop, ChineseIsComposedBesideTheTextAndOutlivesItsInputMethod) {
    ChinesePlayer game;
    if (!game.startInputMethod()) GTEST_SKIP() << "needs Debian's ibus and ibus-libpinyin";
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    game.type("nihap");
    game.key("BackSpace");
    game.type("o ");
    // What the player has mended was never in the text.
    EXPECT_TRUE(game.waitFor("text 'Abcd\\xe4\\xbd\\xa0\\xe5\\xa5\\xbd'"));
    game.type("ma");
    game.key("Escape");

    // A click into the other field ends the composing.
    game.type("ni");
    game.click(150, 175);
    game.type("nihao ");
    EXPECT_TRUE(game.waitFor("text 'Abcd\\xe4\\xbd\\xa0\\xe5\\xa5\\xbd'", 2));
    EXPECT_THAT(game.log(), Not(HasSubstr("key")));

    ASSERT_TRUE(game.killInputMethod());
    game.type("xy");
    EXPECT_TRUE(game.waitFor("\\xbdxy'"));
    ASSERT_TRUE(game.startInputMethod());
    game.type("nihao ");
    EXPECT_TRUE(game.waitFor("\\xbdxy\\xe4\\xbd\\xa0\\xe5\\xa5\\xbd'"));
    game.stop();
}

TEST(Desktop, AnInputMethodMayEndAtAnyKey) {
    ChinesePlayer game;
    if (!game.startInputMethod()) GTEST_SKIP() << "needs Debian's ibus and ibus-libpinyin";
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    std::thread typing([&] { game.type("ma ma ma ma ma ma ma ma ma ma ma ma ma ma "); });
    std::this_thread::sleep_for(400ms);
    EXPECT_TRUE(game.killInputMethod());
    typing.join();
    game.type("xy");
    EXPECT_TRUE(game.waitFor("xy'"));
    game.stop();
}

TEST(Desktop, ShortcutsGoByTheLettersOfThePlayersKeyboard) {
    GameRun game(fieldGame);
    ASSERT_TRUE(game.runBeside({"setxkbmap", "fr"}));
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    game.key("ctrl+a");
    game.type("x");
    EXPECT_TRUE(game.waitFor("text 'x'"));
    game.stop();
}

TEST(Desktop, ADeadWindowManagerLeavesTheGameAlone) {
    GameRun game(R"(
        import C_object
        def Start(): C_object.CDisplayLinkDirector.GetInstance().StartAnimation()
        def Loop(time): return 1
    )");
    game.markDeadWindowManager();
    game.run();
    EXPECT_EQ(game.status(), 0);
}
