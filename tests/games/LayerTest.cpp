#include <gtest/gtest.h>

#include "support/GameRun.h"

TEST(Layers, ShowTheirColours) {
    GameRun game(R"(
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()

        def Start():
            global scene
            scene = CScene()
            square = CLayerColor(255, 0, 0, 255, 40, 40)
            square.SetPos(100, 100)
            square.Entrust()
            gradient = CLayerGradient(0, 255, 0, 255, 0, 0, 255, 255, vecX=1, vecY=0)
            gradient.ChangeWidthAndHeight(100, 20)
            gradient.Entrust()
            scene.AddChild(square)
            scene.AddChild(gradient)
            director.RunWithScene(scene)

        def Loop(time):
            if time > 0.3:
                print 'ready'
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    // The window is 320 x 240, and points count from its top left corner here.
    EXPECT_EQ(picture.at(101, 240 - 102), 0xFF0000);
    EXPECT_EQ(picture.at(138, 240 - 139), 0xFF0000);
    EXPECT_EQ(picture.at(142, 240 - 102), 0x000000);
    EXPECT_GT(picture.at(2, 235) >> 8 & 0xFF, 240u);
    EXPECT_GT(picture.at(97, 235) & 0xFF, 240u);
    game.stop();
}
