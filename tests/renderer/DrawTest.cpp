#include "DrawTest.h"

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "math/Mat4.h"
#include "math/Size.h"
#include "renderer/GLStateCache.h"
#include "renderer/SceneView.h"
#include "renderer/buffers/VertexData.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgram.h"

using namespace engine;

static const Mat4& projection() {
    static const Mat4 matrix(1 / 8.f, 0, 0, -1, 0, 1 / 8.f, 0, -1, 0, 0, 1, 0, 0, 0, 0, 1);
    return matrix;
}

void DrawTest::SetUp() {
    static unsigned frameBuffer = 0;
    if (!frameBuffer) {
        unsigned color = 0;
        glGenFramebuffers(1, &frameBuffer);
        glGenRenderbuffers(1, &color);
        glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, color);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, size, size);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    glViewport(0, 0, size, size);
    sceneView.projection = projection;
    GLStateCache::set(DrawSetting::BLEND, false);
    GLStateCache::set(DrawSetting::DEPTH_TEST, false);
    clear();
}

void DrawTest::TearDown() {
    EXPECT_TRUE(GLStateCache::matchesGL());
    EXPECT_EQ(glGetError(), unsigned(GL_NO_ERROR));
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
}

RefPtr<Texture2D> DrawTest::makeTexture(int width, int height, const std::vector<uint32_t>& pixels) {
    std::vector<uint8_t> bytes;
    for (uint32_t pixel : pixels) {
        for (int shift : {24, 16, 8, 0}) bytes.push_back(pixel >> shift & 0xFF);
    }
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(bytes.data(), bytes.size(), PixelFormat::RGBA8888, width, height, Size(width, height));
    GLStateCache::bindTexture2D(texture->getName());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    return texture;
}

void DrawTest::drawQuad(float width, float height, const Vec4& color, const std::function<void()>& prepare) {
    struct Vertex {
        float x, y;
        Vec4 color;
        float u, v;
    };
    const Vertex vertices[] = {
        {0, 0, color, 0, 0}, {width, 0, color, 1, 0}, {0, height, color, 0, 1}, {width, height, color, 1, 1}};
    VertexBuffer* buffer = VertexBuffer::create(sizeof(Vertex), 4, GL_STATIC_DRAW);
    buffer->updateVertices(vertices, 4, 0);
    VertexData* data = VertexData::create();
    data->setStream(buffer, {false, offsetof(Vertex, x), GLProgram::SLOT_POSITION, GL_FLOAT, 2});
    data->setStream(buffer, {false, offsetof(Vertex, color), GLProgram::SLOT_COLOR, GL_FLOAT, 4});
    data->setStream(buffer, {false, offsetof(Vertex, u), GLProgram::SLOT_TEX_COORD, GL_FLOAT, 2});
    data->bindStreams();
    prepare();
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
}

void DrawTest::clear() {
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
}

Vec4 DrawTest::pixel(int x, int y) {
    uint8_t bytes[4];
    glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, bytes);
    return Vec4(bytes[0], bytes[1], bytes[2], bytes[3]) / 255;
}

testing::AssertionResult sameColor(const Vec4& actual, const Vec4& expected) {
    const Vec4 difference = actual - expected;
    const float limit = 2 / 255.f;
    for (float channel : {difference.x, difference.y, difference.z, difference.w}) {
        if (std::abs(channel) > limit) {
            return testing::AssertionFailure()
                   << "(" << actual.x << ", " << actual.y << ", " << actual.z << ", " << actual.w << "), not ("
                   << expected.x << ", " << expected.y << ", " << expected.z << ", " << expected.w << ")";
        }
    }
    return testing::AssertionSuccess();
}
