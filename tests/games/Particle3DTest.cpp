#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"
#include "support/files.h"

using testing::HasSubstr;
using testing::Not;

static const std::string readyAfterTenFrames = R"(
        frames = 0
        def Loop(time):
            global frames
            frames += 1
            if frames == 10:
                print 'ready'
    )";

static void addDot(GameRun& game) {
    game.resource("Resources/fx/white.png", Picture{1, 1, {0xFFFFFF}}.png());
    game.resource("Resources/other/white.png", Picture{1, 1, {0x008000}}.png());
    game.resource(
        "Resources/fx/dot.material",
        "material white { technique { pass { scene_blend alpha_blend\n texture_unit { texture white.png } } } }");
    game.resource("Resources/fx/dot.ps", R"(
        system Demo {
          technique T {
            material white
            renderer Billboard {
            }
            emitter Point {
              emission_rate 1
              force_emission true
              velocity 0
              time_to_live 2
              colour 0 1 0 1
            }
          }
        })");
}

TEST(Particles3D, ShowAndTellOfTheirEnd) {
    GameRun game(R"(
        from C_object import *
        import C_extend, os
        systems = []

        def show(x, **options):
            system = CParticleSystem3D('fx/dot.ps', 'fx/dot.material', **options)
            system.SetPos(x, 120)
            scene.AddChild(system)
            system.StartSystem()
            systems.append(system)

        def finished(word):
            print 'finished', word, C_extend.GetEnabledParticle3DTotalNum()

        def Start():
            global scene
            print 'without a scene', C_extend.GetEnabledParticle3DTotalNum()
            scene = CScene()
            show(60)
            show(160, texturePath='other')
            show(260)
            systems[0].SetOnFinishTarget(finished, 'dot')
            systems[1].SetEmitterParam('', 'colour', 0, 1, value4=1)
            systems[2].SetEmitterParam('', 'colour', 1, 0, 0, 1)
            print 'missing %d' % CParticleSystem3D('fx/none.ps', 'fx/none.material').IsRepeat('')
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        frames = 0
        def Loop(time):
            global frames
            frames += 1
            if C_extend.GetEnabledParticle3DTotalNum() == 3 and frames < 1000:
                for system in systems:
                    system.PauseSystem()
                frames = 1000
            if frames == 1003:
                print 'ready'
            if frames > 1003 and os.path.exists('seen'):
                systems[0].ResumeSystem()
    )");
    addDot(game);
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    EXPECT_EQ(picture.at(60, 120), 0x00FF00);
    for (const uint32_t colour : {0x00FF00, 0x008000, 0xFF0000}) EXPECT_EQ(picture.count(colour), 50 * 50);

    writeFile(game.folder() + "seen", "");
    EXPECT_TRUE(game.waitFor("finished dot 2"));
    game.stop();
    EXPECT_THAT(game.log(), HasSubstr("without a scene None"));
    EXPECT_THAT(game.log(), HasSubstr("can't load the script fx/none.ps"));
    EXPECT_THAT(game.log(), HasSubstr("can't load the materials fx/none.material"));
    EXPECT_THAT(game.log(), HasSubstr("missing 0"));
    EXPECT_THAT(game.log(), Not(HasSubstr("Traceback")));
}

TEST(Particles3D, StayWithTheNodeThatCarriesThem) {
    GameRun game(R"(
        from C_object import *
        import C_extend
        director = CDisplayLinkDirector.GetInstance()

        def sprite():
            square = CSprite()
            square.InitWithFile('fx/white.png')
            square.SetScale(50)
            return square

        def particles():
            system = CParticleSystem3D('fx/local.ps', 'fx/dot.material')
            system.SetGlobalZ(1)
            system.StartSystem()
            return system

        def effect():
            square = CEffect3D('fx/square.gfx')
            square.SetGlobalZ(1)
            return square

        # Each shows a square of 50 points, at this height above the hero.
        followers = [(sprite, 0), (particles, 60), (effect, 120)]

        def look(texture):
            """Where the squares begin and end, of the picture that has just been drawn."""
            global pictures
            pictures += 1
            x = int(hero.GetPos()[0])
            for make, height in followers:
                y = 240 - int(hero.GetPos()[1]) - height
                seen = [texture.GetPixel(x + edge, y)[1] > 0 for edge in (-27, -23, 22, 26)]
                if seen != [False, True, True, False]:
                    print 'apart', make.__name__, 'in picture', pictures, 'at', x, seen

        def watched(frames):
            """Moves the hero by 6 points a frame, and looks at every picture."""
            shot = CScreenShot()
            for frame in range(frames):
                x = frame * 6 % 400
                hero.SetPos(60 + min(x, 400 - x), 60)
                shot.GetTextureWithCallFunc(CCallFunc(look))
                yield

        def play():
            while not C_extend.GetEnabledParticle3DTotalNum():
                yield
            for rate in 60, 100:
                director.SetAnimationInterval(1.0 / rate)
                for frame in watched(200): yield
                director.GetScheduler().SetTimeScale(0)
                for frame in watched(50): yield
                director.GetScheduler().SetTimeScale(1)
            director.ReplaceScene(CScene())
            yield
            yield
            director.ReplaceScene(scene)
            yield
            yield
            for frame in watched(50): yield
            yield

        def Start():
            global scene, hero, shown, pictures, steps
            scene, hero, pictures, steps = CScene(), CNode(), 0, play()
            shown = [make() for make, height in followers]
            for follower, (make, height) in zip(shown, followers):
                follower.SetPos(0, height)
                hero.AddChild(follower)
            hero.SetPos(60, 60)
            scene.AddChild(hero)
            director.RunWithScene(scene)

        def Loop(time):
            if next(steps, 'over') == 'over':
                print 'seen', pictures
                return True
    )");
    addDot(game);
    game.resource("Resources/rs/plain", "1 1 1 5 6 0 0 0 0 0 8");
    game.resource("Resources/fx/square.gfx", R"(
        6 1 box_acjhqx7 50 50 50 25 25 25
        1
        2 fx white 0 plain
        4 life_aq1rj7t 60000 60000 total_bvewy08 1 1 capacity_donbm6v 1 1 size_a5r8vdz 83 83
        0)");
    game.resource("Resources/fx/local.ps", R"(
        system Local {
          technique T {
            keep_local true
            material white
            renderer Billboard {
            }
            emitter Point {
              emission_rate 10
              velocity 0
              time_to_live 0.5
            }
          }
        })");
    game.run();
    EXPECT_THAT(game.log(), HasSubstr("seen 550"));
    EXPECT_THAT(game.log(), Not(HasSubstr("apart")));
}

TEST(Particles3D, GlowWhenAskedAndAreReadAnewAfterAPurge) {
    GameRun game(R"(
        from C_object import *
        import C_extend, os
        systems = []

        def show(x, glows):
            system = CParticleSystem3D('fx/dot.ps', 'fx/dot.material')
            system.SetPos(x, 120)
            system.SetPlaySpeed(0)
            system.EnableBloom(glows)
            scene.AddChild(system)
            system.StartSystem()
            systems.append(system)

        def Start():
            global scene
            scene = CScene()
            CGlobalEffectManager.GetInstance().EnableBloomEffect(radius=40, amount=2)
            show(60, True)
            path = os.environ['SCRIPT']
            red = open(path).read().replace('colour 0 1 0 1', 'colour 1 0 0 1')
            with open(path, 'w') as script:
                script.write(red)
            show(160, False)
            C_extend.Remove3DCacheData(rmParticle3DCache=1)
            show(260, False)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)
    )" + readyAfterTenFrames);
    addDot(game);
    game.environment("SCRIPT", game.resources() + "Resources/fx/dot.ps").start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    EXPECT_NE(picture.at(60, 92), 0x000000);
    EXPECT_EQ(picture.at(160, 92), 0x000000);
    EXPECT_EQ(picture.at(160, 120), 0x00FF00);
    EXPECT_EQ(picture.at(260, 120), 0xFF0000);
    game.stop();
}

TEST(Particles3D, LieOverSpritesByTheirGlobalOrderOrBendThem) {
    GameRun game(R"(
        from C_object import *
        systems = []

        def show(x, refracts):
            system = CParticleSystem3D('fx/dot.ps', 'fx/dot.material')
            system.SetPos(x, 120)
            system.SetGlobalZ(1)
            system.SetPlaySpeed(0)
            system.EnableRefraction(refracts)
            scene.AddChild(system)
            system.StartSystem()
            systems.append(system)

        def Start():
            global scene, wall
            scene, wall = CScene(), CSprite()
            wall.InitWithFile('wall.png')
            wall.SetPos(160, 120)
            scene.AddChild(wall)
            CGlobalEffectManager.GetInstance().EnableRefractEffect(offset=5)
            show(60, False)
            show(160, True)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)
    )" + readyAfterTenFrames);
    addDot(game);
    Picture wall{320, 240, {}};
    for (int i = 0; i < 320 * 240; ++i) wall.pixels.push_back(i % 320 < 160 ? 0xFF0000 : 0x0000FF);
    game.resource("Resources/wall.png", wall.png());
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    EXPECT_EQ(picture.count(0x00FF00), 50 * 50);
    EXPECT_NE(picture.at(157, 60), picture.at(163, 60));
    EXPECT_EQ(picture.at(157, 120), picture.at(163, 120)) << "the edge between the colours has moved aside";
    game.stop();
}
