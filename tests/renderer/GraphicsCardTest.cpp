#include "renderer/GraphicsCard.h"

#include "base/Configuration.h"
#include "renderer/gl.h"
#include "support/GLTest.h"

using namespace engine;

class GraphicsCardTest : public GLTest {
protected:
    GraphicsCard* card = GraphicsCard::getInstance();
};

TEST_F(GraphicsCardTest, TellsScriptsWhatItCanDo) {
    const auto fact = [](const char* key) { return Configuration::getInstance()->getValue(key); };
    EXPECT_GE(card->getMaxTextureSize(), 1024);
    EXPECT_EQ(fact("gl.max_texture_size").asInt(), card->getMaxTextureSize());
    EXPECT_FALSE(fact("gl.version").asString().empty());
    EXPECT_TRUE(card->supportsNPOT());
}

TEST_F(GraphicsCardTest, MakesDepthBuffers) {
    unsigned frameBuffer = 0;
    unsigned colour = 0;
    glGenFramebuffers(1, &frameBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    glGenRenderbuffers(1, &colour);
    glBindRenderbuffer(GL_RENDERBUFFER, colour);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, 16, 16);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, colour);

    const auto attached = [](GLenum attachment) {
        GLint name = 0;
        glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, attachment, GL_FRAMEBUFFER_ATTACHMENT_OBJECT_NAME, &name);
        return static_cast<unsigned>(name);
    };
    unsigned buffer = 0;
    EXPECT_FALSE(card->genDepthAndStencilRenderBuffer(buffer, 0, 16, GL_DEPTH24_STENCIL8));
    EXPECT_FALSE(card->genDepthAndStencilRenderBuffer(buffer, 1 << 30, 16, GL_DEPTH24_STENCIL8));
    ASSERT_TRUE(card->genDepthAndStencilRenderBuffer(buffer, 16, 16, GL_DEPTH24_STENCIL8));
    EXPECT_EQ(attached(GL_DEPTH_ATTACHMENT), buffer);
    EXPECT_EQ(attached(GL_STENCIL_ATTACHMENT), buffer);
    glDeleteRenderbuffers(1, &buffer);

    ASSERT_TRUE(card->genDepthAndStencilRenderBuffer(buffer, 16, 16, GL_DEPTH_COMPONENT16));
    GLint bits = 0;
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glGetRenderbufferParameteriv(GL_RENDERBUFFER, GL_RENDERBUFFER_DEPTH_SIZE, &bits);
    EXPECT_EQ(bits, 16);

    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDeleteRenderbuffers(1, &buffer);
    glDeleteRenderbuffers(1, &colour);
    glDeleteFramebuffers(1, &frameBuffer);
}
