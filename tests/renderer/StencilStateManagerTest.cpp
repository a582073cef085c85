#include "renderer/StencilStateManager.h"

#include "DrawTest.h"
#include "math/Mat4.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/targets/FrameBuffer.h"
#include "renderer/targets/RenderTarget.h"

using namespace engine;
using namespace engine::experimental;

namespace {

class StencilStateManagerTest : public DrawTest {
protected:
    void SetUp() override {
        DrawTest::SetUp();
        frameBuffer = FrameBuffer::create(0, size, size);
        frameBuffer->attachRenderTarget(RenderTarget::create(size, size));
        frameBuffer->attachDepthStencilTarget(RenderTargetDepthStencil::create(size, size));
        frameBuffer->setClearColor({});
        frameBuffer->applyFBO();
        frameBuffer->clearFBO(false);
    }
    void TearDown() override {
        EXPECT_FALSE(glIsEnabled(GL_STENCIL_TEST)) << "the state before is put back";
        frameBuffer->restoreFBO();
        DrawTest::TearDown();
    }

    /// From the left edge, as wide as told.
    static void fill(float width, const Vec4& color, const char* program = ProgramKey::POSITION_COLOR) {
        drawQuad(width, size, color,
                 [=] { GLProgramState::getOrCreateWithGLProgramName(program)->apply(Mat4::IDENTITY); });
    }
    static void clip(float shapeWidth, const std::function<void()>& drawContent, bool inverted = false) {
        StencilStateManager stencil;
        stencil.setInverted(inverted);
        stencil.onBeforeVisit();
        fill(shapeWidth, blue);
        stencil.onAfterDrawStencil();
        drawContent();
        stencil.onAfterVisit();
    }
    /// The colours of the four quarters, from left to right.
    static void expectQuarters(const Vec4& first, const Vec4& second, const Vec4& third, const Vec4& fourth) {
        EXPECT_TRUE(sameColor(pixel(2, 8), first));
        EXPECT_TRUE(sameColor(pixel(6, 8), second));
        EXPECT_TRUE(sameColor(pixel(10, 8), third));
        EXPECT_TRUE(sameColor(pixel(14, 8), fourth));
    }

    Renderer renderer;
    RefPtr<FrameBuffer> frameBuffer;
};

}  // namespace

TEST_F(StencilStateManagerTest, ClippingsNest) {
    clip(12, [] {
        clip(8, [] {
            clip(
                4, [] { fill(16, red); }, true);
        });
        fill(4, green);
    });
    expectQuarters(green, red, none, none);

    // Where no bit is left, the clippings around still count.
    const std::function<void(int)> clipDeeper = [&](int depth) {
        clip(12, [&] { depth == 40 ? fill(16, blue) : clipDeeper(depth + 1); });
    };
    clipDeeper(0);
    expectQuarters(blue, blue, blue, none);
}

TEST_F(StencilStateManagerTest, TransparentPixelsOfTheShapeDoNotCount) {
    StencilStateManager stencil;
    stencil.setAlphaThreshold(0.5f);
    stencil.onBeforeVisit();
    const auto texture = makeTexture(2, 1, {0xFFFFFF66, 0xFFFFFF99});
    GLStateCache::bindTexture2D(texture->getName());
    fill(size, Vec4::ONE, ProgramKey::POSITION_TEXTURE_COLOR_ALPHA_TEST_NO_MV);
    stencil.onAfterDrawStencil();
    fill(size, red);
    stencil.onAfterVisit();
    expectQuarters(none, none, red, red);
}

TEST_F(StencilStateManagerTest, AHeldBitOutlivesClippings) {
    StencilStateManager held;
    held.acquireStencilLayer();
    held.clearStencilValueAndDrawStencilKeepContent();
    fill(4, red);
    held.onEndStencilTest();

    clip(8, [] { clip(16, [] { fill(16, green); }); });
    expectQuarters(green, green, none, none);

    held.beginDrawStencilKeepContent();
    fill(8, red);
    held.onBeginDrawStencilNotRepeat();
    fill(12, blue);
    held.onEndStencilTest();
    held.onBeginOccupiedStencilTest();
    fill(16, green);
    held.releaseStencilLayer();
    expectQuarters(red, red, blue, green);
}
