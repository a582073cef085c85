#include "renderer/targets/FrameBuffer.h"

#include "DrawTest.h"
#include "platform/GLView.h"
#include "renderer/GLStateCache.h"
#include "renderer/GraphicsCard.h"
#include "renderer/RenderState.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/targets/RenderTarget.h"
#include "renderer/targets/RenderTargetDepthTexture.h"
#include "renderer/targets/RenderTargetRenderBuffer.h"
#include "support/PlainView.h"

using namespace engine;
using namespace engine::experimental;

namespace {

using StateBlock = RenderState::StateBlock;

class FrameBufferTest : public DrawTest {
protected:
    static Vec4 clearedTo(FrameBuffer& frameBuffer, const Color4F& color) {
        frameBuffer.setClearColor(color);
        frameBuffer.clearFBO(true);
        frameBuffer.applyFBO();
        const Vec4 result = pixel(3, 3);
        frameBuffer.restoreFBO();
        return result;
    }
    static float depthOf(FrameBuffer& frameBuffer) {
        float depth = -1;
        frameBuffer.applyFBO();
        glReadPixels(0, 0, 1, 1, GL_DEPTH_COMPONENT, GL_FLOAT, &depth);
        frameBuffer.restoreFBO();
        return depth;
    }

    FrameBuffer& frameBuffer = *FrameBuffer::create(0, 8, 8);
};

}  // namespace

TEST_F(FrameBufferTest, DrawsIntoWhateverIsAttached) {
    RenderTarget* texture = RenderTarget::create(8, 8);
    EXPECT_TRUE(frameBuffer.attachRenderTarget(texture));
    EXPECT_TRUE(sameColor(clearedTo(frameBuffer, {1, 0, 0, 1}), {1, 0, 0, 1}));
    EXPECT_EQ(texture->getTexture()->getPixel(3, 3), Color4B::RED);
    const unsigned binding = getGLInteger(GL_FRAMEBUFFER_BINDING);
    EXPECT_EQ(frameBuffer.applyFBO(), binding);
    frameBuffer.restoreFBO();
    EXPECT_TRUE(sameColor(pixel(3, 3), {0, 0, 0, 0})) << "the one that was bound before is bound again";

    EXPECT_TRUE(frameBuffer.attachRenderTarget(RenderTargetRenderBuffer::create(8, 8)));
    EXPECT_TRUE(sameColor(clearedTo(frameBuffer, {0, 1, 0, 1}), {0, 1, 0, 1}));
    EXPECT_EQ(texture->getTexture()->getPixel(3, 3), Color4B::RED);

    GraphicsCard::getInstance()->setSupportsOESDepthTexture(true);
    ASSERT_TRUE(frameBuffer.attachRenderTarget(RenderTargetDepthTexture::create(8, 8)));
    GraphicsCard::getInstance()->setSupportsOESDepthTexture(false);
    frameBuffer.clearFBO(true);
    EXPECT_EQ(depthOf(frameBuffer), 1);

    EXPECT_TRUE(frameBuffer.attachRenderTarget(texture));
    EXPECT_TRUE(sameColor(clearedTo(frameBuffer, {0, 0, 1, 1}), {0, 0, 1, 1}));
}

TEST_F(FrameBufferTest, RefusesWhatDoesNotFit) {
    RenderTarget* texture = RenderTarget::create(8, 8);
    frameBuffer.attachRenderTarget(texture);
    EXPECT_FALSE(frameBuffer.attachRenderTarget(RenderTarget::create(8, 4)));
    EXPECT_FALSE(frameBuffer.attachRenderTarget(nullptr));
    EXPECT_EQ(frameBuffer.getRenderTarget(), texture);
    frameBuffer.attachDepthStencilTarget(RenderTargetDepthStencil::create(4, 8));
    EXPECT_EQ(frameBuffer.getDepthStencilTarget(), nullptr);

    const unsigned tooLarge = 1 << 20;
    EXPECT_EQ(RenderTarget::create(tooLarge, tooLarge), nullptr);
    EXPECT_EQ(RenderTargetRenderBuffer::create(1, tooLarge), nullptr);
    EXPECT_EQ(RenderTargetDepthStencil::create(tooLarge, 1), nullptr);
}

TEST_F(FrameBufferTest, DepthWritesAreOffAfterDepthIsCleared) {
    frameBuffer.attachRenderTarget(RenderTarget::create(8, 8));
    GLStateCache::set(DrawSetting::DEPTH_WRITE, true);
    frameBuffer.clearFBO(true);
    EXPECT_TRUE(GLStateCache::get(DrawSetting::DEPTH_WRITE)) << "there was no depth to clear";

    frameBuffer.attachDepthStencilTarget(RenderTargetDepthStencil::create(8, 8));
    StateBlock::defaultState().setDepthWrite(true, false);
    frameBuffer.clearFBO(true);
    EXPECT_FALSE(GLStateCache::get(DrawSetting::DEPTH_WRITE));
    EXPECT_FALSE(StateBlock::defaultState().isDepthWrite());
    EXPECT_EQ(depthOf(frameBuffer), 1);
}

TEST_F(FrameBufferTest, TheWindowsOwnTakesNoTargets) {
    const auto view = RefPtr<GLView>::adopt(new PlainView);
    EXPECT_EQ(FrameBuffer::getOrCreateDefaultFBO(nullptr), nullptr);
    const unsigned window = getGLInteger(GL_FRAMEBUFFER_BINDING);
    FrameBuffer* own = FrameBuffer::getOrCreateDefaultFBO(view);
    EXPECT_EQ(FrameBuffer::getOrCreateDefaultFBO(view), own);
    EXPECT_FALSE(own->attachRenderTarget(RenderTarget::create(8, 8)));
    frameBuffer.applyFBO();
    own->applyFBO();
    EXPECT_EQ(getGLInteger(GL_FRAMEBUFFER_BINDING), window);
}
