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
            return add(label, x, y)

        def add(label, x, y):
            label.SetPos(x, y)
            label.SetColor(255, 0, 0)
            scene.AddChild(label)
            labels.append(label)
            return label

        def Start():
            global scene
            scene = CScene()
            show(20, 140)
            show(120, 140).EnableOutline(0, 255, 0, 255, 3)
            show(220, 140).EnableShadow(0, 255, 0, 255, 4, -4)
            glowing = show(20, 40)
            glowing.EnableGlow(0, 0, 255, 255)
            underlined = show(120, 40)
            underlined.EnableUnderline(True)
            underlined.SetColor(255, 0, 255)
            machines = add(CLabel(), 220, 40)
            machines.InitWithTextAndFont('AV', 'DejaVu Sans', 48)
            machines.EnableOutline(0, 255, 0, 255, 3)
            machines.EnableShadow(0, 0, 255, 255, 4, -4)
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
    const int plain = count(20, 140, 0xFF0000);
    EXPECT_GT(plain, 200);
    EXPECT_NEAR(count(120, 140, 0xFF0000), plain, plain * 0.3);
    EXPECT_GT(count(120, 140, 0x00FF00), 200);
    EXPECT_GT(count(220, 140, 0x00FF00), 100);
    EXPECT_NEAR(count(20, 40, 0xFF0000), plain, plain * 0.3);
    EXPECT_GT(count(20, 40, 0x0000FF), 10);
    EXPECT_GT(count(220, 40, 0xFF0000), 100) << "the machine's font";
    EXPECT_GT(count(220, 40, 0x00FF00), 50);
    EXPECT_GT(count(220, 40, 0x0000FF), 50);
    EXPECT_GT(count(120, 40, 0xFF00FF), plain + 200) << "letters and the line below them";
    game.stop();
}

/// Two letters, as blocks of 10 x 10 and 6 x 10 pixels.
static const char blockFont[] =
    "info face=\"Blocks\" size=12 bold=0\n"
    "common lineHeight=12 base=10 scaleW=32 scaleH=16 pages=1 packed=0\n"
    "page id=0 file=\"blocks.png\"\n"
    "char id=32 x=0 y=0 width=0 height=0 xoffset=0 yoffset=0 xadvance=8 page=0 chnl=0\n"
    "char id=97 x=1 y=1 width=10 height=10 xoffset=0 yoffset=1 xadvance=12 page=0 chnl=0\n"
    "char id=98 x=15 y=1 width=6 height=10 xoffset=0 yoffset=1 xadvance=8 page=0 chnl=0\n";

TEST(Labels, ThatHaveChangedAreAsNewOnes) {
    GameRun game(R"(
        from C_object import *
        font = '/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf'
        blocks = 'fonts/blocks.fnt'
        shown = []

        def show(label, x, y):
            label.SetPos(x, y)
            scene.AddChild(label)
            shown.append(label)
            return label

        def blockLabel(text='ab a', **more):
            label = CLabel()
            label.InitWithBMFont(blocks, text, **more)
            return label

        def red():
            label = CLabelBMFont('aba', blocks)
            label.SetColor(255, 0, 0)
            return label

        def aligned(alignment):
            label = CLabelBMFont('aba a', blocks)
            label.SetWidth(40)
            label.SetAlignment(alignment)
            return label

        def boxed(anchor):
            label = CLabelTTF('AVo', 'DejaVuSans.ttf', 16, w=51, h=25)
            label.SetAnchorPoint(anchor, anchor)
            return label

        # The label before, how it changes, and the new one it should look like.
        cases = [
            (CLabel.CreateWithTTF('AV', font, 20),
             lambda label: label.EnableGlow(255, 0, 0, 255) or label.InitWithBMFont(blocks, 'ab a'),
             blockLabel()),
            (CLabel.CreateWithTTF('AV', font, 20, w=15, h=15),
             lambda label: label.InitWithBMFont(blocks, 'ab a', align=2, width=30),
             blockLabel(align=2, width=30)),
            (blockLabel(width=20),
             lambda label: label.InitWithTTF('AV o', font, 20),
             CLabel.CreateWithTTF('AV o', font, 20)),
            (CLabel.CreateWithTTF('AVo', font, 20),
             lambda label: label.EnableGlow(9, 9, 9, 255) or label.EnableOutline(9, 9, 9, 255, 2) or label.DisableOutline(),
             CLabel.CreateWithTTF('AVo', font, 20)),
            (red(), lambda label: shown.append(label.GetChildByTag(1)), red()),
            (aligned(0), lambda label: label.SetAlignment(5), aligned(2)),
            (boxed(0.5), lambda label: label.SetPos(label.GetPos()[0] + 25, label.GetPos()[1] + 12), boxed(0)),
        ]

        def Start():
            global scene
            scene = CScene()
            for row, (old, change, new) in enumerate(cases):
                show(old, 40, 10 + row * 30)
                show(new, 200, 10 + row * 30)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        frames = []

        def Loop(time):
            frames.append(time)
            if len(frames) == 3:
                for old, change, new in cases:
                    change(old)
            if len(frames) == 6:
                print 'ready'
    )");
    game.resource("Resources/fonts/blocks.fnt", blockFont);
    game.resource("Resources/fonts/blocks.png", Picture{32, 16, std::vector<uint32_t>(32 * 16, 0xFFFFFF)}.png());
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    game.stop();
    for (int row = 0; row < 7; ++row) {
        int lit = 0, different = 0;
        for (int y = row * 30; y < row * 30 + 30; ++y) {
            for (int x = 0; x < 160; ++x) {
                lit += picture.at(x, 239 - y) != 0;
                different += picture.at(x, 239 - y) != picture.at(x + 160, 239 - y);
            }
        }
        EXPECT_GT(lit, 50) << row;
        EXPECT_EQ(different, 0) << row;
    }
}
