#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"

using testing::HasSubstr;

static std::string redEffect(const std::string& type, const std::string& size, const std::string& life) {
    return "6 1 box_acjhqx7 400 400 400 200 200 200 1 " + type + " tex white 0 plain 6 life_aq1rj7t " + life +
           " interval_pcwrqa 5000 5000 total_bvewy08 1 1 capacity_donbm6v 1 1 size_a5r8vdz " + size +
           " color_egowrz6 255 255 0 0 255 255 0 0 0";
}

TEST(EffectFiles, PlayForScriptsAndTellThemOfTheirEnds) {
    GameRun game(R"(
        import C_extend
        from C_object import *
        events = []

        def note(*words):
            events.append(words)

        def show(effect):
            effect.SetPos(160, 150)
            scene.AddChild(effect)
            return effect

        def load(name):
            effect = show(CEffect3D())
            effect.EnableAsync(1)
            effect.OnAsyncDone = lambda *_: note(name, effect.GetResState())
            effect.InitWithFile('fx/%s.gfx' % name)
            return effect

        def Start():
            global scene, effects, brief
            C_extend.SetEffect3DResPath('fx')
            scene = CScene()
            brief = show(CEffect3D(filename='fx/brief.gfx'))
            brief.SetAutoRemoveOnFinish(True)
            brief.SetOnFinishTarget(note, 'over')
            effects = [load('square'), load('missing'), load('brief'), show(CEffect3D('fx/line.gfx'))]
            effects[3].SetLine(60, 50, 0, 260, 50, 0)
            print 'boxes', CEffect3D().GetAABB(), brief.GetAABB()
            loaded = CEffect3D().InitWithFile('fx/none.gfx')
            print 'at once', loaded, effects[2].GetResState()
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        frames = 0
        def Loop(time):
            global frames
            frames += len(events) >= 3
            if frames == 5:
                C_extend.RemoveEffect3DCacheData()
                C_extend.Remove2DCacheDataForEditor()
            if frames == 20:
                print sorted(events), brief.GetParent(), 'ready'
    )");
    game.resource("Resources/fx/tex/white.png", Picture{1, 1, {0xFFFFFF}}.png());
    game.resource("Resources/fx/rs/plain", "1 1 1 5 6 0 0 0 0 0 8 0 1 0 0 0 0 0 0 0 0 0 0 0 0 0 0");
    game.resource("Resources/fx/square.gfx", redEffect("2", "100 100", "60000 60000"));
    game.resource("Resources/fx/line.gfx", redEffect("7", "10 10", "60000 60000"));
    game.resource("Resources/fx/brief.gfx", redEffect("2", "10 10", "50 50"));
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    EXPECT_EQ(picture.count(0xFF0000), 60 * 60 + 200 * 20);
    EXPECT_EQ(picture.at(130, 60), 0xFF0000);
    EXPECT_EQ(picture.at(60, 180), 0xFF0000);
    EXPECT_THAT(game.log(),
                HasSubstr("boxes (0.0, 0.0, 0.0, 0.0, 0.0, 0.0) (-40.0, -50.0, -200.0, 360.0, 350.0, 200.0)"));
    EXPECT_THAT(game.log(), HasSubstr("at once 0 2"));
    EXPECT_THAT(game.log(), HasSubstr("[('missing', 3), ('over',), ('square', 2)] None ready"));
    game.stop();
}
