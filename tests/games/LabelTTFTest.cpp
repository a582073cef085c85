#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

using testing::HasSubstr;

TEST(SystemTexts, AreWrappedAndColoured) {
    GameRun game(R"(
        # -*- coding: utf-8 -*-
        from C_object import *
        kept = []

        def show(text, x, y, font='DejaVuSans.ttf', **more):
            label = CLabelTTF(text, font, 20, **more)
            label.SetAnchorPoint(0, 0)
            label.SetPos(x, y)
            scene.AddChild(label)
            kept.append(label)
            return label

        def Start():
            global scene
            scene = CScene()
            wrapped = show('你好 world', 10, 100, 'wqy-microhei.ttc', w=80)
            one = show('你好 world', 10, 300, 'wqy-microhei.ttc')
            print 'lines', round(wrapped.GetContentSize()[1] / one.GetContentSize()[1])
            show('red', 10, 20).SetColor(255, 0, 0)
            stroked = show('stroke', 100, 20)
            stroked.SetStroke(3, 0, 255, 0)
            shadowed = show('shadow', 200, 20)
            shadowed.EnableShadow(3, -3, 255, 0, 0, 255)
            shadowed.EnableUnderline(True)
            shadowed.SetString('')
            print 'empty', shadowed.GetContentSize(), shadowed.GetTexture()
            shadowed.SetString('\n')
            print 'blank', shadowed.GetContentSize(), shadowed.GetResState()
            shadowed.SetString('shadow')
            print 'children', shadowed.GetChildrenCount(), len(shadowed.GetChildren())
            shadowed.RemoveAllChildrenWithCleanup(True)
            try:
                CLabelTTF('no font')
            except Exception as error:
                print 'refused', error
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        frames = []

        def Loop(time):
            frames.append(time)
            if len(frames) == 5:
                print 'ready'
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    game.stop();
    EXPECT_GT(picture.count(0xFF0000), 30);
    EXPECT_GT(picture.count(0x00FF00), 100);
    EXPECT_GT(picture.count(0x0000FF), 50);
    EXPECT_THAT(game.log(), HasSubstr("lines 2.0"));
    EXPECT_THAT(game.log(), HasSubstr("empty (0.0, 0.0) None"));
    EXPECT_THAT(game.log(), HasSubstr("blank (0.0, 0.0) 2"));
    EXPECT_THAT(game.log(), HasSubstr("children 0 0"));
    EXPECT_THAT(game.log(), HasSubstr("refused CLabelTTF"));
}

TEST(SystemTexts, TellWhenAWorkerHasDrawnThem) {
    GameRun game(R"(
        from C_object import *

        frames = []

        class Text(CLabelTTF):
            def OnAsyncDone(self, argument):
                frames.append(0)
                print 'done', argument, self.GetString(), self.GetContentSize()[0] > 10

        def Start():
            global label
            scene = CScene()
            label = Text('first', 'DejaVuSans.ttf', 20)
            label.EnableAsync(True, 7)
            print 'at once', label.GetContentSize()
            scene.AddChild(label)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        def Loop(time):
            label.SetPos(100 + time, 100)
            if frames:
                frames[-1] += 1
            if frames == [20]:
                label.SetString('second')
            return len(frames) > 1 and frames[-1] > 20
    )");
    game.run();
    EXPECT_THAT(game.log(), HasSubstr("at once (0.0, 0.0)\n"));
    EXPECT_THAT(game.log(), HasSubstr("done 7 first True\ndone 7 second True\n"));
    EXPECT_EQ(game.status(), 0);
}
