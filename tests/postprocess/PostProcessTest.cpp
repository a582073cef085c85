#include <gmock/gmock.h>

#include "drawing/LayerColor.h"
#include "drawing/ScissorNode.h"
#include "postprocess/PostProcessManager.h"
#include "renderer/GLStateCache.h"
#include "renderer/commands/MeshCommand.h"
#include "renderer/gl.h"
#include "renderer/targets/RenderTarget.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "support/GLTest.h"
#include "support/PlainView.h"

using namespace engine;
using testing::AllOf;
using testing::Gt;
using testing::Lt;

namespace {

/// Gives what it queues to bloom as well.
struct GlowingLayer : LayerColor {
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override {
        LayerColor::draw(renderer, transform, flags);
        Bloom* bloom = PostProcessManager::getInstance()->getBloom(*renderer);
        if (bloom) bloom->addCommand(renderer->getRenderQueue(0).getGroup(RenderQueue::ZERO_ORDER).back());
    }
};

/// A pane of thick glass over the lower half of the scene.
struct Pane : Node {
    Pane() {
        const float corners[3][12] = {{-64, 32}, {128, 32}, {32, -200}};
        const uint16_t order[] = {0, 1, 2};
        const uint32_t white = 0xFFFFFFFF;
        glGenBuffers(2, buffers);
        for (const auto& [buffer, bytes] : {std::pair(buffers[0], std::as_bytes(std::span<const float>(*corners, 36))),
                                            std::pair(buffers[1], std::as_bytes(std::span<const uint16_t>(order)))}) {
            glBindBuffer(GL_ARRAY_BUFFER, buffer);
            glBufferData(GL_ARRAY_BUFFER, bytes.size(), bytes.data(), GL_STATIC_DRAW);
        }
        glBindBuffer(GL_ARRAY_BUFFER, 0);
        texture->initWithData(&white, 4, PixelFormat::RGBA8888, 1, 1, {1, 1});
    }
    void draw(Renderer* renderer, const Mat4& transform, uint32_t) override {
        Refraction* refraction = PostProcessManager::getInstance()->getRefraction(*renderer);
        if (!refraction) return;
        command.init(0, texture->getName(), refraction->getRefractionState(), refraction->getStateBlock(), buffers[0],
                     buffers[1], GL_TRIANGLES, GL_UNSIGNED_SHORT, 3, transform);
        refraction->addCommand(&command);
    }

    unsigned buffers[2];
    RefPtr<Texture2D> texture = RefPtr<Texture2D>::adopt(new Texture2D);
    MeshCommand command;
};

/// A black scene of 64 x 64 pixels.
class PostProcessTest : public GLTest {
protected:
    static constexpr int size = 64;

    void SetUp() override {
        director->setOpenGLView(PlainView::ofSize(size, size));
        director->setProjection(Director::PROJECTION_2D);
        Camera::setDefaultViewport({0, 0, size, size});
        scene = Scene::create();
        director->runWithScene(scene);
        director->updateWithoutDrawing();
    }
    void TearDown() override {
        EXPECT_TRUE(GLStateCache::matchesGL());
        director->reset();
        director->initValues();
        EXPECT_EQ(glGetError(), unsigned(GL_NO_ERROR));
    }

    template <typename Kind = LayerColor>
    static Node* addBox(Node* parent, const Color4B& color, const Rect& place) {
        const auto box = RefPtr<Kind>::adopt(new Kind);
        box->initWithColor(color, place.size.width, place.size.height);
        box->setPosition(place.origin);
        parent->addChild(box);
        return box;
    }
    static GLProgramState* programThatGives(const std::string& color) {
        const char* vertex =
            "attribute vec4 a_position; attribute vec2 a_texCoord; varying vec2 place;"
            "void main() { gl_Position = a_position; place = a_texCoord; }";
        const std::string fragment =
            "varying vec2 place; void main() { vec4 c = texture2D(CC_Texture0, place); gl_FragColor = " + color + "; }";
        return GLProgramState::create(GLProgram::createWithByteArrays(vertex, fragment.c_str()));
    }
    /// Draws a frame. From the lower left corner, as 0xRRGGBB.
    uint32_t at(int x, int y) {
        director->getRenderer()->clear();
        scene->render(director->getRenderer());
        uint8_t pixel[4];
        glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
        return static_cast<uint32_t>(pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
    }

    const Color4B red{255, 0, 0, 255}, blue{0, 0, 255, 255};
    Director* director = Director::getInstance();
    PostProcessManager* effects = PostProcessManager::getInstance();
    Scene* scene = nullptr;
};

}  // namespace

TEST(BloomTaps, AreMergedInPairsAndFaintOnesLeftOut) {
    const std::vector<Vec2> taps = Bloom::computeOffsetsAndWeights(6, 3.5f);
    const Vec2 expected[] = {{0, 0.5507f}, {1.3751f, 0.3717f}, {3.2331f, 0.0776f}};
    ASSERT_EQ(taps.size(), 3u);
    for (size_t i = 0; i < taps.size(); ++i) EXPECT_LT(taps[i].distance(expected[i]), 2e-4) << i;
    EXPECT_EQ(Bloom::computeOffsetsAndWeights(1, 3.5f).size(), 1u);
    EXPECT_EQ(Bloom::computeOffsetsAndWeights(120, 3.5f).size(), 23u);
    EXPECT_TRUE(Bloom::computeOffsetsAndWeights(477, 3.5f).empty());
}

TEST_F(PostProcessTest, CustomEffectsChainInTheOrderOfTheirFirstEnabling) {
    addBox(scene, red, {0, 0, 32, 32});
    GLProgramState* rotate = programThatGives("c.brga");
    effects->enableCustomEffect("z", rotate, 1);
    effects->enableCustomEffect("a", programThatGives("vec4(c.rg, c.g, c.a)"), 1);
    EXPECT_EQ(at(8, 8), 0x00FFFFu);
    EXPECT_EQ(at(8, 56), 0u) << "the picture stands upright";

    effects->disableCustomEffect("z", false);
    EXPECT_EQ(at(8, 8), 0xFF0000u);
    effects->enableCustomEffect("z", rotate, 1);
    EXPECT_EQ(at(8, 8), 0x00FFFFu);
    effects->enableCustomEffect("z", rotate, 2);
    EXPECT_EQ(at(8, 8), 0xFF0000u) << "it is for another camera";
}

TEST_F(PostProcessTest, EarlierCamerasShowThroughAndScissorsHoldInAShiftedViewport) {
    Camera::setDefaultViewport({20, 10, size, size});
    addBox(scene, blue, {0, 0, size, size});
    Camera* second = Camera::createOrthographic(0, size, 0, size, -10, 10);
    second->setCameraFlag(2);
    second->setOrder(5);
    scene->addChild(second);
    ScissorNode* window = ScissorNode::createWithSize({16, 16});
    addBox(window, {255, 0, 0, 128}, {0, 0, size, size});
    scene->addChild(window);
    window->setCameraMask(2, true);

    effects->enableCustomEffect("green", programThatGives("c.grba"), 2);
    effects->enableFxaaEffect(2);
    EXPECT_EQ(at(22, 12), 0x00807Fu);
    EXPECT_EQ(at(40, 12), 0x0000FFu);
}

TEST_F(PostProcessTest, AChainMakesItsTexturesOnceAndAnewAfterAResize) {
    addBox(scene, red, {0, 0, size, size});
    effects->enableRadialBlurEffect(1, {0.5f, 0.5f}, 2, 20);
    effects->enableCustomEffect("rotate", programThatGives("c.brga"), 1);
    const auto nextObjectId = [] { return Node::create()->getObjectId(); };
    at(0, 0);
    const int before = nextObjectId();
    EXPECT_EQ(at(32, 32), 0x00FF00u);
    EXPECT_EQ(nextObjectId(), before + 1);

    Camera::setDefaultViewport({0, 0, 200, 200});
    EXPECT_EQ(at(190, 190), 0x00FF00u);
}

TEST_F(PostProcessTest, RadialBlurSmearsAndAntiAliasingSoftensSlantedEdges) {
    Node* box = addBox(scene, red, {0, 0, 8, size});
    effects->enableRadialBlurEffect(1, {0.5f, 0.5f}, 4, 20);
    EXPECT_THAT(at(8, 32), AllOf(Gt(0x200000u), Lt(0xE00000u)));
    effects->disableRadialBlurEffect(false);

    box->setRotation(5);
    const auto softPixels = [&] {
        int count = 0;
        for (int y = 20; y < 44; ++y) count += at(8, y) >> 16 != 0 && at(8, y) >> 16 != 255;
        return count;
    };
    EXPECT_EQ(softPixels(), 0);
    effects->enableFxaaEffect(1);
    EXPECT_GT(softPixels(), 4);
}

TEST_F(PostProcessTest, BloomAddsABlurredGlowAlsoInsideAChain) {
    addBox<GlowingLayer>(scene, red, {24, 24, 16, 16});
    addBox(scene, blue, {0, 0, 8, 8});
    effects->enableBloomEffect(0, 100, 3.5f, 0.5f);
    const uint32_t glow = at(41, 32);
    EXPECT_THAT(glow, AllOf(Gt(0x200000u), Lt(0xA00000u)));
    EXPECT_EQ(at(9, 4), 0u);

    effects->enableCustomEffect("rotate", programThatGives("c.brga"), 1);
    EXPECT_EQ(at(41, 32), glow >> 8);
    effects->disableCustomEffect("rotate", true);

    effects->enableBloomEffect(1, 100, 3.5f, 0.5f);
    EXPECT_THAT(at(41, 32), AllOf(Gt(0u), testing::Ne(glow)));
    effects->enableBloomEffect(0, 1e9f, 3.5f, 0.5f);
    EXPECT_EQ(at(41, 32), 0u) << "a set-up that failed is left out";
    effects->enableBloomEffect(0, 100, 3.5f, 0.5f);
    effects->disableBloomEffect(false);
    EXPECT_EQ(at(41, 32), 0u);
}

TEST_F(PostProcessTest, RefractionShiftsThePictureBehindItsShapes) {
    addBox(scene, red, {32, 0, 32, size});
    scene->addChild(RefPtr<Pane>::adopt(new Pane));
    effects->enableRefractEffect(25);
    EXPECT_EQ(at(20, 8), 0xFF0000u);
    EXPECT_EQ(at(12, 8), 0u);
    EXPECT_EQ(at(20, 56), 0u);
    EXPECT_EQ(at(40, 56), 0xFF0000u);
}

TEST_F(PostProcessTest, AStateWithoutAProgramIsNoEffect) {
    addBox(scene, red, {0, 0, 32, 32});
    effects->enableCustomEffect("empty", GLProgramState::create(RefPtr<GLProgram>::adopt(new GLProgram)), 1);
    EXPECT_EQ(at(8, 8), 0xFF0000u);
    EXPECT_EQ(at(40, 40), 0u);
}
