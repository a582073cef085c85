#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

TEST(Events, ReachTheScriptsThatTakeThem) {
    GameRun game(R"(
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()
        heard = []

        class Card(CLayerColor):
            def OnTouchBegan(self, touch, event):
                heard.append(self.GetTag())
                return True
            def OnTouchMoved(self, touch, event):
                heard.append('moved')
            def OnTouchEnded(self, touch, event):
                heard.append('ended')
                print heard

        def frameDrawn(event, data):
            heard.append('first')
            event.StopPropagation()
            director.RemoveEventListener(stopper)

        def secondDrawn(event, data):
            print 'second after', heard
            director.RemoveEventListener(second)

        def keyPressed(event, pressed, key):
            print 'key', pressed, key

        def Start():
            global scene, cards, stopper, second, keys
            scene = CScene()
            cards = [Card(255, 0, 0, 255, 100, 100), Card(0, 0, 255, 255, 100, 100)]
            for tag, card in enumerate(cards):
                card.SetPos(50 * tag, 50 * tag)
                card.SetTag(tag)
                card.SetTouchEnabled(True)
                scene.AddChild(card)
            director.RunWithScene(scene)
            stopper = CEventListener(8, frameDrawn, 'director_after_draw')
            second = CEventListener(8, secondDrawn, 'director_after_draw')
            keys = CEventListener(3, keyPressed)
            for priority, listener in enumerate((stopper, second, keys)):
                director.AddEventListenerWithFixPriority(listener, priority + 1)
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("second after ['first']"));
    game.moveMouse(75, 239 - 75);  // Both cards lie there.
    game.pressMouse();
    game.moveMouse(10, 10);
    game.releaseMouse();
    EXPECT_TRUE(game.waitFor("'ended']"));
    EXPECT_THAT(game.log(), ContainsRegex("\\['first', 1, ('moved', )+'ended'\\]")) << "only the upper card hears";
    game.key("a");
    EXPECT_TRUE(game.waitFor("key 0 124"));
    EXPECT_THAT(game.log(), HasSubstr("key 1 124"));
    game.stop();
}

TEST(Events, ListenersMayTakeAwayWhatIsBeingDelivered) {
    GameRun game(R"(
        import C_sys, posix
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()
        cards = []

        class Card(CLayerColor):
            def OnTouchBegan(self, touch, event):
                print 'card', self.GetTag(), 'of', len(cards)
                self.deed()
                return False

        class Farewell(object):
            def __init__(self, deed): self.deed = deed
            def __call__(self, *given): pass
            def __del__(self): self.deed()

        def endTheTouch():
            director.GetOpenGLView().SendSimulateTouchEvent(2, 0, 1, 1)

        def dropTwoCards():
            del cards[1:3]

        def dropListeners():
            while listeners: director.RemoveEventListener(listeners.pop())

        def dropTheScene():
            global scene
            node = CNode()
            scene.AddChild(node)
            node.CreatePyCommand(Farewell(lambda: scene.RemoveChild(node, True)), 100)
            node.Destroy()
            del cards[:]
            scene = CScene()
            director.ReplaceScene(scene)

        def mouse(event, kind, given):
            if kind == 2: print 'button up', given
            if kind == 4:
                print 'wheel', given
                open('restarted', 'w').close()
                C_sys.RestartGame()

        def Start():
            global scene, listeners
            scene = CScene()
            for tag, deed in enumerate((dropTheScene, None, dropTwoCards, dropListeners, endTheTouch)):
                cards.append(Card(255, 0, 0, 255, 100, 100))
                cards[-1].deed = deed
                cards[-1].SetTag(tag)
                cards[-1].SetTouchEnabled(True)
                scene.AddChild(cards[-1])
            director.RunWithScene(scene)
            listeners = [CEventListener(8, Farewell(lambda: director.DispatchCustomEvent('gone', None)), 'any')
                         for i in range(3)]
            for listener in listeners + [CEventListener(4, mouse)]:
                director.AddEventListenerWithFixPriority(listener, 1)

        frames = 0
        def Loop(time):
            global frames
            frames += 1
            if frames == 2: print 'ready again' if posix.access('restarted', 0) else 'ready'
            return 0
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    game.click(50, 200);
    ASSERT_TRUE(game.waitFor("button up [0, 50.0, 40.0]"));
    EXPECT_THAT(game.log(), ContainsRegex("card 4 of 5.*card 3 of 5.*card 2 of 5.*card 0 of 3"));
    game.click(50, 200, 4);
    ASSERT_TRUE(game.waitFor("wheel [-1, 50.0, 40.0, 0.0, -1.0]"));
    EXPECT_TRUE(game.waitFor("ready again"));
    game.stop();
    EXPECT_THAT(game.log(), Not(ContainsRegex("card 1|ERROR|Error")));
}
