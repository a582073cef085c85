#include "ParticleScriptTest.h"

using namespace engine;
using ObserversTest = ParticleScriptTest;

TEST_F(ObserversTest, FireAsOftenAsTheirConditionsHold) {
    // A particle in each of eight steps; each lives four steps, and rises by 1 in each but its first.
    const std::pair<const char*, int> cases[] = {
        {"OnEmission {", 8},
        {"OnEmission { enabled false", 0},
        {"OnEmission { observe_until_event true", 1},
        {"OnEmission { observe_interval 0.5", 2},
        {"OnEmission { observe_particle_type emitter_particle", 0},
        {"OnExpire {", 4},
        {"OnEventFlag { event_flag 3", 12},
        {"OnCollision {", 0},
        {"OnCount { count_threshold less_than 5", 4},
        {"OnCount { count_threshold equals 5", 1},
        {"OnCount { count_threshold greater_than 5", 3},
        {"OnCount { count_threshold greater_than", 0},
        {"OnPosition { position_y equals 2; position_x greater_than 0", 6},
        {"OnVelocity { velocity_threshold equals 8.05", 30},
        {"OnVelocity { velocity_threshold equals 8.2", 0},
        {"OnTime { on_time greater_than 0.3", 9},
        {"OnTime { on_time less_than 0.2; since_start_system true", 3},
        {"OnQuota { observe_particle_type visual_particle", 0},
    };
    for (const auto& [observer, count] : cases) {
        startSystem(std::string(R"(technique Marks { emitter Point Mark { enabled false; time_to_live 9 } }
            technique T { emitter Point { emission_rate 8; angle 0; velocity 8; time_to_live 0.5 }; observer )") +
                    observer + "; handler DoPlacementParticle { force_emitter Mark } } }");
        step(8);
        EXPECT_EQ(alive("Marks"), count) << observer;
    }
}

TEST_F(ObserversTest, SomeFireWithoutParticlesWhichHandlersBear) {
    const std::pair<const char*, int> cases[] = {
        {"OnRandom { random_threshold 0", 1},
        {"OnClear {", 3},
        {"OnTime { on_time greater_than 0.7; since_start_system true", 7},
        {"OnQuota { observe_particle_type visual_particle", 2},
        {"OnCollision {", 1},
        {"OnRandom { random_threshold 1", 20},
    };
    for (const auto& [observer, steps] : cases) {
        start("visual_particle_quota 1;" + burst(1, "time_to_live 0.25", "Point E") +
              "affector PlaneCollider P { }; observer " + observer + R"(
            handler DoAffector { force_affector P }; handler DoFreeze { }; handler DoScale { }; handler DoExpire { }
            handler DoPlacementParticle { force_emitter E }; handler DoStopSystem { } })");
        int taken = 0;
        for (; taken < 20 && system->getState() == ParticleSystem3D::State::RUNNING; ++taken) step();
        EXPECT_EQ(taken, steps) << observer;
    }
}

TEST_F(ObserversTest, HandlersWorkOnTheParticle) {
    // Its height and the life it has left after three steps of 1 s, with an event in the first.
    const std::tuple<const char*, float, float> cases[] = {
        {"DoUnknown { }", 8, 97},
        {"DoFreeze { }", 0, 97},
        {"DoScale { scale_type st_velocity; scale_fraction 0.5 }", 12, 97},
        {"DoScale { }", 8, 77},
        {"DoAffector { force_affector Lift }", 8, 97},
        {"DoAffector { force_affector Lift; pre_post true }", 10, 97},
        {"DoAffector { force_affector Point }", 8, 97},
        {"DoEnableComponent { enable_component affector_component Lift true }", 11, 97},
        {"DoEnableComponent { enable_component affector_component Lift }", 8, 97},
        {"DoEnableComponent { enable_component technique_component T false }", 0, 99},
        {"DoEnableComponent { enable_component observer_component Frost true }", 0, 97},
    };
    for (const auto& [handler, height, life] : cases) {
        start(burst(1, "velocity 4") + R"(affector LinearForce Lift { enabled false; force_vector 0 1 0 }
            affector Align Point { enabled false }; observer OnEmission { handler )" +
              handler + R"( }
            observer OnEmission Frost { enabled false; handler DoFreeze { } })");
        step(3, 1);
        EXPECT_FLOAT_EQ(first().position.y, height) << handler;
        EXPECT_FLOAT_EQ(first().timeToLive, life) << handler;
    }
}

TEST_F(ObserversTest, PlacedParticlesTakeAfterTheOneThatEnded) {
    startSystem("technique T {" + burst(1, "velocity 8; colour 1 0 0 1; all_particle_dimensions 3; mass 5") + R"(
            observer OnPosition { position_y greater_than 1.5; handler DoExpire { } }
            observer OnExpire { handler DoPlacementParticle { force_emitter Burst; number_of_particles 3
                                                              inherit_colour true; inherit_width true } } }
        technique Sparks { emitter Point Burst { enabled false; velocity 0 } })");
    step(5);
    EXPECT_EQ(alive(), 0);
    ASSERT_EQ(alive("Sparks"), 3);
    EXPECT_THAT(first("Sparks").position, IsAt(0, 2, 0));
    EXPECT_EQ(first("Sparks").color, Vec4(1, 0, 0, 1));
    EXPECT_THAT(first("Sparks").getSize(), IsAt(3, 50, 50));
    EXPECT_EQ(first("Sparks").mass, 1);
}
