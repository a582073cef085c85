#include "renderer/GLStateCache.h"

#include "DrawTest.h"
#include "base/Configuration.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/programs/GLProgram.h"

using namespace engine;

namespace {

/// Every test runs with vertex arrays off and on.
class GLStateCacheTest : public DrawTest, public testing::WithParamInterface<bool> {
protected:
    void SetUp() override {
        Configuration::getInstance()->updateDictValue("gl.supports_vao", Value(GetParam()));
        DrawTest::SetUp();
    }
    void TearDown() override {
        DrawTest::TearDown();
        Configuration::getInstance()->updateDictValue("gl.supports_vao", Value(false));
    }
};
INSTANTIATE_TEST_SUITE_P(VertexArrays, GLStateCacheTest, testing::Bool());

unsigned boundTexture() {
    return getGLInteger(GL_TEXTURE_BINDING_2D);
}

unsigned enabledAttributes() {
    unsigned mask = 0;
    for (int i = 0; i < 16; ++i) {
        int enabled = 0;
        glGetVertexAttribiv(i, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &enabled);
        mask |= unsigned(enabled) << i;
    }
    return mask;
}

TEST_P(GLStateCacheTest, ADeletedProgramIsNotLeftInUse) {
    const unsigned program = glCreateProgram(), shader = glCreateShader(GL_VERTEX_SHADER);
    const char* source = "void main() { gl_Position = vec4(0.0); }";
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    glDeleteShader(shader);
    glLinkProgram(program);
    GLStateCache::useProgram(program);
    ASSERT_EQ(getGLInteger(GL_CURRENT_PROGRAM), program);
    GLStateCache::deleteProgram(program);
    EXPECT_EQ(getGLInteger(GL_CURRENT_PROGRAM), 0u);
}

TEST_P(GLStateCacheTest, TexturesReachGLOnceAndOnTheirUnit) {
    const auto first = makeTexture(1, 1, {0}), second = makeTexture(1, 1, {0});
    GLStateCache::bindTexture2DN(1, second->getName());
    GLStateCache::bindTexture2D(first->getName());
    EXPECT_EQ(getGLInteger(GL_ACTIVE_TEXTURE), unsigned(GL_TEXTURE0));
    EXPECT_EQ(boundTexture(), first->getName());

    // Behind the cache's back, so that a call that GL doesn't need would show.
    glBindTexture(GL_TEXTURE_2D, 0);
    GLStateCache::bindTexture2D(first->getName());
    EXPECT_EQ(boundTexture(), 0u);
    EXPECT_FALSE(GLStateCache::matchesGL());
    GLStateCache::forgetTexture(first->getName());
    GLStateCache::bindTexture2D(first->getName());
    EXPECT_EQ(boundTexture(), first->getName());

    GLStateCache::bindTexture2D(0);
    glBindTexture(GL_TEXTURE_2D, first->getName());
    EXPECT_FALSE(GLStateCache::matchesGL());
    GLStateCache::forgetTexture(0);

    // There are more units than the cache remembers.
    GLStateCache::bindTexture2DN(20, second->getName());
    EXPECT_EQ(boundTexture(), second->getName());
}

TEST_P(GLStateCacheTest, ATextureIsChangedWhileAnotherUnitWasUsedLast) {
    const auto other = makeTexture(1, 1, {0x0000FFFF}), changed = makeTexture(1, 1, {0x000000FF});
    GLStateCache::bindTexture2DN(1, other->getName());
    const uint8_t red[] = {255, 0, 0, 255};
    changed->updateWithData(red, 0, 0, 1, 1);
    EXPECT_EQ(other->getPixel(0, 0), Color4B::BLUE);
    EXPECT_EQ(changed->getPixel(0, 0), Color4B::RED);
}

TEST_P(GLStateCacheTest, ADeletedNameIsBoundAgainWhenGLReusesIt) {
    unsigned texture = 0;
    glGenTextures(1, &texture);
    GLStateCache::bindTexture2D(texture);
    GLStateCache::deleteTexture(texture);
    glGenTextures(1, &texture);
    GLStateCache::bindTexture2D(texture);
    EXPECT_EQ(boundTexture(), texture);
    GLStateCache::deleteTexture(texture);
}

TEST_P(GLStateCacheTest, AttributesChangeOutsideTheVertexArray) {
    unsigned vertexArray = 0;
    glGenVertexArrays(1, &vertexArray);
    GLStateCache::enableVertexAttribs(7);
    GLStateCache::bindVAO(vertexArray);
    EXPECT_EQ(getGLInteger(GL_VERTEX_ARRAY_BINDING), GetParam() ? vertexArray : 0);
    GLStateCache::enableVertexAttribs(3);
    EXPECT_EQ(getGLInteger(GL_VERTEX_ARRAY_BINDING), 0u);
    EXPECT_EQ(enabledAttributes(), 3u);

    // What is bound can be let go even when the setting has changed since.
    GLStateCache::bindVAO(vertexArray);
    Configuration::getInstance()->updateDictValue("gl.supports_vao", Value(false));
    GLStateCache::enableVertexAttribs(1);
    EXPECT_EQ(getGLInteger(GL_VERTEX_ARRAY_BINDING), 0u);
    GLStateCache::deleteVAO(vertexArray);
}

TEST_P(GLStateCacheTest, InvalidatingLeavesNothingEnabledOrRemembered) {
    GLStateCache::enableVertexAttribs(0x105);
    GLStateCache::blendFunc(GL_ONE, GL_ONE);
    GLStateCache::activeTexture(GL_TEXTURE2);
    glBlendFunc(GL_ZERO, GL_ZERO);
    glActiveTexture(GL_TEXTURE5);
    glDisable(GL_BLEND);

    GLStateCache::invalidateStateCache();
    EXPECT_EQ(enabledAttributes(), 0u);
    EXPECT_EQ(getGLInteger(GL_ACTIVE_TEXTURE), unsigned(GL_TEXTURE2));
    GLStateCache::blendFunc(GL_ONE, GL_ONE);
    EXPECT_EQ(getGLInteger(GL_BLEND_DST_RGB), unsigned(GL_ONE));
}

}  // namespace
