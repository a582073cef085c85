#include "particles/ParticleSimulation.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "files/plist.h"

using namespace engine;

namespace {

/// Reads settings as they stand in an effect's file.
ParticleSimulation effect(const std::string& entries) {
    ParticleSimulation simulation;
    EXPECT_TRUE(simulation.settings.read(readPlist("<plist><dict>" + entries + "</dict></plist>").asValueMap()));
    return simulation;
}
std::string entry(const std::string& key, float value) {
    return "<key>" + key + "</key><real>" + std::to_string(value) + "</real>";
}
/// One particle that lives 4 seconds and changes in size from 10 to 50.
std::string growing() {
    return entry("maxParticles", 1) + entry("particleLifespan", 4) + entry("emissionRate", 1000) +
           entry("startParticleSize", 10) + entry("finishParticleSize", 50) + entry("duration", 0.1f);
}
std::string frame(const std::string& name, float moment, const std::string& rest) {
    return "<key>" + name + "</key><dict>" + entry("lifeTimeIndex", moment) + rest + "</dict>";
}
std::string size(float value) {
    return "<key>size</key><dict>" + entry("particleSize", value) + "</dict>";
}

}  // namespace

TEST(ParticleSimulation, EmitsForItsDurationAndFinishesOnce) {
    ParticleSimulation effect = ::effect(entry("maxParticles", 100) + entry("particleLifespan", 0.5f) +
                                         entry("emissionRate", 10) + entry("duration", 2));
    int finishes = 0, born = 0;
    size_t alive = 0;
    for (int i = 0; i < 300; ++i) {
        finishes += effect.update(0.01f, {});
        born += static_cast<int>(std::max(effect.particles().size(), alive) - alive);
        alive = effect.particles().size();
        if (i == 150) {
            EXPECT_NEAR(alive, 5, 1);
        }
    }
    EXPECT_FALSE(effect.isActive());
    EXPECT_EQ(finishes, 1);
    EXPECT_EQ(alive, 0U);

    effect.restart();
    effect.update(0.45f, {});
    EXPECT_EQ(effect.particles().size(), 4U);
    effect.stop(true);
    EXPECT_TRUE(effect.update(0.01f, {}));
    EXPECT_FALSE(effect.update(0.01f, {}));
}

TEST(ParticleSimulation, FinishesWhenNobodyIsLeftAtItsEnd) {
    // The last particle died long before the emitter stopped.
    ParticleSimulation effect = ::effect(entry("maxParticles", 1) + entry("particleLifespan", 0.1f) +
                                         entry("emissionRate", 1) + entry("duration", 1.5f));
    int finishes = 0;
    for (int i = 0; i < 20; ++i) finishes += effect.update(0.1f, {});
    EXPECT_EQ(finishes, 1);
}

TEST(ParticleSimulation, ATimeThatIsNoNumberEndsItsParticles) {
    ParticleSimulation effect = ::effect(entry("maxParticles", 9) + entry("particleLifespan", 5) +
                                         entry("emissionRate", 10) + entry("duration", 2));
    effect.update(0.5f, {});
    ASSERT_FALSE(effect.particles().empty());
    effect.update(NAN, {});
    EXPECT_TRUE(effect.particles().empty());
}

TEST(ParticleSimulation, OneStoppedBeforeItRanWaitsForItsStart) {
    ParticleSimulation effect = ::effect(growing());
    effect.stop(false);
    EXPECT_FALSE(effect.update(0.1f, {}));
    effect.restart();
    EXPECT_FALSE(effect.update(0.2f, {}));
    EXPECT_TRUE(effect.update(5, {}));
}

TEST(ParticleSimulation, MovesParticles) {
    ParticleSimulation falling = effect(growing() + entry("speed", 100) + entry("angle", 90) + entry("gravityy", -50));
    for (int i = 0; i < 1000; ++i) falling.update(0.001f, {});
    EXPECT_NEAR(falling.particles()[0].position.y, 75, 0.5);
    EXPECT_NEAR(falling.particles()[0].size, 20, 0.1);

    ParticleSimulation circling = effect(growing() + entry("emitterType", 1) + entry("maxRadius", 20) +
                                         entry("minRadius", -1) + entry("rotatePerSecond", 90));
    for (int i = 0; i < 1000; ++i) circling.update(0.001f, {});
    EXPECT_NEAR(circling.particles()[0].position.x, 0, 0.1);
    EXPECT_NEAR(circling.particles()[0].position.y, -20, 0.1);
}

TEST(ParticleSimulation, PassesThroughItsFrames) {
    // In any order; the frame between takes its size from its neighbours.
    ParticleSimulation effect = ::effect(growing() + "<key>frames</key><dict>" + frame("a", 3, size(30)) +
                                         frame("b", 1, size(10)) + frame("c", 2, "") + "</dict>");
    const float expected[] = {10, 20, 30, 50};
    for (int i = 0; i < 3995; ++i) {
        effect.update(0.001f, {});
        if (i % 1000 != 999) continue;
        EXPECT_NEAR(effect.particles()[0].size, expected[i / 1000], 0.1) << i;
    }
    EXPECT_NEAR(effect.particles()[0].size, 50, 0.3);
}

TEST(ParticleSimulation, SurvivesStrangeSettings) {
    const std::string cases[] = {
        "",
        entry("maxParticles", 10),  // No life at all.
        growing() + "<key>frames</key><dict/>",
        growing() + "<key>frames</key><dict>" + frame("a", 5, "") + frame("b", 5, size(-1)) + "</dict>",
        growing() + entry("textureUNum", 4) + entry("textureVNum", 2) + entry("UVLoopNum", 2e9f),
    };
    for (const std::string& settings : cases) {
        ParticleSimulation effect = ::effect(settings);
        for (int i = 0; i < 100; ++i) {
            effect.update(i % 10 ? 0.02f : 0, {});
            for (const Particle& particle : effect.particles()) {
                ASSERT_GE(particle.size, 0) << settings;
                ASSERT_LT(effect.cellOf(particle), 8) << settings;
            }
        }
    }
    ParticleSettings settings;
    EXPECT_FALSE(settings.read({{"maxParticles", Value(-1)}}));
    EXPECT_FALSE(settings.read({{"maxParticles", Value(2'000'000'000)}}));
    EXPECT_FALSE(settings.read({{"emitterType", Value(2)}}));
}

TEST(ParticleSimulation, SharesChannelsThatBelongTogether) {
    const std::string variance = entry("startColorRed", 0.5f) + entry("startColorGreen", 0.5f) +
                                 entry("startColorBlue", 0.5f) + entry("startColorVarianceRed", 0.5f) +
                                 entry("startColorVarianceGreen", 0.5f) + entry("startColorVarianceBlue", 0.5f);
    const auto colorFor = [&](const std::string& flags) {
        ParticleSimulation effect =
            ::effect(growing() + variance + "<key>startSynchronousColorsFlag</key><string>" + flags + "</string>");
        effect.update(0.01f, {});
        return effect.particles()[0].color;
    };
    const Color4F grey = colorFor("{1, 1, 1}");
    EXPECT_EQ(grey.r, grey.g);
    EXPECT_EQ(grey.g, grey.b);
    for (const char* flags : {"", "{1,1}", "{1,1,}", "1,1,1", "{0,0,0,0}", "{1,0,0}"}) {
        const Color4F color = colorFor(flags);
        EXPECT_TRUE(color.r != color.g && color.g != color.b) << flags;
    }
}

TEST(ParticleSimulation, SparksPointWhereTheyFly) {
    const auto radii = [](float first, float last, float turn) {
        return entry("emitterType", 1) + entry("maxRadius", first) + entry("minRadius", last) +
               entry("rotatePerSecond", turn);
    };
    for (const std::string& way : {entry("speed", 50), radii(60, -1, 40), radii(10, 70, 0), radii(70, 10, 0)}) {
        ParticleSimulation effect = ::effect(growing() + entry("angle", 30) + "<key>rotationIsDir</key><true/>" + way);
        effect.update(0.01f, {});
        effect.update(1, {});
        ASSERT_EQ(effect.particles().size(), 1U);
        const Vec2 before = effect.particles()[0].position;
        effect.update(0.01f, {});
        const Particle& spark = effect.particles()[0];
        const float flight = std::atan2(spark.position.y - before.y, spark.position.x - before.x) * 57.29578f;
        // A rotation counts clockwise.
        EXPECT_NEAR(std::remainder(flight + spark.rotation, 360.0f), 0, 1) << way;
    }
}
