#include "ParticleScriptTest.h"
#include "particle3d/affectors/colliders/PSParticle3DInterParticleCollider.h"
#include "particle3d/affectors/forces/PSForceField.h"

using namespace engine;
using testing::ElementsAre;
using AffectorsTest = ParticleScriptTest;

namespace {

struct Case {
    const char* affector;
    const char* emitter;
    Vec3 expected;
};

}  // namespace

TEST_F(AffectorsTest, ChangeVelocities) {
    // Of a particle that lives 2 s, after two steps of 0.5 s.
    const Case cases[] = {
        {"LinearForce { force_vector 0 -10 0 }", "", {0, -10, 0}},
        {"LinearForce { force_vector 8 0 0; force_application average }", "velocity 8", {6, 2, 0}},
        {"LinearForce { force_vector 8 0 0; affect_specialisation special_ttl_increase }", "", {1, 0, 0}},
        {"LinearForce { force_vector 8 0 0; exclude_emitter X E }", "", {0, 0, 0}},
        {"LinearForce { force_vector 8 0 0; enabled false }", "", {0, 0, 0}},
        {"SineForce { force_vector 2 0 0; min_frequency 2; max_frequency 2 }", "", {-0.65 + 0.84, 0, 0}},
        {"Gravity { position 10 0 0; gravity 5; mass_affector 2 }", "mass 3", {3, 0, 0}},
        {"Gravity { }", "", {0, 0, 0}},
        {"Jet { acceleration 2 }", "direction 1 0 0", {2, 0, 0}},
        {"ScaleVelocity { velocity_scale -6 }", "velocity 5", {0, -1, 0}},
        {"ScaleVelocity { velocity_scale -6; stop_at_flip true }", "velocity 5", {0, 2, 0}},
        {"ScaleVelocity { }", "", {0, 0, 0}},
        {"Vortex { rotation_axis 0 0 1; rotation_speed 1.5708 }", "velocity 1", {-1, 0, 0}},
        {"FlockCentering { position 4 0 0 }", "", {2, 0, 0}},
        {"PlaneCollider { position 0 7 0; normal 0 -1 0; bouncyness 0.5 }", "velocity 20", {0, -10, 0}},
        {"PlaneCollider { position 0 7 0; normal 0 -1 0; intersection box }", "velocity 20", {0, 20, 0}},
        {"SphereCollider { position 0 12 0; radius 3 }", "velocity 20", {0, -20, 0}},
        {"SphereCollider { position 0 -10 0; radius 15; inner_collision true }", "velocity 20", {0, -20, 0}},
        {"SphereCollider { collision_type flow }", "", {0, 0, 0}},
        {"BoxCollider { position 0 55 0 }", "velocity 20", {0, -20, 0}},
        {"BoxCollider { position 0 80 0; intersection box }", "velocity 20", {0, -20, 0}},
        {"BoxCollider { position 0 -45 0; inner_collision true; collision_type flow; friction 0.5 }",
         "direction 3 4 0; velocity 20",
         {-6, 0, 0}},
        {"ForceField { forcefield_type matrix; delta 0.1 }", "position 70 30 10", {0, 0, 0}},
        {"ForceField { worldsize 0 500 500; delta 0.1 }", "position 0 30 10", {0, 0, 0}},
    };
    for (const auto& [affector, emitter, expected] : cases) {
        start(burst(1, std::string("time_to_live 2;") + emitter, "Point E") + "affector " + affector);
        step(2, 0.5f);
        EXPECT_THAT(first().direction, IsAt(expected.x, expected.y, expected.z)) << affector;
    }
}

TEST_F(AffectorsTest, MoveParticles) {
    // The second of two, which begin at 0 0 0 and 20 0 0 and live 2 s, after 1 s.
    const Case cases[] = {
        {"ParticleFollower { }", "", {10, 0, 0}},
        {"ParticleFollower { max_distance 15 }", "", {20, 0, 0}},
        {"PathFollower { path_follower_point 5 0 0; path_follower_point 5 100 0 }", "", {20, 50, 0}},
        {"Vortex { position 10 0 0; rotation_axis 0 0 1; rotation_speed 1.5708 }", "", {10, 10, 0}},
        {"SphereCollider { radius 30; collision_type flow }", "", {30, 0, 0}},
        {"Line { time_step 0; drift 0; end 1 0 0 }", "", {20, 0, 0}},
    };
    for (const auto& [affector, emitter, expected] : cases) {
        start(burst(1) + burst(1, "time_to_live 2; position 20 0 0") + "affector " + affector);
        step(8);
        EXPECT_THAT(positions().back(), IsAt(expected.x, expected.y, expected.z)) << affector;
    }
}

TEST_F(AffectorsTest, CollidersHoldOnAMirroredSystemToo) {
    const Case cases[] = {
        {"BoxCollider { position 70 0 0 }", "direction 1 0 0; velocity 20", {20, 0, 0}},
        {"SphereCollider { position 110 0 0 }", "direction 1 0 0; velocity 20", {20, 0, 0}},
    };
    for (const auto& [affector, emitter, expected] : cases) {
        start(burst(1, emitter) + "affector " + affector);
        system->setScaleX(-1);
        step(10);
        EXPECT_THAT(first().direction, IsAt(expected.x, expected.y, expected.z)) << affector;
        EXPECT_THAT(first().getSize(), IsAt(50, 50, 50));
    }
}

TEST_F(AffectorsTest, ChangeSizes) {
    const Case cases[] = {
        {"Scale { x_scale 10 }", "", {60, 50, 50}},
        {"Scale { xyz_scale -80; x_scale 10 }", "", {10, 10, 10}},
        {"Scale { y_scale dyn_curved_linear { control_point 0 0; control_point 1 16 }; since_start_system true }",
         "",
         {50, 54, 50}},
        {"Align { resize true }", "position 20 0 0", {50, 20, 50}},
    };
    for (const auto& [affector, emitter, expected] : cases) {
        start(burst(1) + burst(1, emitter) + "affector " + affector);
        step(2, 0.5f);
        EXPECT_THAT(particles().back()->getSize(), IsAt(expected.x, expected.y, expected.z)) << affector;
    }
    EXPECT_EQ(particles().back()->orientation, Quaternion(-1, 0, 0, 1)) << "towards the one before";
}

TEST_F(AffectorsTest, ColoursGoFromKeyToKey) {
    const std::pair<const char*, Vec4> cases[] = {
        {"time_colour 1 0 0 1 1; time_colour 0 1 0 0 1", {0.5, 0, 0.5, 1}},
        {"time_colour 0 1 1 0 1; colour_operation multiply", {0.5, 1, 0, 0.5}},
        {"time_colour 0.25 0 0 0 1; time_colour 0.25 1 0 0", {1, 0, 0, 0}},
        {"time_colour 1 1 1", {0.5, 1, 1, 0.5}},
    };
    for (const auto& [keys, expected] : cases) {
        start(burst(1, "time_to_live 1; colour 0.5 1 1 0.5") + "affector Colour {" + keys + "}");
        step(5);
        EXPECT_EQ(first().color, expected) << keys;
    }
}

TEST_F(AffectorsTest, PicturesRunThroughTheirCells) {
    const std::pair<const char*, const char*> cases[] = {
        {"time_step 0.12", "2312312"},
        {"time_step 0.12; texture_animation_type up_down", "2321232"},
        {"", "1122233"},
        {"time_step 0.12; texture_animation_type up_down; texture_coords_end 1", "1111111"},
    };
    for (const auto& [settings, expected] : cases) {
        start(burst(1, "time_to_live 1") +
              "affector TextureAnimator { texture_start_random false; texture_coords_start 1; texture_coords_end 3;" +
              settings + "}");
        std::string cells;
        for (int i = 0; i < 7; ++i) {
            step();
            cells += std::to_string(first().textureCoordsCurrent);
        }
        EXPECT_EQ(cells, expected) << settings;
    }
}

TEST_F(AffectorsTest, RotatorsTurn) {
    start(burst(1, "time_to_live 2") + R"(affector GeometryRotator { rotation_axis 0 2 0; rotation_speed 3.14159 }
        affector TextureRotator { rotation 1; use_own_rotation true
                                  rotation_speed dyn_curved_linear { control_point 0 8; control_point 1 0 } })");
    step(8);
    EXPECT_NEAR(first().orientation.y, 1, 1e-4);
    EXPECT_NEAR(first().zRotation, 9 - 2 * M_PI, 1e-4);
}

TEST_F(AffectorsTest, JoltsComeAtTheirBeatAndWithinBounds) {
    for (const char* affector : {"Randomiser { time_step 0.45; max_deviation_y 3; use_direction false }",
                                 "Line { time_step 0.45; end 1 0 0; drift 1; max_deviation 1.7 }"}) {
        start(burst(40) + "affector " + affector);
        step();
        const std::vector<Vec3> jolted = positions();
        for (const Vec3& position : jolted) EXPECT_TRUE(position.x == 0 && position.length() <= 3) << affector;
        step(2);
        EXPECT_EQ(positions(), jolted) << affector;
        step();
        EXPECT_NE(positions(), jolted) << affector;
    }
}

TEST_F(AffectorsTest, AForceFieldPushesOnlyInsideItsSwingingBox) {
    start(burst(1, "position 70 30 10") + burst(1, "position 420 30 10") +
          "affector ForceField { delta 0.1; ignore_negative_y true; movement 500 0 0 }");
    step();
    EXPECT_TRUE(first().direction.x != 0 && first().direction.y == 0);
    EXPECT_EQ(particles().back()->direction, Vec3::ZERO);
    step(9);
    EXPECT_NE(particles().back()->direction, Vec3::ZERO);
}

TEST(ParticleNoise, IsTheWellKnownOne) {
    int sum = 0;
    for (int i = 0; i < 256; ++i) sum += i * PSNoise3D::permutation[i];
    EXPECT_EQ(sum, 4373588);
    EXPECT_NEAR(PSNoise3D{.octaves = 1}.noise(3.14, 42, 7), 0.13691995878400012, 1e-12);
    EXPECT_EQ(PSNoise3D{}.noise(-3, 5, 1000), 0);
    EXPECT_TRUE(std::isfinite(PSNoise3D{.octaves = 65535, .persistence = 3}.noise(0.1, 0.2, 0.3)));
}

TEST(ParticleCollisions, APairThatTouchesRebounds) {
    PSParticle3D a, b;
    a.position = {2, 0, 0};
    a.direction = {-6, 0, 0};
    PSParticle3DInterParticleCollider collider;
    EXPECT_FALSE(collider.collidePair(a, b));
    collider.adjustment = 2;
    ASSERT_TRUE(collider.collidePair(a, b));
    EXPECT_THAT((std::array{a.direction, b.direction}), ElementsAre(IsAt(3, 0, 0), IsAt(-3, 0, 0)));
}
