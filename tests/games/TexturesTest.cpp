#include <gmock/gmock.h>

#include "support/GameRun.h"

using testing::HasSubstr;
using testing::Not;

TEST(Textures, LoadInTheBackgroundAndCallTheScript) {
    GameRun game(R"(
        from C_object import CDisplayLinkDirector, CTextureCache
        answers = []

        def OnTexture(texture, tag):
            answers.append((texture, tag))

        class Listener(object):
            def OnTexture(self, texture, tag):
                OnTexture(texture, tag)

        listener, dead = Listener(), Listener()

        def Start():
            global dead
            CDisplayLinkDirector.GetInstance().StartAnimation()
            cache = CTextureCache.GetInstance()
            cache.AddImageAsync('a.png', OnTexture, 7)
            cache.AddImageAsync('missing.png', OnTexture, 8)
            cache.AddImageAsync('a.png', dead.OnTexture, 9)
            cache.AddImageAsync('a.png', listener.OnTexture, 10)
            dead = None
            print 'answers in the same frame:', answers

        def Loop(time):
            if len(answers) < 3:
                return time > 20
            for texture, tag in answers:
                print 'answer', tag, type(texture), texture and texture.GetPixel(0, 0)
            cache = CTextureCache.GetInstance()
            cache.AddImageAsync('a.png', OnTexture, 11)
            print 'at once:', answers[-1] == (cache.GetTextureForKey('a.png'), 11)
            return True
    )");
    game.resource("Resources/a.png", Picture{2, 2, std::vector<uint32_t>(4, 0xFF8000)}.png());
    game.run();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("answers in the same frame: []\n"));
    EXPECT_THAT(game.log(), HasSubstr("answer 7 <type 'CTexture2D'> (255, 128, 0, 255)\n"
                                      "answer 8 <type 'NoneType'> None\n"
                                      "answer 10 <type 'CTexture2D'> (255, 128, 0, 255)\n"
                                      "at once: True\n"));
}

TEST(Textures, AnswerScripts) {
    GameRun game(R"(
        from C_object import *

        def Start():
            t = CTexture2D()
            print 'empty:', t.GetName(), t.GetContentSize()
            t.InitWithData('\xff\0\0\xff\0\0\xff\xff', 1, 2, 2)
            print 'filled:', t.GetContentSizeInPixels(), t.GetPixel(0, 0), t.GetPixel(0, 1)
            t.InitWithData('\0\xff', 1, 2, 2)
            print 'too short:', t.GetPixel(0, 0)

            cache = CTextureCache.GetInstance()
            print 'user texture:', cache.AddUserTexture(t, 'mine') is t, cache.GetTextureForKey('mine') is t
            small = cache.AddImage('a.png', pixelFormat=4, lowRes=1)
            print 'half size:', small.GetContentSize()
            print [cache.AddImage(file) for file in 'none.png', 'cut.png']

            grids = CTextureGridCache.GetInstance()
            grid = grids.AddTextureGrid('grid', 8, 4, 4, 4, 2)
            print 'cells:', grid.GetFreeGridPointsList(), grid.GetColumnsCount(), grid.GetRowsCount()
            frame = grids.AddSpriteFrameWithFileNameAndTextureGridName('a.png', 'grid')
            print 'same frame:', grids.AddSpriteFrameWithFileNameAndTextureGrid('a.png', grid) is frame
            print 'free cells:', grid.GetFreeGridPointCount()
            grids.AddTextureGrid('huge', 1, 2**31 - 1, 8, 2**30, 5)
            CDisplayLinkDirector.GetInstance().StartAnimation()

        def Loop(time):
            return True
    )");
    const std::string picture = Picture{4, 4, std::vector<uint32_t>(16, 0xFF8000)}.png();
    game.resource("Resources/a.png", picture).resource("Resources/cut.png", picture.substr(0, picture.size() / 2));
    game.run();
    const std::string log = game.log();
    EXPECT_THAT(log, HasSubstr("empty: 0 (0.0, 0.0)\n"
                               "filled: (1.0, 2.0) (255, 0, 0, 255) (0, 0, 255, 255)\n"
                               "InitWithData: 2 bytes make no texture of 1 x 2 pixels in format 2\n"
                               "\n"
                               "too short: (255, 0, 0, 255)\n"
                               "user texture: True True\n"
                               "half size: (2.0, 2.0)\n"
                               "Failed initWithImageFile name:none.png\n"
                               "\n"
                               "Failed initWithImageFile name:" +
                               game.resources() +
                               "Resources/cut.png\n"
                               "\n"
                               "[None, None]\n"
                               "cells: [(0, 0), (1, 0)] 2 1\n"
                               "same frame: True\n"
                               "free cells: 1\n"));
}

TEST(Textures, ComeLateToTheirSprites) {
    GameRun game(R"(
        from C_object import *
        scene, texture = CScene(), CTexture2D()
        avatar, forgotten = CSprite.CreateWithTexture(texture), CSprite()

        def Start():
            forgotten.EnableAsync(1)
            forgotten.InitWithFile('a.png')
            CTextureCache.GetInstance().RemoveTextureForKey('a.png')
            for sprite in avatar, forgotten: scene.AddChild(sprite)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        def Loop(time):
            if time > 0.1 and not texture.GetName(): texture.InitWithData('\xff' * 24, 3, 2, 2)
            sizes = avatar.GetContentSize(), forgotten.GetContentSize()
            if (0, 0) in sizes: return time > 20
            print 'sizes:', sizes
            return True
    )");
    game.resource("Resources/a.png", Picture{2, 2, std::vector<uint32_t>(4, 0xFF8000)}.png());
    game.run();
    EXPECT_THAT(game.log(), HasSubstr("sizes: ((3.0, 2.0), (2.0, 2.0))\n"));
}

TEST(Textures, DontCallScriptsThatHaveEnded) {
    GameRun game(R"(
        import C_sys
        from C_object import CDisplayLinkDirector, CTextureCache

        answers = []

        def OnTexture(texture, tag):
            answers.append(tag)

        def Start():
            CDisplayLinkDirector.GetInstance().StartAnimation()
            if C_sys.LoadUserData('started'): return
            C_sys.SaveUserData('started', 'yes')
            # Far more than the frames until the restart have time for.
            for i in range(200): CTextureCache.GetInstance().AddImageAsync('missing%d.png' % i, OnTexture, i)
            C_sys.RestartGame()

        def Loop(time):
            return time > 0.2
    )");
    game.run();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), Not(HasSubstr("Error")));
}

TEST(Textures, ACubeIsMadeOfSixFiles) {
    GameRun game(R"(
        from C_object import *

        def Start():
            faces = ['a.png'] * 6
            cube = CTextureCube(*faces, pixelFormat=6)
            print 'cube', cube.GetID() > 0, CShaderState().SetUniformTexture('u_Env', cube), hasattr(cube, 'GetPixel')
            print 'format afterwards', CTextureCache.GetInstance().AddImage('a.png').GetPixel(0, 0)
            empty = CTextureCube(*faces[:5] + ['missing.png'])
            print 'without a face', empty.GetID()
            try:
                CTextureCube(*faces[:5])
            except TypeError:
                print 'five are too few'
            CDisplayLinkDirector.GetInstance().RunWithScene(CScene())

        def Loop(time):
            return True
    )");
    game.resource("Resources/a.png", Picture{2, 2, std::vector<uint32_t>(4, 0xFF8000)}.png());
    game.run();
    EXPECT_EQ(game.status(), 0);
    for (const char* line : {"cube True None False\n", "format afterwards (255, 128, 0, 255)\n",
                             "Failed initWithImageFile name:missing.png", "without a face 0\n", "five are too few\n"}) {
        EXPECT_THAT(game.log(), HasSubstr(line));
    }
}
