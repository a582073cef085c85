#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "support/GameRun.h"

using testing::HasSubstr;

TEST(Labels, ShowTheirEffects) {
    GameRun game(R"(
        from C_object import *
        font = '/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf'
        labels = []

        def show(x, y):
            label = CLabel.CreateWithTTF('AV', font, 48)
            label.SetPos(x, y)
            scene.AddChild(label)
            labels.append(label)
            return label

        def Start():
            global scene
            scene = CScene()
            show(20, 140)
            show(120, 140).EnableOutline(255, 0, 0, 255, 3)
            show(220, 140).EnableShadow(0, 255, 0, 255, 4, -4)
            glowing = show(20, 40)
            glowing.EnableGlow(0, 0, 255, 255)
            underlined = show(120, 40)
            underlined.EnableUnderline(True)
            underlined.SetColor(255, 0, 255)
            small = CLabel.CreateWithTTF('AV', font, 12)
            print 4 * small.GetContentSize()[1] == labels[0].GetContentSize()[1]
            failed = CLabel.CreateWithTTF('a', 'none.ttf', 12), CLabel().InitWithBMFont('none.fnt', 'a')
            print failed
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        def Loop(time):
            if time > 0.5:
                print 'ready'
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    EXPECT_THAT(game.log(), HasSubstr("True\n"));
    EXPECT_THAT(game.log(), HasSubstr("(None, 0)"));
    const Picture picture = game.screen();
    // How many pixels of a label have just this colour.
    const auto count = [&](int left, int bottom, uint32_t color) {
        int found = 0;
        for (int y = bottom - 5; y < bottom + 60; ++y) {
            for (int x = left - 5; x < left + 85; ++x) found += picture.at(x, 239 - y) == color;
        }
        return found;
    };
    const int plain = count(20, 140, 0xFFFFFF);
    EXPECT_GT(plain, 200);
    EXPECT_NEAR(count(120, 140, 0xFFFFFF), plain, plain * 0.3);
    EXPECT_GT(count(120, 140, 0xFF0000), 200);
    EXPECT_GT(count(220, 140, 0x00FF00), 100);
    EXPECT_NEAR(count(20, 40, 0xFFFFFF), plain, plain * 0.3);
    EXPECT_GT(count(20, 40, 0x0000FF), 10);
    EXPECT_GT(count(120, 40, 0xFF00FF), plain + 200) << "letters and the line below them";
    game.stop();
}
