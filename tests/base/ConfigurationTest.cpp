#include "base/Configuration.h"

#include <gtest/gtest.h>

#include "base/Scheduler.h"
#include "base/log.h"
#include "renderer/gl.h"
#include "support/GLTest.h"

using namespace engine;

class ConfigurationTest : public GLTest {
protected:
    ConfigurationTest() {
        Configuration::destroyInstance();
        Configuration::reloadLitShaders = [this] { ++reloads; };
    }
    ~ConfigurationTest() override { Configuration::reloadLitShaders = nullptr; }
    static void runTasks() { Scheduler::getMain()->update(0); }

    Configuration& configuration() { return *Configuration::getInstance(); }
    int reloads = 0;
};

TEST_F(ConfigurationTest, KnowsTheGraphicsCard) {
    EXPECT_EQ(configuration().getValue("gl.version", "none").asString(), "none");
    configuration().gatherGPUInfo();
    EXPECT_GE(configuration().getMaxTextureSize(), 1024);
    EXPECT_EQ(configuration().getValue("gl.max_texture_size").asInt(), configuration().getMaxTextureSize());
    EXPECT_FALSE(configuration().getValue("gl.version").asString().empty());
    EXPECT_TRUE(configuration().supportsNPOT());
}

TEST_F(ConfigurationTest, ChangesSettingsOnly) {
    configuration().gatherGPUInfo();
    configuration().updateDictValue("gl.supports_vao", true);
    configuration().updateDictValue("3d.animate_quality", 1);
    configuration().updateDictValue("gl.supports_NPOT", false);
    configuration().updateDictValue("of_no_use", 1);
    EXPECT_TRUE(configuration().supportsShareableVAO());
    EXPECT_EQ(configuration().getAnimateQuality(), 1);
    EXPECT_TRUE(configuration().getValue("gl.supports_NPOT").asBool());
    EXPECT_TRUE(configuration().getValue("of_no_use").isNull());

    configuration().updateDictValue("gl_err_check", true);
    EXPECT_TRUE(isGLErrorCheckEnabled());
    configuration().updateDictValue("gl_err_check", "0");
    EXPECT_FALSE(isGLErrorCheckEnabled());
}

TEST_F(ConfigurationTest, ReloadsLitShadersOnceForAllChanges) {
    configuration().updateDictValue("3d.max_dir_light", configuration().getMaxSupportDirLightInShader());
    runTasks();
    EXPECT_EQ(reloads, 0);
    configuration().updateDictValue("3d.max_point_light", 2);
    configuration().updateDictValue("3d.max_spot_light", 3);
    runTasks();
    EXPECT_EQ(reloads, 1);
    EXPECT_EQ(configuration().getMaxSupportPointLightInShader(), 2);
}

TEST_F(ConfigurationTest, FilesAddWhatIsUnknown) {
    configuration().gatherGPUInfo();
    const std::string vendor = configuration().getValue("gl.vendor").asString();
    ValueMap file{{"metadata", ValueMap{{"format", 2}}},
                  {"data", ValueMap{{"gl.vendor", "mine"}, {"engine.fps", 30}, {"3d.max_dir_light", 4}}}};
    configuration().loadConfig(file);
    EXPECT_TRUE(configuration().getValue("engine.fps").isNull());
    file["metadata"].asValueMap()["format"] = 1;
    configuration().loadConfig(file);
    EXPECT_EQ(configuration().getValue("engine.fps").asInt(), 30);
    EXPECT_EQ(configuration().getValue("gl.vendor").asString(), vendor);
    EXPECT_EQ(configuration().getMaxSupportDirLightInShader(), 4);
    EXPECT_EQ(configuration().getValue("3d.animate_quality").asInt(), 2);
}

TEST_F(ConfigurationTest, MakesDepthBuffers) {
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
    EXPECT_FALSE(configuration().genDepthAndStencilRenderBuffer(buffer, 0, 16, GL_DEPTH24_STENCIL8));
    ASSERT_TRUE(configuration().genDepthAndStencilRenderBuffer(buffer, 16, 16, GL_DEPTH24_STENCIL8));
    EXPECT_EQ(attached(GL_DEPTH_ATTACHMENT), buffer);
    EXPECT_EQ(attached(GL_STENCIL_ATTACHMENT), buffer);
    glDeleteRenderbuffers(1, &buffer);

    ASSERT_TRUE(configuration().genDepthAndStencilRenderBuffer(buffer, 16, 16, GL_DEPTH_COMPONENT16));
    GLint bits = 0;
    glGetRenderbufferParameteriv(GL_RENDERBUFFER, GL_RENDERBUFFER_DEPTH_SIZE, &bits);
    EXPECT_EQ(bits, 16);

    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDeleteRenderbuffers(1, &buffer);
    glDeleteRenderbuffers(1, &colour);
    glDeleteFramebuffers(1, &frameBuffer);
}
