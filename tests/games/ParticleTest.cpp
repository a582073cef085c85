#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "support/GameRun.h"

using testing::HasSubstr;

static std::string png(int width, int height, uint32_t left, uint32_t right) {
    Picture picture{width, height, std::vector<uint32_t>(width * height)};
    for (int i = 0; i < width * height; ++i) picture.pixels[i] = i % width < width / 2 ? left : right;
    return picture.png();
}

static std::string entry(const std::string& key, float value) {
    return "<key>" + key + "</key><real>" + std::to_string(value) + "</real>";
}

/// One white particle of 40 points at the emitter; its picture is "a.png".
static std::string effect(const std::string& more) {
    std::string colors;
    for (const char* channel : {"Red", "Green", "Blue", "Alpha"}) {
        colors += entry(std::string("startColor") + channel, 1) + entry(std::string("finishColor") + channel, 1);
    }
    return "<plist><dict>" + colors + entry("maxParticles", 1) + entry("emissionRate", 1000) + entry("duration", -1) +
           entry("startParticleSize", 40) + entry("finishParticleSize", 40) +
           "<key>blendFuncSource</key><integer>1</integer><key>blendFuncDestination</key><integer>771</integer>"
           "<key>textureFileName</key><string>elsewhere/a.png</string>" +
           more + "</dict></plist>";
}

TEST(Particles, AreDrawnWhereTheirKindBelongs) {
    GameRun game(R"(
        from C_object import *
        systems = []

        def show(name, x, y, kind=1, background=False):
            system = CParticleSystemQuad() if background else CParticleSystemQuad('effects/%s.plist' % name)
            if background:
                system.EnableAsync(1)
                system.OnAsyncDone = lambda *_: report('loaded', system.GetResState())
                system.InitWithFile('effects/%s.plist' % name)
            system.SetPositionType(kind)
            system.SetPos(x, y)
            holder.AddChild(system)
            systems.append(system)

        def report(*words):
            print words

        def Start():
            global scene, holder
            scene = CScene()
            holder = CNode()
            scene.AddChild(holder)
            show('whole', 50, 50)
            show('cells', 150, 50)
            show('whole', 250, 50, background=True)
            show('missing', 250, 50, background=True)
            for kind in range(3):
                show('whole', 50 + 100 * kind, 150, kind)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        frames = 0
        def Loop(time):
            global frames
            frames += 1
            if frames == 20:
                # Free ones stay in the world, relative ones in the holder, grouped ones go along.
                for system in systems[4:]:
                    system.SetPos(system.GetPos()[0], 200)
                    print system.GetPos()
                holder.SetPos(10, 0)
            if frames == 40:
                print 'ready'
    )");
    game.resource("Resources/effects/a.png", png(64, 32, 0xFF0000, 0x0000FF));
    game.resource("Resources/effects/whole.plist", effect(entry("particleLifespan", 1000)));
    game.resource("Resources/effects/cells.plist", effect(entry("particleLifespan", 1000) + entry("textureUNum", 2)));
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    const auto at = [&](int x, int y) { return picture.at(x, 239 - y); };
    EXPECT_EQ(at(50, 50), 0xFF0000);
    EXPECT_EQ(at(70, 50), 0x0000FF);
    EXPECT_EQ(at(85, 50), 0x000000);
    EXPECT_EQ(at(165, 50), 0xFF0000) << "only the first cell";
    EXPECT_EQ(at(250, 50), 0xFF0000);
    EXPECT_EQ(at(45, 150), 0xFF0000) << "free";
    EXPECT_EQ(at(65, 150), 0x0000FF);
    EXPECT_EQ(at(155, 150), 0xFF0000) << "relative";
    EXPECT_EQ(at(175, 150), 0x0000FF);
    EXPECT_EQ(at(255, 200), 0xFF0000) << "grouped";
    EXPECT_EQ(at(255, 150), 0x000000);
    EXPECT_THAT(game.log(), HasSubstr("('loaded', 2)"));
    EXPECT_THAT(game.log(), HasSubstr("('loaded', 3)"));
    game.stop();
}

TEST(Particles, TellWhenTheyHaveFinished) {
    GameRun game(R"(
        from C_object import *

        class Screen(object):
            def done(self, name):
                print 'finished', name, system.GetParent()

        def Start():
            global scene, screen, system
            scene = CScene()
            screen = Screen()
            system = CParticleSystemQuad('effects/fire.plist')
            system.SetAutoRemoveOnFinish(1)
            system.SetOnFinishTarget(screen.done, 'fire')
            system.SetOnFinishTarget(5, None)
            scene.AddChild(system)
            for wrong in ('none.plist', 'main.py'):
                print CParticleSystemQuad(wrong).GetDuration()
            system.SetBlendAdditive(1)
            print system.GetBlendFunc(), system.GetParticleParam(3), system.GetParticleParam(99)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        def Loop(time):
            if time > 1 and not system.GetParent():
                print 'parent None'
                return 1
    )");
    game.resource("Resources/effects/a.png", png(4, 4, 0xFF0000, 0x0000FF));
    std::string once = effect(entry("particleLifespan", 0.2f));
    once.replace(once.find("-1"), 2, "0.1");
    game.resource("Resources/effects/fire.plist", once);
    game.timeOut(20).run();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("(770, 1) 40.0 0.0"));
    EXPECT_THAT(game.log(), HasSubstr("finished fire <"));
    EXPECT_THAT(game.log(), HasSubstr("parent None"));
}

TEST(Particles, LookTheSameInALanguageWithCommasInItsNumbers) {
    GameRun game(R"(
        import locale
        from C_object import *
        def Start():
            global scene, system
            print locale.setlocale(locale.LC_ALL, ''), locale.format('%.1f', 0.5)
            scene = CScene()
            system = CParticleSystemQuad('effects/pale.plist')
            system.SetPos(50, 50)
            scene.AddChild(system)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)
        def Loop(time):
            if time > 0.3: print 'shown'
    )");
    const std::string language = game.home() + "de_DE.UTF-8";
    if (std::system(("localedef -i de_DE -f UTF-8 " + language).c_str()) != 0) GTEST_SKIP() << "needs Debian's locales";
    game.environment("LOCPATH", game.home()).environment("LC_ALL", "de_DE.UTF-8");
    game.resource("Resources/effects/a.png", png(4, 4, 0xFFFFFF, 0xFFFFFF));
    game.resource("Resources/effects/pale.plist",
                  effect(entry("particleLifespan", 1000) + entry("startColorRed", 0.5) + entry("finishColorRed", 0.5)));
    game.start();
    ASSERT_TRUE(game.waitFor("shown"));
    EXPECT_THAT(game.log(), HasSubstr("de_DE.UTF-8 0,5"));
    EXPECT_GT(game.screen().count(0x80FFFF, 2), 0);
    game.stop();
}
