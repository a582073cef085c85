#include <thread>

#include "EffectTest.h"
#include "drawing/RenderTexture.h"
#include "effect/drawing/EffectShaderCache.h"
#include "effect/drawing/RibbonEmitterCommand.h"
#include "effect/emitters/RibbonEmitterBase.h"
#include "postprocess/PostProcessManager.h"
#include "renderer/image/Image.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "support/Picture.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class EffectDrawingTest : public EffectTest {
protected:
    void SetUp() override {
        EffectTest::SetUp();
        // Red and green above blue and white.
        Picture cells{16, 16, std::vector<uint32_t>(256)};
        for (int i = 0; i < 256; ++i)
            cells.pixels[i] = std::array{0xFF0000, 0x00FF00, 0x0000FF, 0xFFFFFF}[i / 128 * 2 + i % 16 / 8];
        write("tex/cells.png", cells.png());
        // Clear on the left, opaque on the right.
        std::vector<Color4B> half(256);
        for (int i = 0; i < 256; ++i) half[i] = Color4B(255, 255, 255, i % 16 < 8 ? 0 : 255);
        const auto image = RefPtr<Image>::adopt(new Image);
        image->initWithRawData(reinterpret_cast<const unsigned char*>(half.data()), 1024, 16, 16, 8, false);
        image->saveToFile(root + "/tex/half.png", false, 100);
    }

    /// Shows only this emitter, some steps old.
    Effect3D* show(const std::string& emitter, int steps = 1, bool reversed = true) {
        scene->removeChildByTag(1);
        Effect3D* effect = play(file({emitter}), reversed);
        effect->setTag(1);
        step(steps);
        return effect;
    }
    static std::vector<RibbonStrip::Vertex> stripOf(Effect3D* effect) {
        const RibbonEmitterCommand command(
            static_cast<const RibbonEmitterBase&>(*effect->getEffect().getEmitters()[0]));
        const auto vertices = command.updateVertices(Mat4::IDENTITY);
        return {vertices.begin(), vertices.end()};
    }

    const std::string sized = "size_a5r8vdz 100 40", upright = "corners_cpcnqvu -10 5 0 10 5 0 -10 -5 0 10 -5 0";
    const std::string thin = "scale_ctvr45u 10 10 10 10 10 10", fast = "speedX_buz03gx 0 2000 250 250";
};

}  // namespace

TEST_F(EffectDrawingTest, EachKindOfQuadHasItsShape) {
    scene->getDefaultCamera()->initOrthographic(-64, 64, -64, 64, 0, 1000);
    scene->getDefaultCamera()->setPosition3D({64, 64, 500});
    const struct {
        int type;
        Records birth, life;
        std::vector<int> area;
    } cases[] = {
        {2, {sized}, {}, {34, 52, 60, 24}},
        {2, {sized, "spinLock_ahjwug8 1"}, {}, {34, 52, 60, 24}},
        {3, {sized, "angle_bu8af97 0 90 90"}, {}, {52, 34, 24, 60}},
        {16, {sized, "scale_ctvr45u 50 50 100 100 200 200", "offset_t064i6 10 0 0"}, {}, {59, 40, 30, 48}},
        {6, {sized}, {}, {14, 44, 100, 40}},
        {1, {upright}, {}, {54, 59, 20, 10}},
        {13, {upright, "angle_bu8af97 1 180 180", "offset_t064i6 0 9 0"}, {}, {54, 68, 20, 10}},
        {1, {upright}, {"spin_c7csmdo 0 2000 0 0 1 1125 1125"}, {59, 54, 10, 20}},
        {1,
         {"corners_cpcnqvu -10 0 5 10 0 5 -10 0 -5 10 0 -5", "alongMotion_gz8rw8g"},
         {"speedY_a0n8e1r 0 2000 100 100"},
         {59, 62, 10, 20}},
    };
    for (const auto& [type, birth, life, area] : cases) {
        show(emitter(type, birth, life), 5);
        EXPECT_EQ(litArea(), area) << type << block(birth) << block(life);
    }
}

TEST_F(EffectDrawingTest, PicturesAreTintedCutAndTurned) {
    const struct {
        Records birth, life;
        uint32_t leftTop, rightTop;
    } cases[] = {
        {{}, {}, 0xFF0000, 0x00FF00},
        {{"color_egowrz6 255 128 255 0 255 128 255 0", "brightness_pdx08o 200"}, {}, 0x700000, 0x00FF00},
        {{"grid_cakoxn 16 2 2"}, {}, 0x0000FF, 0x0000FF},
        {{}, {"scroll_aqwocwb 0 2000 16667 0"}, 0x00FF00, 0xFF0000},
        {{"mask_bgvpxhh half tex"}, {}, 0, 0x00FF00},
        {{"cull_en10y60 half tex 100 100"}, {}, 0, 0x00FF00},
        {{"mask_bgvpxhh half tex", "angle_bu8af97 0 180 180", "spinLock_ahjwug8 1"}, {}, 0, 0x0000FF},
        {{"mask_bgvpxhh half tex", "angle_bu8af97 0 180 180", "spinLock_ahjwug8 2"}, {}, 0xFF0000, 0},
    };
    for (auto [birth, life, leftTop, rightTop] : cases) {
        birth.push_back("size_a5r8vdz 100 100");
        show(emitter(2, birth, life, "tex cells"), 3);
        EXPECT_EQ(at(49, 79), leftTop) << block(birth) << block(life);
        EXPECT_EQ(at(79, 79), rightTop) << block(birth) << block(life);
    }
}

TEST_F(EffectDrawingTest, UnitsFollowTheirEffectUnlessTheyStayBehind) {
    for (const auto& [space, left] : {std::pair("unusedFlag1_ciwfp9j", 44), {"worldSpace_bvk48hs", 34}}) {
        show(emitter(2, {sized, space}))->setPositionX(74);
        draw();  // No time has passed.
        EXPECT_THAT(litArea(), ElementsAre(left, 52, 60, 24)) << space;
    }
}

TEST_F(EffectDrawingTest, InTheReversedFrameZRunsTheOtherWay) {
    for (const int type : {2, 15}) {
        for (const bool reversed : {false, true}) {
            Effect3D* effect = show(emitter(type, {"size_a5r8vdz 20 20", "area_rxudx8 2 2 0 0 30 0 0 31",
                                                   "capacity_donbm6v 2 2", "total_bvewy08 2 2"}),
                                    0, reversed);
            effect->setRotation3D({0, 90, 0});
            step(2);
            ASSERT_THAT(litArea(), testing::SizeIs(4));
            EXPECT_NEAR(litArea()[0] + litArea()[2] / 2, reversed ? 34 : 94, 1) << type;
        }
    }
}

TEST_F(EffectDrawingTest, ALineSetLaterIsSeen) {
    Effect3D* effect = show(emitter(7, {"size_a5r8vdz 10 10"}), 2);
    EXPECT_THAT(litArea(), IsEmpty());
    effect->setLine({10, 20, 0}, {110, 20, 0});
    draw();
    EXPECT_THAT(litArea(), ElementsAre(10, 10, 100, 20));
}

TEST_F(EffectDrawingTest, ATrailFadesAndNarrowsBehindItsUnit) {
    Effect3D* effect = show(emitter(10, {red, thin}, {fast}), 3);
    const auto strip = stripOf(effect);
    ASSERT_EQ(strip.size(), 8u);
    EXPECT_EQ(strip[0].position, strip[1].position);
    EXPECT_THAT(strip[1].position, IsNear(Vec3(68, 64 + 5 * 0.975f, 0)));
    EXPECT_EQ(strip[1].color, Color4B(255, 0, 0, 248));
    EXPECT_EQ(strip[1].texCoord, Vec2(1, 0));
    EXPECT_EQ(strip[6].texCoord, Vec2(0, 1));
    EXPECT_THAT(litArea(), ElementsAre(68, 59, 8, 10));

    effect->setPositionX(74);
    draw();
    EXPECT_THAT(litArea(), ElementsAre(68, 59, 18, 10)) << "its head stays with the unit";

    effect->setPositionX(0);
    effect->setPositionY(10);
    step(2);
    EXPECT_THAT(litArea(), ElementsAre(16, 5, 4, 10)) << "a jump starts it anew";
}

TEST_F(EffectDrawingTest, RibbonsLieAsTheirModeSays) {
    for (const auto& [mode, side] : {std::pair("0", Vec3(0, 5, 0)), {"1", {-3, 4, 0}}, {"3", {0, 0, 5}}}) {
        const Records birth{thin, "evenWidth_4tpvwm", "swapUV_q0ykum 1", "tileStep_fvr1w22 25",
                            std::string("ribbonMode_ahrydhu ") + mode};
        const auto strip =
            stripOf(show(emitter(10, birth, {"speedX_buz03gx 0 2000 400 400", "speedY_a0n8e1r 0 2000 300 300"}), 2));
        ASSERT_EQ(strip.size(), 6u);
        EXPECT_THAT((strip[3].position - strip[4].position) / 2, IsNear(side)) << mode;
        EXPECT_EQ(strip[4].texCoord, Vec2(1, -0.25f));
    }
}

TEST_F(EffectDrawingTest, ATrailIsSeenWhileItsEffectIsOutOfView) {
    Effect3D* effect = show(emitter(10, {red, thin, "breakDistance_hy7e1q 1000"}));
    effect->setPositionX(500);
    step();
    draw();  // A frame without a step.
    EXPECT_NE(at(100, 64), 0u);
}

TEST_F(EffectDrawingTest, AJoinRunsThroughItsUnitsWhileTheyFitIntoADraw) {
    const auto join = [&](const std::string& count) {
        return show(
            emitter(15, {thin, "evenWidth_4tpvwm", "joinDistance_bf5unr1 2", "area_rxudx8 2 3 -20 0 0 20 0 0 21 0 0",
                         "capacity_donbm6v " + count, "total_bvewy08 " + count}));
    };
    const auto strip = stripOf(join("3 3"));
    ASSERT_EQ(strip.size(), 8u);
    EXPECT_EQ(strip[3].color.a, 252);
    EXPECT_EQ(strip[5].color.a, 0) << "too near to the one before";
    EXPECT_THAT(litArea(), ElementsAre(44, 59, 41, 10));
    EXPECT_EQ(stripOf(join("1023 1023")).size(), 2048u);
    EXPECT_THAT(stripOf(join("1024 1024")), IsEmpty());
}

TEST_F(EffectDrawingTest, LowerLayersLieOnTopAndLaterEmittersToo) {
    const std::string green = "color_egowrz6 255 0 255 0 255 0 255 0";
    const auto layered = [](const std::string& layer, const Records& emitters) {
        return "6 2 box_acjhqx7 2 2 2 1 1 1 sortLayer_aeq47d4 " + layer + " " + block(emitters);
    };
    Effect3D* top = play(layered("0", {emitter(2, {sized, green}), emitter(2, {sized, red})}));
    play(layered("2", {emitter(2, {sized})}));
    step();
    EXPECT_EQ(at(64, 64), 0xFF0000);
    top->enablePriorDraw(1);
    step();
    EXPECT_EQ(at(64, 64), 0xFFFFFF);
}

TEST_F(EffectDrawingTest, AProgramCanBeMadeAfterAThreadWasRefusedIt) {
    EffectShaderCache* programs = EffectShaderCache::getInstance();
    programs->clearPrograms();
    const auto make = [&] { return programs->getGLProgram(EffectShaderCache::Family::QUADS, 0); };
    std::thread([&] { EXPECT_THROW(make(), std::runtime_error); }).join();
    EXPECT_TRUE(make());
}

TEST_F(EffectDrawingTest, GlowsWithBloom) {
    Effect3D* effect = show(emitter(2, {sized, red}));
    PostProcessManager::getInstance()->enableBloomEffect(0, 50, 3.5f, 1);
    draw();
    EXPECT_EQ(at(64, 78), 0u);
    effect->enableRenderFlags(EFFECT_BLOOM);
    draw();
    EXPECT_NE(at(64, 78), 0u);
}

TEST_F(EffectDrawingTest, ACaptureShowsItUnlessItIsTakenDownFirst) {
    Effect3D* effect = show(emitter(2, {sized, red}));
    const auto captured = [&](const std::function<void()>& meanwhile) {
        RenderTexture* canvas = RenderTexture::create(size, size, PixelFormat::RGBA8888, 0);
        canvas->beginWithClear(Color4F::BLACK, 1, 0);
        effect->Node::visit();  // Without a camera it draws nothing.
        scene->queueRender();
        canvas->end();
        meanwhile();
        canvas->render();
        return RefPtr<Image>::adopt(canvas->newImage(false))->getData()[(64 * size + 64) * 4];
    };
    EXPECT_EQ(captured([] {}), 255);
    EXPECT_EQ(captured([&] { effect->getEffect().disable(); }), 0);
}
