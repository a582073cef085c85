#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

using testing::HasSubstr;

/// Four cells of 10 x 10 pixels, two in a row.
static std::string colouredCells() {
    static constexpr uint32_t colours[] = {0xFF0000, 0x00FF00, 0x0000FF, 0xFFFFFF};
    Picture picture{20, 20, {}};
    for (int i = 0; i < 400; ++i) picture.pixels.push_back(colours[i % 20 / 10 + i / 200 * 2]);
    return picture.png();
}

static std::string characterMap(int itemSize) {
    return R"(<?xml version="1.0"?><plist version="1.0"><dict>
        <key>textureFilename</key><string>cells.png</string>
        <key>itemWidth</key><integer>)" +
           std::to_string(itemSize) + "</integer><key>itemHeight</key><integer>" + std::to_string(itemSize) +
           "</integer><key>firstChar</key><integer>48</integer></dict></plist>";
}

TEST(CharacterMaps, ShowACellForEachByte) {
    GameRun game(R"(
        from C_object import *
        kept = []

        def Start():
            scene = CScene()
            for text, y in ('long before', 100), ('01/23', 50):
                kept.append(CLabelAtlas(text, 'fonts/map.plist'))
                kept[-1].SetPos(20, y)
                scene.AddChild(kept[-1])
            kept[0].SetString('3210')
            kept[0].SetColor(0, 255, 0)
            print kept[0].GetContentSize(), kept[0].GetDescription()
            bad = CLabelAtlas('0', 'fonts/bad.plist')
            bad.SetString('01')
            scene.AddChild(bad)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        frames = []

        def Loop(time):
            frames.append(time)
            if len(frames) == 5:
                print 'ready'
    )");
    game.resource("Resources/fonts/cells.png", colouredCells());
    game.resource("Resources/fonts/map.plist", characterMap(10));
    game.resource("Resources/fonts/bad.plist", characterMap(0));
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    game.stop();
    const auto colours = [&](int y) {
        std::vector<uint32_t> line;
        for (int x = 25; x < 80; x += 10) line.push_back(picture.at(x, 239 - y));
        return line;
    };
    using testing::ElementsAre;
    EXPECT_THAT(colours(55), ElementsAre(0xFF0000, 0x00FF00, 0, 0x0000FF, 0xFFFFFF, 0));
    EXPECT_THAT(colours(105), ElementsAre(0x00FF00, 0, 0x00FF00, 0, 0, 0)) << "in green light";
    EXPECT_THAT(game.log(), HasSubstr("(40.0, 10.0) <LabelAtlas | Tag = -1, Label = '3210'>"));
    EXPECT_THAT(game.log(), HasSubstr("bad.plist"));
}

TEST(Statistics, AreShownWhenAskedFor) {
    GameRun game(R"(
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()

        class Keys:
            framesAfter = None
            def OnKeyPressed(self, code):
                director.SetDisplayStats(False)
                self.framesAfter = 0
        keys = Keys()

        def Start():
            director.RunWithScene(CScene())
            director.SetDisplayStats(True)
            director.SetKeyPressedTarget(keys)

        def Loop(time):
            if time > 1 and keys.framesAfter is None: print 'shown'
            if keys.framesAfter is None: return
            keys.framesAfter += 1
            if keys.framesAfter == 5: print 'gone'
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("shown"));
    const Picture shown = game.screen();
    game.key("F1");
    ASSERT_TRUE(game.waitFor("gone"));
    const Picture gone = game.screen();
    game.stop();
    EXPECT_GT(shown.count(0xFFFFFF), 300);
    EXPECT_EQ(gone.count(0xFFFFFF), 0);
}
