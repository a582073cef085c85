#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

using testing::HasSubstr;

TEST(Actions, MoveNodesOnTheScreen) {
    GameRun game(R"(
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()
        scene = CScene()
        layer = CLayerColor(255, 0, 0, 255, 40, 40)

        def arrived(name):
            print name, 'at', layer.GetPos()

        def Start():
            director.StartAnimation()
            director.RunWithScene(scene)
            scene.AddChild(layer)
            layer.SetPos(100, 100)
            layer.RunAction(CSequence([CMoveBy(.5, 300, 0), CDelayTime(.2), CCallFunc(arrived, 'layer')]))

        def Loop(time):
            return time > 20
    )");
    game.setting("WindowWidth", "640").setting("WindowHeight", "480").start();
    ASSERT_TRUE(game.waitFor("layer at (400.0, 100.0)"));
    Picture screen = game.screen();
    game.stop();
    // The layer's 40 x 40 points stand 100 above the lower edge.
    for (const auto& [x, y] : {std::pair(400, 379), {439, 340}}) EXPECT_EQ(screen.at(x, y), 0xFF0000) << x;
    for (const auto& [x, y] : {std::pair(399, 379), {440, 340}, {110, 370}}) EXPECT_EQ(screen.at(x, y), 0) << x;
}
