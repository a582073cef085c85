#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

using testing::ContainsRegex;
using testing::HasSubstr;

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
