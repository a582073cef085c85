#include <numbers>

#include "EffectTest.h"
#include "base/Scheduler.h"
#include "effect/units/effectRandom.h"
#include "scene/Director.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class EmitterTest : public EffectTest {
protected:
    /// Of the live units, the oldest first.
    template <typename Value>
    static std::vector<Value> live(const CEffectUnitPool& pool, const std::vector<Value>& array) {
        std::vector<Value> values;
        for (const EffectUnit unit : pool.active) values.push_back(array[unit]);
        return values;
    }

    const std::string many = "capacity_donbm6v 4 4", endless = "endless_d3j17id 1";
};

}  // namespace

TEST(EffectRandom, TakesAnyRange) {
    for (int i = 0; i < 100; ++i) EXPECT_THAT(RandomInRange(5, 3), testing::AnyOf(3, 4, 5));
    EXPECT_NE(RandomInRange(INT_MIN, INT_MAX), RandomInRange(INT_MIN, INT_MAX));
}

TEST_F(EmitterTest, UnitsAreBornOnScheduleAsOldAsTheyAreLate) {
    const auto& pool = poolOf(
        play(file({emitter(2, {many, "total_bvewy08 3 3", "startTime_bjghuww 40 0", "interval_pcwrqa 20 20"})})));
    step(2);
    EXPECT_TRUE(pool.active.empty());
    step();
    EXPECT_THAT(live(pool, pool.age), ElementsAre(8));
    step(5);
    EXPECT_THAT(live(pool, pool.age), ElementsAre(88, 68, 48));
}

TEST_F(EmitterTest, WithoutAnIntervalThePoolIsKeptFull) {
    const auto& pool = poolOf(play(file({emitter(2, {many, endless, "life_aq1rj7t 100 100"})})));
    step();
    EXPECT_THAT(live(pool, pool.age), ElementsAre(16, 16, 16, 16));
    step(6);
    EXPECT_THAT(live(pool, pool.age), ElementsAre(16, 16, 16, 16)) << "the next four";
}

TEST_F(EmitterTest, PlaysAlikeAtAnyFrameRate) {
    const std::string text = file({emitter(2, {}, {"speedX_buz03gx 0 2000 100 100", "accelY_cx99o74 0 2000 10"})});
    for (const int frames : {1, 25, 144}) {
        Effect3D* effect = play(text);
        for (int i = 0; i < frames; ++i) effect->update(1.005f / frames);
        EXPECT_THAT(poolOf(effect).position[0], IsNear(Vec3(96, 46.08f, 0))) << frames;
    }
}

TEST_F(EmitterTest, SlowMotionStillMovesInEveryFrame) {
    const auto& pool = poolOf(play(file({emitter(2, {})})));
    director->getScheduler()->setTimeScale(0.5f);
    for (int i = 0; i < 5; ++i) director->getScheduler()->update(1 / 60.0f);
    director->getScheduler()->setTimeScale(1);
    EXPECT_THAT(pool.age[0], testing::AnyOf(32, 40));
}

TEST_F(EmitterTest, TheSlowestMotionStillGetsOnAndEndsItsFrames) {
    const auto& pool = poolOf(play(file({emitter(2, {})})));
    step();
    director->getScheduler()->setTimeScale(0.02f);
    step(100);
    EXPECT_NEAR(pool.age[0], 16 + 33, 1);

    director->getScheduler()->setTimeScale(1);
    director->getScheduler()->update(0.01f);
    director->getScheduler()->setTimeScale(1e-12f);
    step();
    director->getScheduler()->setTimeScale(1);
    EXPECT_NEAR(pool.age[0], 16 + 33 + 10, 1) << "what was left over of a whole step";
}

TEST_F(EmitterTest, RecordsPlaceAndMoveAUnit) {
    const struct {
        Records birth, life;
        Vec3 afterTenSteps;
    } cases[] = {
        {{"offset_t064i6 1 2 3", "area_rxudx8 3 1 10 0 0"}, {}, {11, 2, 3}},
        {{"offset_t064i6 1 2 3", "area_rxudx8 6 10 10 90 90 90 90"}, {}, {0, 0, 10}},
        {{"area_rxudx8 6 10 10 0 0 0 0"}, {"scatter_eehfq0e 0 2000 100 100"}, {0, 26, 0}},
        {{"area_rxudx8 4 0 0"}, {"scatter_eehfq0e 0 2000 100 100"}, {0, 0, 0}},
        {{}, {"speedZ_bw9thyr 80 2000 -100 -100"}, {0, 0, -8}},
        {{"offset_t064i6 15 0 0"}, {"orbit_oghgka 0 2000 0 0 5 5 0 0 1125 1125"}, {-5, 0, 0}},
        {{"offset_t064i6 15 0 0"}, {"spiral_jqzyrnd 0 2000 0 0 1 5 0 0 -10000 0 0"}, {5, 0, 0}},
    };
    for (const auto& [birth, life, expected] : cases) {
        const auto& pool = poolOf(play(file({emitter(2, birth, life)})));
        step(10);
        EXPECT_THAT(pool.position[0], IsNear(expected)) << block(birth) << block(life);
    }
}

TEST_F(EmitterTest, ThePlaceOfBirthChangesFromUnitToUnit) {
    const auto placesWith = [&](Records records) {
        records.insert(records.end(), {many, "total_bvewy08 3 3", "interval_pcwrqa 100 100"});
        const auto& pool = poolOf(play(file({emitter(2, records)})));
        step(15);
        return live(pool, pool.position);
    };
    const auto are = [](Vec3 a, Vec3 b, Vec3 c) { return ElementsAre(IsNear(a), IsNear(b), IsNear(c)); };
    EXPECT_THAT(placesWith({"area_rxudx8 2 2 1 0 0 2 0 0"}), are({1, 0, 0}, {2, 0, 0}, {1, 0, 0}));
    EXPECT_THAT(placesWith({"moveX_kg8mee 10 0", "moveY_csipeud 20 0"}), are({}, {1, 2, 0}, {2, 4, 0}));
    EXPECT_THAT(placesWith({"offset_t064i6 5 0 0", "revolve_bxrz7uh 0 0 1 0 0 0 0 900"}),
                are({5, 0, 0}, {0, 5, 0}, {-5, 0, 0}));
    for (const Vec3& place : placesWith({"area_rxudx8 4 7 0"})) EXPECT_NEAR(place.length(), 7, 0.01);
    for (const Vec3& place : placesWith({"area_rxudx8 5 7 -3"})) EXPECT_NEAR(std::hypot(place.x, place.z), 7, 0.01);
    for (const Vec3& place : placesWith({"area_rxudx8 1 3 0 0"})) EXPECT_TRUE(place.x != 0 && place.length() <= 3);
}

TEST_F(EmitterTest, TheTimelineChangesAUnitsLook) {
    const auto& pool =
        poolOf(play(file({emitter(2, {red, "scale_ctvr45u 100 100 100 100 100 100", "cull_en10y60 white tex 0 0"},
                                  {"colorKey_bbr9qgh 0 320 55 200 0 55 200 0", "alphaKey_bii4406 0 320 55 55",
                                   "scaleKey_weni4m 0 320 300 300 100 100 0 0", "spin_c7csmdo 0 2000 0 1 0 1125 1125",
                                   "scroll_aqwocwb 0 2000 12000 -3000", "cullKey_bi4ve3m 0 320 255 255"})})));
    step(10);
    EXPECT_EQ(pool.color[0], Color4B(155, 100, 0, 155));
    EXPECT_THAT(pool.scale[0], IsNear(Vec3(2, 1, 0.5f)));
    EXPECT_NEAR(pool.spin[0], std::numbers::pi, 0.001);
    EXPECT_LT(pool.uvOffset[0].distance({0.2f, -0.3f}), 0.001);
    EXPECT_NEAR(pool.alphaCull[0], 0.5, 0.001);
}

TEST_F(EmitterTest, CellsPlayAfterTheirDelayAndWrapRound) {
    const auto& pool = poolOf(play(file({emitter(2, {"grid_cakoxn 32 3 1", "gridDelay_pj7s3p 48 48"})})));
    std::vector<int> frames;
    for (int i = 0; i < 9; ++i) step(), frames.push_back(pool.texGrid[0].frame);
    EXPECT_THAT(frames, ElementsAre(0, 0, 0, 0, 1, 1, 2, 2, 0));
}

TEST_F(EmitterTest, ARestartingUnitIsPlacedAnewAndNeverFinishes) {
    Effect3D* effect =
        play(file({emitter(2, {"life_aq1rj7t 40 40", "restart_wyw247 1", "area_rxudx8 2 2 1 0 0 2 0 0"})}));
    step(3);
    EXPECT_EQ(poolOf(effect).age[0], 0);
    EXPECT_EQ(poolOf(effect).position[0], Vec3(2, 0, 0));
    EXPECT_TRUE(effect->isLoop());
    effect->getEffect().stopEmitters();
    EXPECT_TRUE(effect->getEffect().isFinished());
}
