#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

using testing::HasSubstr;

TEST(Sys, SwitchesGLInTheOrderOfDrawing) {
    GameRun game(R"(
        import C_sys
        from C_object import *
        GL_SCISSOR_TEST = 0x0C11
        GL_BLEND = 0x0BE2
        director = CDisplayLinkDirector.GetInstance()

        scene = CScene()
        layers = []

        def Start():
            director.StartAnimation()
            director.RunWithScene(scene)
            # Half transparent: what is drawn without blending shows its full colour.
            for order, x in ((0, 0), (20, 100), (40, 200)):
                layer = CLayerColor(255, 0, 0, 128, 100, 240)
                layer.SetPos(x, 0)
                layer.SetGlobalZ(order)
                scene.AddChild(layer)
                layers.append(layer)
            print 'GL', C_sys.getGLVersion(), C_sys.GetOpenGLErr()

        frames = 0
        def Loop(time):
            global frames
            frames += 1
            C_sys.glDisable(GL_BLEND, 10)
            C_sys.glEnable(GL_BLEND, globalZ=30)
            if frames == 5: print 'drawn'
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("drawn"));
    const Picture screen = game.screen();
    game.stop();
    EXPECT_THAT(game.log(), HasSubstr("GL "));
    EXPECT_NEAR(screen.at(50, 100) >> 16, 128, 2);
    EXPECT_EQ(screen.at(150, 100) >> 16, 255);
    EXPECT_NEAR(screen.at(250, 100) >> 16, 128, 2);
}

TEST(Sys, ShowsAQRCode) {
    GameRun game(R"(
        import C_sys
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()
        scene = CScene()
        refused = [C_sys.GenerateQRImage(text, size) for text, size in (('', 100), ('x' * 5000, 100), ('x', 0))]
        texture = C_sys.GenerateQRImage('hello', 210.9)
        print refused, repr(C_sys.ParseQRTexture(texture)), C_sys.ParseQRTexture(None)
        code = CSprite.CreateWithTexture(texture)

        def Start():
            director.StartAnimation()
            director.RunWithScene(scene)
            code.SetPos(160, 120)
            scene.AddChild(code)

        frames = 0
        def Loop(time):
            global frames
            frames += 1
            if frames == 5: print 'drawn'
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("drawn"));
    const Picture screen = game.screen();
    game.stop();
    EXPECT_THAT(game.log(), HasSubstr("[None, None, None] '' None\n"));
    // 21 modules of 10 points. A finder pattern in three corners: a ring, a gap, a square.
    for (const auto& [x, y] : {std::pair(60, 20), {260, 20}, {60, 220}, {90, 50}}) EXPECT_EQ(screen.at(x, y), 0) << x;
    EXPECT_EQ(screen.at(70, 30), 0xFFFFFF);
}
