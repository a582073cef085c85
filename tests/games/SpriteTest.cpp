#include <gtest/gtest.h>

#include <fstream>
#include <iterator>

#include "support/GameRun.h"
#include "support/tempFolder.h"

/// 64 x 32 pixels, the left half red, the right half blue; the top left corner is white.
static std::string redAndBlue() {
    Picture picture{64, 32, std::vector<uint32_t>(64 * 32)};
    for (int i = 0; i < 64 * 32; ++i) picture.pixels[i] = i % 64 < 32 ? 0xFF0000 : 0x0000FF;
    for (int i = 0; i < 8 * 64; ++i) {
        if (i % 64 < 8) picture.pixels[i] = 0xFFFFFF;
    }
    const std::string file = tempFolder() + "/redAndBlue.png";
    picture.writePng(file);
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

TEST(Sprites, ShowAPictureTheRightWayRound) {
    GameRun game(R"(
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()
        kept = []

        def show(sprite, x, y):
            sprite.SetPos(x, y)
            scene.AddChild(sprite)
            kept.append(sprite)
            return sprite

        def Start():
            global scene
            scene = CScene()
            show(CSprite.CreateWithFile('a.png'), 50, 200)
            show(CSprite.CreateWithFile('a.png'), 150, 200).SetFlippedX(1)
            show(CSprite.CreateWithFile('a.png', x=32, width=32, height=32), 250, 200)
            turned = show(CSprite.CreateWithFile('a.png'), 50, 100)
            turned.SetRotation(90)
            turned.SetFlippedY(1)
            show(CSprite.CreateWithFile('a.png'), 150, 100).SetScale(0.5)
            director.RunWithScene(scene)

        def Loop(time):
            if time > 0.3:
                print 'ready'
    )");
    game.resource("Resources/a.png", redAndBlue());
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    const auto at = [&](int x, int y) { return picture.at(x, 239 - y); };
    EXPECT_EQ(at(20, 213), 0xFFFFFF);
    EXPECT_EQ(at(20, 187), 0xFF0000);
    EXPECT_EQ(at(80, 213), 0x0000FF);
    EXPECT_EQ(at(180, 213), 0xFFFFFF);
    EXPECT_EQ(at(120, 213), 0x0000FF);
    EXPECT_EQ(at(250, 200), 0x0000FF);
    EXPECT_EQ(at(230, 200), 0x000000);
    EXPECT_EQ(at(36, 130), 0xFFFFFF) << "the lower left corner after the flip, turned clockwise";
    EXPECT_EQ(at(50, 72), 0x0000FF);
    EXPECT_EQ(at(136, 106), 0xFFFFFF);
    EXPECT_EQ(at(170, 100), 0x000000);
    game.stop();
}
