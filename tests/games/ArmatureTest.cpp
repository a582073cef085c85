#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"
#include "support/armatureFiles.h"

using testing::HasSubstr;

static const std::string prelude = R"(
        from C_object import *
        manager = CArmatureDataManager.GetInstance()

        def Start():
            global scene
            scene = CScene()
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)
            begin()

        def hero(file='hero.json', y=100):
            manager.AddArmatureXmlFileInfo('sheet.png', 'sheet.plist', file)
            figure = CArmature('hero')
            manager.RemoveArmatureFileInfo(file)
            figure.SetPos(100, y)
            scene.AddChild(figure)
            return figure
)";

static void addFiles(GameRun& game) {
    for (const std::string extension : {".json", ".xml", ".csb", ".c2b"}) {
        game.resource("Resources/hero" + extension, armatureFile(heroJson, extension));
    }
    game.resource("Resources/sheet.plist", sheetOfOneFrame("body.png"));
    game.resource("Resources/sheet.png", Picture{8, 8, std::vector<uint32_t>(64, 0xFF0000)}.png());
}

TEST(Armatures, LookTheSameFromEveryFormatAndCarryWhatAScriptGivesThem) {
    GameRun game(prelude + R"(
        def begin():
            global figures, sword
            figures = [hero('hero.' + kind, 20 + 30 * i) for i, kind in enumerate(['json', 'xml', 'csb', 'c2b', 'json'])]
            for figure in figures:
                figure.PlayAnimation('walk')
                figure.GoToFrameIndexAndPause(6)
            print 'at', [int(round(figure.GetBone('body').GetPos()[0])) for figure in figures]
            sword = CSprite.CreateWithFile('sheet.png')
            sword.SetScale(2)
            figures[4].GetBone('body').AddDisplay(sword, 0)

        frames = 0
        def Loop(time):
            global frames
            frames += 1
            if frames == 10:
                print 'hit', figures[0].GetBoneAtPoint(141, 21).GetName(), figures[0].GetBoneAtPoint(100, 20),
                print figures[4].GetBoneAtPoint(146, 146).GetName()
                print 'ready'
    )");
    addFiles(game);
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    game.stop();
    EXPECT_THAT(game.log(), HasSubstr("at [40, 40, 40, 40, 40]"));
    EXPECT_THAT(game.log(), HasSubstr("hit body None body"));
    for (int i = 0; i < 5; ++i) EXPECT_EQ(picture.at(141, 239 - 21 - 30 * i), 0xFF0000) << i;
    EXPECT_EQ(picture.count(0xFF0000), 4 * 64 + 256);
}

TEST(Armatures, TellTheirEventsInOrderAndPlayOnWithoutTheirManager) {
    GameRun game(prelude + R"(
        heard = []
        def begin():
            global figure
            figure = hero()
            figure.SetAnimationEventCallFunc(lambda armature, kind, name: heard.append((kind, name)))
            figure.SetFrameEventCallFunc(lambda bone, name, origin, now: heard.append((name, origin)))
            figure.PlayAnimation('walk')
            for i in range(50):
                manager.AddArmatureFileInfoAsync('hero.xml', lambda *_: heard.append('loaded'), i)
            CArmatureDataManager.Destroy()
            heard[:] = [event for event in heard if event != 'loaded']

        def Loop(time):
            if len(heard) < 5: return False
            print heard[:5]
            return True
    )");
    addFiles(game);
    EXPECT_EQ(game.run().status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("[(0, 'walk'), ('step', 15), (2, 'walk'), ('step', 15), (2, 'walk')]"));
}

TEST(Armatures, SurviveTheirCallbacksAndRings) {
    GameRun game(prelude + R"(
        done, figures, kept = set(), [], []
        deeds = [lambda a: a.InitWithName('nobody'), lambda a: a.RemoveBone(a.GetBone('body'), 1),
                 lambda a: a.Destroy(), lambda a: a.RemoveAllChildrenWithCleanup(), lambda a: a.GetBone('body').InitWithName('x'),
                 lambda a: a.PlayAnimationWithNamesList(['no', 'walk'], 0, 1)]

        def begin():
            for deed in deeds:
                figure = hero()
                def step(bone, name, origin, now, figure=figure, deed=deed):
                    if deed in done: return
                    kept.append((bone, bone.GetDisplayRenderNode()))
                    deed(figure)
                    done.add(deed)
                figure.SetFrameEventCallFunc(step)
                figure.PlayAnimation('walk')
                figures.append(figure)
            outer, inner = hero(), CArmature()
            bone = CBone('hand')
            inner.AddBone(bone, '')
            outer.GetBone('body').AddDisplay(inner, 0)
            bone.AddDisplay(outer, 0)
            outer.AddBone(bone, '')
            figures.extend([outer, inner, bone])
            print 'ring', bone.GetDisplayWithIndex(0), bone.GetDisplayWithIndex(7)
            nobody = CArmature('nobody')
            print 'nobody', nobody.PlayAnimation('walk'), nobody.GetAnimationsCount(), nobody.GetAnimFrameCountByIndex(0)

        frames = 0
        def Loop(time):
            global frames
            frames += len(done) == len(deeds)
            if frames == 3:
                scene.RemoveAllChildrenWithCleanup()
                del figures[:]
            if frames < 6: return False
            print 'kept', len([(bone.CheckPointIsInBoneRecursively(0, 0), skin.GetPos()) for bone, skin in kept])
            return True
    )");
    addFiles(game);
    EXPECT_EQ(game.run().status(), 0);
    for (const char* line : {"ring None None", "is in an armature already", "nobody 0 0 -1", "kept 6"}) {
        EXPECT_THAT(game.log(), HasSubstr(line));
    }
}
