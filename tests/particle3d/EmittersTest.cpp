#include <set>

#include "ParticleScriptTest.h"
#include "math/angles.h"

using namespace engine;
using testing::ElementsAre;
using EmittersTest = ParticleScriptTest;

TEST_F(EmittersTest, CountsFollowRateAndTimers) {
    // After one, two and three seconds.
    const std::pair<const char*, std::array<int, 3>> cases[] = {
        {"emission_rate 2.5", {2, 5, 7}},
        {"emission_rate -8", {0, 0, 0}},
        {"emission_rate 1e30", {500, 500, 500}},
        {"emission_rate 10.9; force_emission true", {10, 10, 10}},
        {"duration 1.5", {8, 12, 12}},
        {"duration 1; repeat_delay 1", {8, 8, 16}},
        {"duration 1; enabled false; repeat_delay 1", {0, 8, 8}},
        {"emission_rate dyn_curved_linear { control_point 0 -8; control_point 1.9 -8; control_point 2 8 }", {0, 0, 8}},
    };
    for (const auto& [settings, counts] : cases) {
        start(std::string("emitter Point { time_to_live 9; emission_rate 8;") + settings + "}");
        for (const int count : counts) {
            step(8);
            EXPECT_EQ(alive(), count) << settings;
        }
    }
}

TEST_F(EmittersTest, ParticlesBeginOnTheEmittersShape) {
    using Particle = const PSParticle3D&;
    const struct {
        const char* kind;
        const char* settings;
        bool (*holds)(Particle);
    } cases[] = {
        {"Box", "box_width 10; box_height 0; box_em_depth 2",
         [](Particle p) { return std::abs(p.position.x) <= 5 && p.position.y == 0 && std::abs(p.position.z) <= 1; }},
        {"SphereSurface", "radius 4; auto_direction true",
         [](Particle p) { return p.position.distance(p.emissionDirection * 4) < 1e-3 && p.position.length() > 3.99; }},
        {"Circle", "radius 4; normal 0 0 1 9; auto_direction true",
         [](Particle p) { return p.position.distance(p.emissionDirection * 4) + std::abs(p.position.z) < 1e-3; }},
        {"Line", "end 10 0 0; max_deviation 1",
         [](Particle p) {
             return p.position.x >= 0 && p.position.x <= 10 && std::hypot(p.position.y, p.position.z) < 1.74;
         }},
        {"Position", "add_position 0 0 0; add_position 5 0 0",
         [](Particle p) { return p.position.x == 0 || p.position.x == 5; }},
        {"MeshSurface", "mesh_name triangle.mesh; auto_direction true",
         [](Particle p) { return p.position.x >= 0 && p.position.sum() <= 2.001 && p.emissionDirection.z > 0.99; }},
        {"MeshSurface", "mesh_name triangle.mesh; mesh_surface_distribution edge",
         [](Particle p) { return p.position.x * p.position.y * std::abs(2 - p.position.sum()) < 1e-4; }},
    };
    writeTriangle("triangle.c3b");
    for (const auto& [kind, settings, holds] : cases) {
        start("material plain;" + burst(50, settings, kind));
        step();
        ASSERT_EQ(alive(), 50) << kind;
        float farthest = 0;
        for (const PSParticle3D* particle : particles()) {
            EXPECT_TRUE(holds(*particle)) << kind << " " << testing::PrintToString(particle->position);
            farthest = std::max(farthest, particle->position.x);
        }
        EXPECT_GT(farthest, 1) << kind;
    }
}

TEST_F(EmittersTest, SomeGoInOrderOnceForEachStart) {
    start(burst(2, "radius 2; emit_random false; step 1.5708; circle_em_angle 1.5708", "Circle") +
          burst(9, "random_position false; add_position 1 0 0; add_position 2 0 0", "Position"));
    for (int round = 0; round < 2; ++round) {
        step();
        EXPECT_THAT(positions(), ElementsAre(IsAt(-2, 0, 0), IsAt(0, 0, -2), IsAt(1, 0, 0), IsAt(2, 0, 0)));
        system->startParticleSystem();
    }

    start("emitter Line { emission_rate 8; velocity 0; end 10 0 0; min_increment 2; max_increment 2.0001 }");
    step(9);
    EXPECT_THAT(positions(), ElementsAre(IsAt(0, 0, 0), IsAt(3.46, 0, 0), IsAt(6.93, 0, 0), IsAt(10.39, 0, 0)));
}

TEST_F(EmittersTest, ShapesWithoutExtentEmitAtTheEmitter) {
    start(burst(2, "position 3 0 0; max_increment 1", "Line") +
          burst(1, "position 3 0 0; mesh_name none", "MeshSurface") + burst(1, "", "MeshSurface") +
          burst(1, "", "Position"));
    step();
    EXPECT_THAT(positions(), ElementsAre(IsAt(3, 0, 0), IsAt(3, 0, 0), IsAt(3, 0, 0)));
}

TEST_F(EmittersTest, EachParticleDrawsItsOwnStart) {
    start("default_particle_height 7;" + burst(300, R"(direction 5 0 0; angle 30; velocity 2; particle_width 3
        start_colour_range 1 0.5 0 1; end_colour_range 0.5 0.5 0 1; start_texture_coords 2; end_texture_coords 5)"));
    step();
    std::set<int> cells;
    std::set<float> reds, angles;
    for (const PSParticle3D* particle : particles()) {
        cells.insert(particle->textureCoordsCurrent);
        reds.insert(particle->color.x);
        angles.insert(Vec3::angle(particle->direction, {1, 0, 0}) * degreesPerRadian);
        EXPECT_NEAR(particle->direction.length(), 2, 1e-4);
        EXPECT_THAT(particle->getSize(), IsAt(3, 7, 50));
    }
    EXPECT_THAT(cells, ElementsAre(2, 3, 4, 5));
    EXPECT_NEAR(*reds.begin(), 0.5, 0.02);
    EXPECT_NEAR(*reds.rbegin(), 1, 0.02);
    EXPECT_NEAR(*angles.begin(), 0, 1);
    EXPECT_NEAR(*angles.rbegin(), 30, 1);
}
