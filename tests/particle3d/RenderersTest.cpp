#include "ParticleScriptTest.h"
#include "base/Configuration.h"
#include "particle3d/renderers/PSRender.h"
#include "particle3d/renderers/PSRibbonTrail.h"
#include "renderer/gl.h"
#include "renderer/image/Image.h"
#include "renderer/textures/TextureCache.h"
#include "support/Picture.h"

using namespace engine;

namespace {

constexpr uint32_t black = 0, red = 0xFF0000, green = 0x00FF00, blue = 0x0000FF, white = 0xFFFFFF;

class RenderersTest : public ParticleScriptTest {
protected:
    void SetUp() override {
        ParticleScriptTest::SetUp();
        // Four cells: red, green, and below them blue, white.
        Picture cells{16, 16, {}};
        for (int i = 0; i < 256; ++i)
            cells.pixels.push_back(std::array{red, green, blue, white}[i / 128 * 2 + i / 8 % 2]);
        writeFile(tempFolder() + "cells.png", cells.png());
        materials +=
            "material cells { technique { pass { scene_blend alpha_blend; texture_unit { texture cells.png } } } }";
        // Far from the origin, where the eye is without a camera: bands turn towards that.
        stage->setPosition3D({100, 100, -5000});
    }

    void draw(Node& node) {
        Mat4 projection;
        Mat4::createOrthographicOffCenter(0, width, 0, height, 0, 10000, &projection);
        director->loadMatrix(Director::MATRIX_STACK_PROJECTION, projection);
        glViewport(0, 0, width, height);
        Renderer& renderer = *director->getRenderer();
        renderer.clear();
        renderer.drawnBatches = 0;
        node.visit(&renderer, Mat4::IDENTITY, 0);
        renderer.render(false);
    }
    /// From the system's place.
    uint32_t shown(int x, int y) {
        draw(*stage);
        return pixel(100 + x, 100 + y);
    }
    static uint32_t pixel(int x, int y) {
        uint8_t rgba[4];
        glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
        return rgba[0] << 16 | rgba[1] << 8 | rgba[2];
    }
};

}  // namespace

TEST_F(RenderersTest, BillboardsShowTheirPictureAsTheyAreTold) {
    const char* quarterTurn = "affector TextureRotator { rotation 1.5708; rotation_speed 0 }";
    const struct {
        const char *renderer, *emitter, *affector;
        int x, y;
        uint32_t colour;
    } cases[] = {
        {"", "", "", -12, 12, red},
        {"", "", "", 23, -23, white},
        {"", "", "", 27, -23, black},
        {"", "colour 0 1 1 1", "", 12, -12, 0x00FFFF},
        {"billboard_origin top_left", "", "", 37, -12, green},
        {"billboard_origin bottom_right", "", "", -37, 12, blue},
        {"texture_coords_rows 2; texture_coords_columns 2", "texture_coords 2", "", 12, 12, blue},
        {"texture_coords_rows 0; texture_coords_columns 65536", "texture_coords 2", "", 12, 12, green},
        {"", "", quarterTurn, -12, 12, green},
        {"billboard_rotation_type vertex", "particle_height 150", quarterTurn, 60, 12, red},
        {"billboard_type oriented_common; common_direction 2 0 0", "", "", 12, 12, red},
        {"billboard_type oriented_self", "direction -1 0 0; velocity 1", "", 12, 12, white},
        {"billboard_type oriented_shape", "orientation 0 0 -1 0", "", 12, 12, blue},
        {"billboard_type perpendicular_common; common_direction 0 0 -1", "", "", 12, 12, red},
        {"billboard_type perpendicular_self", "direction 0 0 -1", "", 12, 12, red},
    };
    for (const auto& [renderer, emitter, affector, x, y, colour] : cases) {
        start(std::string("material cells; renderer Billboard {") + renderer + "}" + burst(1, emitter) + affector);
        step();
        EXPECT_EQ(shown(x, y), colour) << renderer << " " << emitter;
    }
}

TEST_F(RenderersTest, SolidsHaveTheirOutlineHoweverManyThereAre) {
    for (const auto& [kind, count, corner] : {std::tuple("Box", 9000, green), {"Sphere", 300, black}}) {
        start(std::string("visual_particle_quota 10000; renderer ") + kind + " { }" +
              burst(count, "position -500 0 0") + "emitter Point { emission_rate 4; velocity 0; colour 0 1 0 1 }");
        step();
        EXPECT_EQ(shown(0, 0), black) << kind;
        step();
        EXPECT_EQ(shown(-22, 0), green) << kind;
        EXPECT_EQ(shown(22, 22), corner) << kind;
        EXPECT_EQ(shown(28, 0), black) << kind;
        EXPECT_EQ(director->getRenderer()->drawnBatches, 1);
    }
}

TEST_F(RenderersTest, ModelsAreStretchedToTheirParticles) {
    writeTriangle("shard.c3b");
    start("material plain; renderer Entity { mesh_name shard.mesh }" + burst(1, "colour 0 1 0 1") +
          burst(1, "colour 1 0 0 1; position -60 0 0; all_particle_dimensions 20"));
    step();
    EXPECT_EQ(shown(40, 5), green);
    EXPECT_EQ(shown(30, 30), black);
    EXPECT_EQ(shown(-55, 5), red);
    EXPECT_EQ(shown(-35, 5), black);

    start("material plain; renderer Entity { mesh_name missing.mesh }" + burst(1));
    step();
    EXPECT_EQ(shown(5, 5), black);
}

TEST_F(RenderersTest, ATrailLiesBehindItsParticleAndGoesWithIt) {
    start(R"(renderer RibbonTrail { ribbontrail_length 40; ribbontrail_width 10; colour_change 0 0 0 0
                                    random_initial_colour false; initial_colour 1 0 0 1 })" +
          burst(1, "velocity 80; time_to_live 1.25") + burst(1, "position 50 0 0"));
    for (int round = 0; round < 2; ++round) {
        step(9);
        EXPECT_EQ(shown(3, 76), red);
        EXPECT_EQ(shown(-3, 52), red);
        EXPECT_EQ(shown(8, 60), black);
        EXPECT_EQ(shown(0, 35), black);
        system->startParticleSystem();
    }
    step(11);
    EXPECT_EQ(shown(0, 76), black);
}

TEST_F(RenderersTest, TrailsFadeFasterWithMoreParticles) {
    const auto redAfterASecond = [&](int others) {
        start(
            R"(renderer RibbonTrail { random_initial_colour false; colour_change 0.25 0 0 0; ribbontrail_length 100 })" +
            burst(1, "velocity 80") + burst(others, "position 50 0 0"));
        step(8);
        return static_cast<int>(shown(0, 5) >> 16);
    };
    EXPECT_NEAR(redAfterASecond(0), 245, 11);
    EXPECT_NEAR(redAfterASecond(7), 170, 15);
}

TEST(RibbonTrail, KeepsItsLengthThroughJumpsAndOddSettings) {
    for (const auto& [elements, length] : {std::pair(10, 100.0f), {0, 100}, {1 << 30, 100}, {10, 0}, {10, -5}}) {
        PSBillboardChain chains;
        chains.setMaxChainElements(elements);
        chains.addChain();
        PSRibbonTrail trail(chains, length);
        for (const float x : {0.0f, 25.0f, 1e30f, 5000.0f}) trail.updateTrail(0, {{}, {x, 0, 0}, 1});
        EXPECT_EQ(chains.getChainElement(0, 0).position.x, 5000);
        const float tail = chains.getChainElement(0, chains.getNumChainElements(0) - 1).position.x;
        EXPECT_LE(std::abs(tail - 5000), std::abs(length) + 1) << elements << " " << length;
    }
}

TEST_F(RenderersTest, ABandNarrowsAndShowsThePartOfThePictureThatItsElementsName) {
    PSBillboardChain chains;
    chains.addChain();
    chains.otherTexCoordRange = {0.6f, 0.9f};
    for (const float y : {-40.0f, 40.0f}) chains.addChainElement(0, {Vec4::ONE, {100, 100 + y, -5000}, 40, 0.75f});
    PSRibbonTrail(chains, 100).fade(0, {}, 100);
    start("");
    ParticleMesh mesh;
    mesh.loadTexture(tempFolder() + "cells.png");
    chains.fill(mesh, false);
    mesh.submitDraw({*director->getRenderer(), *system, Mat4::IDENTITY}, BlendFunc::DISABLE);
    EXPECT_EQ(shown(-14, 35), green);
    EXPECT_EQ(pixel(100, 80), green);
    EXPECT_EQ(pixel(86, 80), black);
}

TEST_F(RenderersTest, AResetLoadsThePictureAnew) {
    start("material cells; renderer Billboard { }" + burst(1));
    step();
    writeFile(tempFolder() + "cells.png", Picture{1, 1, {blue}}.png());
    TextureCache::getInstance()->removeAllTextures();
    EXPECT_EQ(shown(-12, 12), red);
    technique().getRender()->reset();
    EXPECT_EQ(shown(-12, 12), blue);
}

TEST_F(RenderersTest, ABeamReachesFromTheSystemToItsParticle) {
    const auto startBeam = [&](const std::string& settings) {
        start("default_particle_width 10; renderer Beam { beam_jump_segments true;" + settings + "}" +
              burst(1, "position 100 0 0; colour 0 0 1 1"));
        step();
    };
    startBeam("beam_deviation 0; number_of_segments 5000; use_vertex_colours true");
    EXPECT_EQ(shown(5, 3), blue);
    EXPECT_EQ(shown(85, -3), blue);
    EXPECT_EQ(shown(50, 8), black);
    startBeam("beam_deviation 0; max_elements 0");
    EXPECT_EQ(shown(40, 0), white);
    startBeam("beam_deviation 200; number_of_segments 1");
    EXPECT_EQ(shown(50, 0), black);
}

TEST_F(RenderersTest, OldTexturesChangeOnlyTheirOwnTechniqueAndLastThroughAPurge) {
    const uint8_t veil[] = {255, 255, 255, 128};
    const auto image = RefPtr<Image>::adopt(new Image);
    image->initWithRawData(veil, sizeof veil, 1, 1, 8, false);
    ASSERT_TRUE(image->saveToFile(tempFolder() + "veil.png", false, 100));
    materials = "material veil { technique { pass { scene_blend alpha_blend; texture_unit { texture veil.png } } } }";
    for (const bool old : {true, false}) {
        startSystem("technique T { material veil; renderer Billboard { }" + burst(1, "colour 0 0 1 0.5") + "}", old);
        EXPECT_EQ(technique().blendFunc, old ? BlendFunc::ALPHA_PREMULTIPLIED : BlendFunc::ALPHA_NON_PREMULTIPLIED);
        TextureCache::getInstance()->removeAllTextures();
        step(10);
        EXPECT_NEAR(shown(0, 0), 64, 1) << old;
        system->setOpacity(128);
        EXPECT_NEAR(shown(0, 0), 32, 1) << old;
    }
    Configuration::getInstance()->setImageNeedPremultipliedAlpha(false);
    start("material veil; renderer Beam { }");
    EXPECT_FALSE(Configuration::getInstance()->isImageNeedPremultipliedAlpha());
    Configuration::getInstance()->setImageNeedPremultipliedAlpha(true);
}

TEST_F(RenderersTest, QueueGroupsOrderTechniquesAndCarriedOnesAreDrawn) {
    startSystem("technique A { renderer Billboard { render_queue_group 3; render_queue_group 0 }" +
                burst(1, "colour 1 0 0 1") + "}" + "technique B { renderer Billboard { render_queue_group 2 }" +
                burst(1, "colour 0 1 0 1") + "}" + "technique C { material cells; renderer Billboard { }" + burst(1) +
                "}" + "technique T {" + burst(1, "emits technique_particle C; position 80 0 0") + "}");
    step();
    EXPECT_EQ(shown(0, 0), red);
    EXPECT_EQ(shown(92, -12), white);
    system->setColor({0, 0, 255});
    EXPECT_EQ(shown(92, -12), blue);
}

TEST_F(RenderersTest, CarriedTechniquesFollowTheSystemsZOrderAndColourBothWays) {
    startSystem("technique C { renderer Billboard { }" + burst(1, "colour 0 1 0 1") + "} technique T {" +
                burst(1, "emits technique_particle C; position 10 0 0") +
                "} technique A { renderer Billboard { render_queue_group 1 }" + burst(1, "colour 1 0 0 1") + "}");
    system->setGlobalZOrder(1);
    system->setColor({0, 0, 0});
    step();
    system->setGlobalZOrder(0);
    system->setColor({255, 255, 255});
    EXPECT_EQ(shown(0, 0), red);
    EXPECT_EQ(shown(30, 0), green);
}
