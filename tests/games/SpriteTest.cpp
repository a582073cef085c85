#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

/// 64 x 32 pixels, the left half red, the right half blue; the top left corner is white.
static std::string redAndBlue() {
    Picture picture{64, 32, std::vector<uint32_t>(64 * 32)};
    for (int i = 0; i < 64 * 32; ++i) picture.pixels[i] = i % 64 < 32 ? 0xFF0000 : 0x0000FF;
    for (int i = 0; i < 8 * 64; ++i) {
        if (i % 64 < 8) picture.pixels[i] = 0xFFFFFF;
    }
    return picture.png();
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

/// A sheet of one frame, the blue half of the picture above, with its keys for one of the formats.
static std::string sheet(int format, const std::string& frame) {
    return R"(<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple Computer//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0"><dict>
<key>frames</key><dict><key>b)" +
           std::to_string(format) + "</key><dict>" + frame + R"(</dict></dict>
<key>metadata</key><dict><key>format</key><integer>)" +
           std::to_string(format) + R"(</integer><key>size</key><string>{64,32}</string>
<key>textureFileName</key><string>a.png</string></dict></dict></plist>)";
}

TEST(Sprites, ShowFramesOfSheetsInAllFormats) {
    GameRun game(R"(
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()
        cache = CSpriteFrameCache.GetInstance()
        kept = []

        def show(sprite, x, y):
            sprite.SetPos(x, y)
            (batch if len(kept) % 2 else scene).AddChild(sprite)
            kept.append(sprite)

        def Start():
            global scene, batch
            scene = CScene()
            batch = CSpriteBatchNode('a.png')
            scene.AddChild(batch)
            cache.AddEmptyFrameIfNotExist('b3', 32, 32)
            early = CSprite.CreateWithSpriteFrameName('b3')
            for i in range(3):
                cache.AddSpriteFramesWithFile('sheet%d.plist' % i)
                show(CSprite.CreateWithSpriteFrameName('b%d' % i), 50 + 50 * i, 100)
            show(early, 200, 100)
            cache.AddSpriteFramesWithFileAsync('sheet3.plist', done, 7)
            director.RunWithScene(scene)

        def done(number):
            print 'done', number
            print CSprite.CreateWithSpriteFrameName('nobody'), cache.GetSpriteFrameByName('b1').GetRect()
            global ready
            ready = True

        ready = False
        frames = 0
        def Loop(time):
            global frames
            frames += ready
            if frames == 10:
                print 'ready'
    )");
    game.resource("Resources/a.png", redAndBlue());
    game.resource("Resources/sheet0.plist",
                  sheet(0, R"(<key>x</key><integer>32</integer><key>y</key><integer>0</integer>
        <key>width</key><integer>32</integer><key>height</key><integer>32</integer><key>offsetX</key><real>0</real>
        <key>offsetY</key><real>0</real><key>originalWidth</key><integer>32</integer>
        <key>originalHeight</key><integer>32</integer>)"));
    game.resource("Resources/sheet1.plist", sheet(1, R"(<key>frame</key><string>{{32,0},{32,32}}</string>
        <key>offset</key><string>{0,0}</string><key>sourceSize</key><string>{32,32}</string>)"));
    // Trimmed: the picture is the left half of a larger one.
    game.resource("Resources/sheet2.plist", sheet(2, R"(<key>frame</key><string>{{32,0},{16,32}}</string>
        <key>offset</key><string>{-8,0}</string><key>rotated</key><false/>
        <key>sourceSize</key><string>{32,32}</string>)"));
    game.resource("Resources/sheet3.plist", sheet(3, R"(<key>textureRect</key><string>{{32,0},{32,32}}</string>
        <key>spriteSize</key><string>{32,32}</string><key>spriteOffset</key><string>{0,0}</string>
        <key>spriteSourceSize</key><string>{32,32}</string><key>textureRotated</key><true/>)"));
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    EXPECT_THAT(game.log(), testing::ContainsRegex("done 7\n.*None \\(32.0, 0.0, 32.0, 32.0\\)"));
    const Picture picture = game.screen();
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(picture.at(50 + 50 * i - 10, 140), 0x0000FF) << i;
        EXPECT_EQ(picture.at(50 + 50 * i + 10, 140), i == 2 ? 0x000000u : 0x0000FFu) << i;
        EXPECT_EQ(picture.at(50 + 50 * i - 20, 140), 0x000000) << i;
    }
    game.stop();
}

TEST(Sprites, SayOnceThatTheirPictureHasComeOrWillNot) {
    GameRun game(R"(
        from C_object import *
        heard = []

        class Late(CSprite):
            def OnAsyncDone(self, *ignored):
                heard.append((self.GetResState(), self.GetContentSize()))

        def Start():
            global scene, sprites
            scene = CScene()
            sprites = [Late(), Late()]
            for sprite, name in zip(sprites, ['a.png', 'missing.png']):
                sprite.EnableAsync(1)
                sprite.InitWithFile(name)
                scene.AddChild(sprite)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        frames = 0
        def Loop(time):
            global frames
            frames += len(heard) >= 2
            if frames == 5 or time > 20:
                print sorted(heard)
                return 1
    )");
    game.resource("Resources/a.png", redAndBlue()).run();
    EXPECT_THAT(game.log(), testing::HasSubstr("[(2, (64.0, 32.0)), (3, (0.0, 0.0))]"));
}

TEST(Sprites, SheetsOnTheirWayAreDroppedByARestart) {
    GameRun game(R"(
        import C_sys
        from C_object import *
        cache = CSpriteFrameCache.GetInstance()

        def done(number):
            print 'done', number, len([cache])

        def Start():
            CDisplayLinkDirector.GetInstance().StartAnimation()

        def Loop(time):
            if C_sys.LoadUserData('started'):
                print 'frame', cache.GetSpriteFrameByName('b1')
                return 1
            C_sys.SaveUserData('started', 'yes')
            for i in range(300): cache.AddSpriteFramesWithFileAsync(['sheet.plist', 'missing.plist'][i % 2], done, i)
            C_sys.RestartGame()
    )");
    game.resource("Resources/a.png", redAndBlue()).resource("Resources/sheet.plist", sheet(1, "")).run();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), testing::HasSubstr("frame None"));
    EXPECT_THAT(game.log(), testing::Not(testing::HasSubstr("Error")));
}

TEST(Sprites, SayWhatIsMissingAndLeaveTheOthersAlone) {
    GameRun game(R"(
        from C_object import *
        cache = CSpriteFrameCache.GetInstance()

        def show(sprite, x):
            sprite.SetPos(x, 100)
            scene.AddChild(sprite)
            kept.append(sprite)

        def Start():
            global scene, kept
            scene, kept = CScene(), []
            timer = CProgressTimer()
            made = [timer.InitWithFile('nothing.png'), timer.InitWithFile('a.png')]
            for time in range(2):
                cache.AddSpriteFramesWithFile('nothing.plist')
                made.append(CSprite.CreateWithSpriteFrameName('typo.png'))
            print 'made', made

            white = CSprite()
            white.SetTextureRect(0, 0, 40, 40)
            show(white, 100)
            CSprite().GetTexture().InitWithData('', 0, 0, 2)

            show(CSprite.CreateWithFile('a.png'), 200)
            GL_LINEAR_MIPMAP_LINEAR, GL_LINEAR, GL_REPEAT = 0x2703, 0x2601, 0x2901
            kept[-1].GetTexture().SetTexParams(GL_LINEAR_MIPMAP_LINEAR, GL_LINEAR, GL_REPEAT, GL_REPEAT)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        def Loop(time):
            if time > 0.3: print 'ready'
    )");
    game.resource("Resources/a.png", redAndBlue()).start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    EXPECT_EQ(picture.at(100, 139), 0xFFFFFF);
    EXPECT_EQ(picture.at(210, 139), 0x0000FF);
    game.stop();
    EXPECT_THAT(game.log(), testing::ContainsRegex("nothing.plist.*typo.png.*made \\[0, 1, None, None\\].*"
                                                   "white texture.*a.png has no mipmaps"));
    EXPECT_THAT(game.log(), testing::Not(testing::ContainsRegex("typo.png.*typo.png"))) << "once is enough";
}
