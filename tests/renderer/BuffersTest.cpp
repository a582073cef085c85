#include "DrawTest.h"
#include "base/AutoreleasePool.h"
#include "renderer/SceneView.h"
#include "renderer/buffers/IndexBuffer.h"
#include "renderer/buffers/VertexBufferAllocator.h"
#include "renderer/buffers/VertexData.h"
#include "renderer/gl.h"

using namespace engine;

namespace {

using BuffersTest = DrawTest;

std::vector<uint16_t> contentOf(unsigned buffer, int count) {
    std::vector<uint16_t> items(count);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glGetBufferSubData(GL_ARRAY_BUFFER, 0, count * sizeof(uint16_t), items.data());
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    return items;
}

TEST_F(BuffersTest, UpdatesStayWithinTheBuffer) {
    EXPECT_EQ(VertexBuffer::create(0, 4, GL_STATIC_DRAW), nullptr);
    EXPECT_EQ(VertexBuffer::create(4, 0, GL_STATIC_DRAW), nullptr);
    EXPECT_EQ(IndexBuffer::create(IndexBuffer::BITS_16, 0, GL_STATIC_DRAW), nullptr);

    using Items = std::vector<uint16_t>;
    VertexBuffer* vertices = VertexBuffer::create(sizeof(uint16_t), 4, GL_STATIC_DRAW);
    IndexBuffer* indices = IndexBuffer::create(IndexBuffer::BITS_16, 4, GL_STATIC_DRAW);
    const uint16_t zeros[4] = {}, numbers[] = {1, 2, 3, 4, 5, 6};
    const struct {
        int count, begin;
        Items expected;
    } cases[] = {
        {2, 1, {0, 1, 2, 0}}, {2, -3, {1, 2, 0, 0}}, {6, 3, {0, 0, 0, 1}},
        {6, 0, {1, 2, 3, 4}}, {1, 4, {0, 0, 0, 0}},  {1, 2147483647, {0, 0, 0, 0}},
    };
    for (const auto& test : cases) {
        vertices->updateVertices(zeros, 4, 0);
        indices->updateIndices(zeros, 4, 0);
        EXPECT_TRUE(vertices->updateVertices(numbers, test.count, test.begin));
        EXPECT_TRUE(indices->updateIndices(numbers, test.count, test.begin));
        EXPECT_EQ(contentOf(vertices->getVBO(), 4), test.expected);
        EXPECT_EQ(contentOf(indices->getVBO(), 4), test.expected);
    }
    EXPECT_FALSE(vertices->updateVertices(nullptr, 1, 0));
    EXPECT_FALSE(indices->updateIndices(numbers, 0, 0));
}

TEST_F(BuffersTest, AllocatorFillsOneBufferAfterAnother) {
    const auto allocator = VertexBufferAllocator::create(24, 2048);
    allocator->addUsers(1);
    VertexBuffer *first = nullptr, *buffer = nullptr;
    int begin = -1;
    EXPECT_FALSE(allocator->allocate(2049, &buffer, &begin));
    ASSERT_TRUE(allocator->allocate(2000, &first, &begin));
    ASSERT_TRUE(allocator->allocate(48, &buffer, &begin));
    EXPECT_TRUE(buffer == first && begin == 2000);
    ASSERT_TRUE(allocator->allocate(1, &buffer, &begin));
    EXPECT_TRUE(buffer != first && begin == 0);

    // The next frame writes over this one's vertices.
    const auto frame = sceneView.frame;
    sceneView.frame = [] { return 1u; };
    ASSERT_TRUE(allocator->allocate(1, &buffer, &begin));
    EXPECT_TRUE(buffer == first && begin == 0);

    sceneView.frame = frame;

    const RefPtr<VertexBuffer> held = first;
    PoolManager::getInstance()->getCurrentPool()->clear();
    EXPECT_EQ(held->getReferenceCount(), 2u);
    allocator->addUsers(-1);
    EXPECT_EQ(held->getReferenceCount(), 1u);
}

}  // namespace
