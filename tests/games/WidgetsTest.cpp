#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

using testing::HasSubstr;
using testing::Not;

/// The game around a script's `build()`: it says "ready", and "settled N" half a second after each `settle()`.
static std::string gameThatBuilds(const std::string& script) {
    return script + R"(
        from C_object import *
        waits = []
        def settle():
            waits.append(None)
            scene.RunAction(CSequence([CDelayTime(0.5), CCallFunc(say, 'settled', len(waits))]))
        def say(*words):
            print ' '.join(map(str, words))
        def Start():
            global scene
            scene = CScene()
            build()
            scene.RunAction(CSequence([CDelayTime(0.1), CCallFunc(say, 'ready')]))
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)
        def Loop(time):
            pass
    )";
}

TEST(Widgets, PagesFollowTheMouseSnapIntoPlaceAndShowOnlyInsideTheirLayer) {
    GameRun game(gameThatBuilds(R"(
        heard = []
        def ended():
            say(heard, layer.GetCurrentLayer())
            if layer.GetCurrentLayer() == 1:
                layer.AddLayer(pages[1])
                settle()
        def build():
            global layer, pages
            pages = [CLayerColor(*color + (255, 240, 160)) for color in (255, 0, 0), (0, 255, 0), (0, 0, 255)]
            layer = CScrollLayer()
            say('refused', layer.InitWithLayers([pages[0], None], 0), layer.InitWithLayers([1], 0))
            layer.InitWithLayers([pages[2], CLayer()], 0)
            layer.InitWithLayers([pages[0], pages[2]], 0)
            layer.InsertLayerAtIndex(pages[1], 3)
            layer.InsertLayerAtIndex(pages[1], 1)
            layer.SetPos(40, 40)
            say('pages', layer.GetChildrenCount(), layer.GetLayer(1) is pages[1], layer.GetLayer(3), layer.GetPos())
            layer.SetScrollSize(240, 160)
            layer.SetTouchArea(0, 0, 240, 160)
            layer.SetScrollStartCallback(lambda: heard.append('start'))
            layer.SetScrollStartCallback(7)
            layer.SetScrollEndCallback(ended)
            scene.AddChild(layer)
    )"));
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    EXPECT_EQ(game.screen().at(160, 100), 0xFF0000u);
    game.moveMouse(270, 100);
    game.pressMouse();
    for (const int x : {230, 100}) game.moveMouse(x, 100);
    game.releaseMouse();
    ASSERT_TRUE(game.waitFor("settled 1"));
    const Picture screen = game.screen();
    EXPECT_EQ(screen.count(0xFF0000) + screen.count(0x0000FF), 0);
    EXPECT_EQ(screen.at(41, 41), 0x00FF00u);
    EXPECT_EQ(screen.at(144, 180), 0x969696u);
    EXPECT_EQ(screen.at(160, 180), 0xFFFFFFu);
    for (const char* line : {"refused 0 0", "pages 3 True None (40.0, 40.0)", "['start', 'start'] 1",
                             "Can't call SetScrollStartCallback!!", "child already added"}) {
        EXPECT_THAT(game.log(), HasSubstr(line));
    }
    game.stop();
}

TEST(Widgets, APasswordIsTypedShownAsDotsAndNeverLogged) {
    GameRun game(gameThatBuilds(R"(
        class Delegate(object):
            def OnEditReturn(self, field):
                say('return', field.GetString() == 's3' + 'cret!', field.GetFocus())
            def OnEditDetach(self, field, reason):
                say('detach', reason, len(field.GetString()), field.GetFocus(), field.GetChildren())
                settle()
        class Destroyer(object):
            def OnEditChanged(self, field):
                field.Destroy()
                settle()
        def build():
            global fields, delegates
            fields = [CEditText('password', 'DejaVu Sans', 20, 200, 30), CEditText('', 'DejaVu Sans', 20, 200, 30, useLabelSprite=0)]
            delegates = [Delegate(), Destroyer()]
            for y, field, delegate in zip((190, 20), fields, delegates):
                field.SetPos(20, y)
                field.SetDelegate(delegate)
                scene.AddChild(field)
            fields[0].SetColor(255, 0, 0)
            fields[0].SetPassword(1)
            fields[0].SetLimit(6)
            try: fields[0].SetDelegate(5)
            except TypeError: say('no delegate')
            alone = CEditText('', 'DejaVu Sans', 20, 200, 30)
            alone.SetFocus(1)
            say('alone', alone.GetFocus())
    )"));
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    EXPECT_EQ(game.screen().count(0xFF0000), 0) << "the prompt is faint";
    game.click(100, 35);
    game.type("s3cret!");
    game.key("Return");
    ASSERT_TRUE(game.waitFor("settled 1"));
    const Picture screen = game.screen();
    int dots = 0;
    for (int x = 1; x < screen.width; ++x) dots += screen.at(x, 37) == 0xFF0000 && screen.at(x - 1, 37) != 0xFF0000;
    EXPECT_EQ(dots, 6);
    EXPECT_EQ(screen.at(200, 205), 0xFFFFFFu);

    game.click(100, 205);
    game.type("x");
    ASSERT_TRUE(game.waitFor("settled 2"));
    EXPECT_EQ(game.screen().at(200, 205), 0u) << "a destroyed field leaves no view";
    EXPECT_THAT(game.log(), testing::ContainsRegex(
                                "no delegate.*before it is in a scene.*alone 0.*return True 1.*detach 1 6 0 \\(\\)"));
    EXPECT_THAT(game.log(), Not(HasSubstr("s3cret")));
    game.stop();
}

TEST(Widgets, ALineOpenedByAKeyGoesOnAtItsCursorAndCanBeEmptiedAfterReturn) {
    GameRun game(gameThatBuilds(R"(
        class Delegate(object):
            def OnEditReturn(self, field):
                say('says', repr(field.GetString()))
                field.SetString('')
        def onKey(event, pressed, code):
            if pressed and code == 164: line.SetFocus(1)
        def build():
            global line, delegate
            line, delegate = CEditText('', 'DejaVu Sans', 20, 200, 30), Delegate()
            line.SetDelegate(delegate)
            scene.AddChild(line)
            CDisplayLinkDirector.GetInstance().AddEventListenerWithFixPriority(CEventListener(3, onKey), 1)
    )"));
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    for (const char* key : {"Return", "a", "c", "Left", "Tab", "Return", "b", "Return", "Return", "d", "Return"}) {
        game.key(key);
    }
    ASSERT_TRUE(game.waitFor("says 'd'"));
    EXPECT_THAT(game.log(), HasSubstr("says 'abc'"));
    game.stop();
}

TEST(Widgets, ALabelTakesTypedTextAndAsksItsDelegate) {
    GameRun game(gameThatBuilds(R"(
        class Delegate(object):
            def OnInsertText(self, field, text, length):
                return text == 'x'
            def OnDeleteBackward(self, field, text, length):
                say('deletes', repr(text), length)
            def OnDeleteBackwardNotify(self, field):
                field.SetString('a\xe4\xbd\xa0')
            def OnDetachWithIME(self, field):
                say('typed', repr(field.GetString()), field.GetCharCount())
                settle()
        def build():
            global field
            field = CTextFieldTTF('name', '/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf', 30)
            field.SetTextColor(0, 255, 0, 255)
            field.SetPos(100, 100)
            field.SetDelegate(Delegate())
            field.SetSupportEnterChar(1)
            scene.AddChild(field)
            say('attached', field.AttachWithIME(), repr(field.GetString()))
    )"));
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture cursor = game.screen();
    EXPECT_GT(cursor.count(0x00FF00), 20);
    EXPECT_EQ(cursor.count(0xFFFFFF), 0) << "it has the text's colour";
    for (int i = 0; i < 2; ++i) game.key("BackSpace");
    game.type("bxc");
    game.key("Return");
    ASSERT_TRUE(game.waitFor("settled 1"));
    EXPECT_GT(game.screen().count(0x00FF00), 50);
    for (const char* line : {"attached 1 ''", "deletes '\\xe4\\xbd\\xa0' 3", "typed 'abc\\n' 4"}) {
        EXPECT_THAT(game.log(), HasSubstr(line));
    }
    game.stop();
}

TEST(Widgets, TheEditingViewFollowsAChangeOfResolution) {
    GameRun game(gameThatBuilds(R"(
        def halve():
            CDisplayLinkDirector.GetInstance().GetOpenGLView().SetDesignResolutionSize(640, 480, 2)
            settle()
        def build():
            global field
            field = CEditText('', 'DejaVu Sans', 20, 100, 40, useLabelSprite=0)
            field.SetPos(200, 160)
            scene.AddChild(field)
            scene.RunAction(CSequence([CDelayTime(0.2), CCallFunc(halve)]))
    )"));
    game.start();
    ASSERT_TRUE(game.waitFor("settled 1"));
    const Picture screen = game.screen();
    game.stop();
    EXPECT_EQ(screen.at(125, 150), 0xFFFFFFu);
    EXPECT_EQ(screen.at(250, 60), 0u);
}
