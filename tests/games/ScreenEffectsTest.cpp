#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"
#include "support/files.h"

using testing::HasSubstr;

TEST(ScreenEffects, AScriptInvertsTheWindowAndARestartEndsThat) {
    GameRun game(R"(
        from C_object import *
        import C_sys, os
        vertex = '''attribute vec4 a_position; attribute vec2 a_texCoord; varying vec2 place;
                    void main() { gl_Position = a_position; place = a_texCoord; }'''
        fragment = '''varying vec2 place;
                      void main() { gl_FragColor = vec4(1.0 - texture2D(CC_Texture0, place).rgb, 1.0); }'''
        effects = CGlobalEffectManager.GetInstance()
        frames = 0

        def invert():
            effects.EnableCustomEffect('invert', CShaderState.CreateFromSource(vertex, fragment))
        steps = [invert, lambda: effects.DisableCustomEffect('invert'), invert, C_sys.RestartGame]

        def Start():
            global scene, red
            scene, red = CScene(), CLayerColor(255, 0, 0, 255)
            red.SetContentSize(100, 100)
            scene.AddChild(red)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        def Loop(time):
            global frames
            frames += 1
            if frames == 3: print 'shown', len(os.listdir('.'))
            if steps and os.path.exists('%d' % (5 - len(steps))) and frames > 3 and not os.path.exists('restarted'):
                step = steps.pop(0)
                if not steps: os.rename('4', 'restarted')
                step()
                frames = 0
    )");
    game.start();
    const uint32_t expected[][2] = {
        {0xFF0000, 0}, {0x00FFFF, 0xFFFFFF}, {0xFF0000, 0}, {0x00FFFF, 0xFFFFFF}, {0xFF0000, 0}};
    for (int step = 0; step < 5; ++step) {
        if (step) writeFile(game.folder() + std::to_string(step), "");
        ASSERT_TRUE(game.waitFor("shown " + std::to_string(step)));
        const Picture screen = game.screen();
        EXPECT_EQ(screen.at(10, 230), expected[step][0]) << step;
        EXPECT_EQ(screen.at(200, 50), expected[step][1]) << step;
    }
    game.stop();
}

TEST(ScreenEffects, ABladeLeavesTrailsThatFadeAndAreNotJoined) {
    GameRun game(R"(
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()
        x = 0

        def Start():
            global scene, base, tip, streak
            scene, base, tip = CScene(), CNode(), CNode()
            tip.SetPos(0, 100)
            base.AddChild(tip)
            scene.AddChild(base)
            CMotionStreak3D(base, tip, 1, 1).Start()
            streak = CMotionStreak3D(base, tip, 600, 8, CTextureCache.GetInstance().AddImage('white.png'), colorR=0)
            scene.AddChild(streak)
            director.RunWithScene(scene)

        def Loop(time):
            global x
            if x == 400: return
            x += 10
            base.SetPos(min(x, 300), 20)
            if x in (20, 200): streak.Start()
            if x == 100: streak.Stop()
            if x == 320: tip.Destroy()
            if x == 400: print 'drawn'
    )");
    game.resource("Resources/white.png", Picture{1, 1, {0xFFFFFF}}.png());
    game.start();
    ASSERT_TRUE(game.waitFor("drawn"));
    const Picture screen = game.screen();
    for (const int x : {50, 250})
        EXPECT_THAT(screen.at(x, 170), testing::AllOf(testing::Gt(0xE0E0u), testing::Le(0xFFFFu)));
    EXPECT_EQ(screen.at(150, 170), 0u);
    EXPECT_EQ(screen.at(50, 100), 0u);
    EXPECT_THAT(game.log(), HasSubstr("ERROR:motion streak node1, node2 or texture is none!"));
    game.stop();
}
