#include <fstream>

#include "base/AsyncTaskPool.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "renderer/textures/imageLoading.h"
#include "sprites/SpriteFrame.h"
#include "sprites/TextureGridCache.h"
#include "support/GLTest.h"
#include "support/Picture.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

/// One grid of 2 × 2 cells of 8 × 8 pixels.
class TextureGridTest : public GLTest {
protected:
    TextureGridCache& cache = *TextureGridCache::getInstance();
    TextureGrid* grid = cache.addTextureGrid("grid", 16, 16, 8, 8, PixelFormat::RGBA8888);

    void TearDown() override {
        TextureGridCache::destroyInstance();
        endFrame();
    }
    static void endFrame() {
        PoolManager::getInstance()->getCurrentPool()->clear();
        DeleteQueue::getInstance().flush();
    }
    static void waitForPool() {
        AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
        performAllWaitingWork();
    }
    static std::string writePicture(const std::string& name, uint32_t colour, int side = 8) {
        Picture{side, side, std::vector<uint32_t>(side * side, colour)}.writePng(tempFolder() + name);
        return tempFolder() + name;
    }
    /// The colour that the frame shows in its first corner and in its last one, 0xRRGGBB.
    static std::vector<uint32_t> cornersOf(SpriteFrame* frame) {
        std::vector<uint32_t> colours;
        const Rect rect = frame->getRectInPixels();
        for (const Vec2& corner : {rect.origin, rect.origin + Vec2(rect.size.width - 1, rect.size.height - 1)}) {
            const Color4B colour = frame->getTexture()->getPixel(corner.x, corner.y);
            colours.push_back(colour.r << 16 | colour.g << 8 | colour.b);
        }
        return colours;
    }
};

}  // namespace

TEST_F(TextureGridTest, EveryFileGetsACellOfItsOwn) {
    const std::string red = writePicture("red.png", 0xFF0000), small = writePicture("small.png", 0x0000FF, 3);
    SpriteFrame* frame = cache.addSpriteFrameWithFileNameAndTextureGridName(red, "grid");
    ASSERT_TRUE(frame);
    EXPECT_TRUE(frame->getRectInPixels().equals(Rect(8, 8, 8, 8))) << "the last cell is the first one taken";
    EXPECT_EQ(cache.addSpriteFrameWithFileNameAndTextureGrid(red, grid), frame);
    SpriteFrame* other = cache.addSpriteFrameWithFileNameAndTextureGrid(small, grid);
    ASSERT_TRUE(other);
    EXPECT_TRUE(other->getRectInPixels().equals(Rect(8, 0, 3, 3)));
    EXPECT_EQ(cornersOf(frame), (std::vector<uint32_t>{0xFF0000, 0xFF0000}));
    EXPECT_EQ(cornersOf(other), (std::vector<uint32_t>{0x0000FF, 0x0000FF}));

    EXPECT_FALSE(cache.addSpriteFrameWithFileNameAndTextureGrid(writePicture("large.png", 0, 9), grid));
    EXPECT_FALSE(cache.addSpriteFrameWithFileNameAndTextureGrid(tempFolder() + "missing.png", grid));
    EXPECT_FALSE(cache.addSpriteFrameWithFileNameAndTextureGridName(tempFolder() + "missing.png", "no grid"));
    EXPECT_EQ(grid->getFreeGridPoints().size(), 2u);
}

TEST_F(TextureGridTest, CompressedPicturesGetCellsToo) {
    std::string header = "DDS " + std::string(124, '\0');
    header[12] = header[16] = 4;
    header.replace(84, 4, "DXT1");
    const std::string greenBlock("\xE0\x07\0\0\0\0\0\0", 8), path = tempFolder() + "green.dds";
    std::ofstream(path) << header << greenBlock;
    SpriteFrame* frame = grid->createSpriteFrameWithFileName(path);
    ASSERT_TRUE(frame);
    EXPECT_EQ(cornersOf(frame), (std::vector<uint32_t>{0x00FF00, 0x00FF00}));
}

TEST_F(TextureGridTest, CellsFillInTheBackground) {
    SpriteFrame* frame = cache.addSpriteFrameWithFileNameAndTextureGridNameAsync(writePicture("a.png", 0xFF00), "grid");
    SpriteFrame* large = cache.addSpriteFrameWithFileNameAndTextureGridAsync(writePicture("b.png", 0, 9), grid);
    ASSERT_TRUE(frame && large);
    EXPECT_FALSE(frame->getTexture());
    waitForPool();
    ASSERT_EQ(frame->getTexture(), grid);
    EXPECT_EQ(cornersOf(frame), (std::vector<uint32_t>{0xFF00, 0xFF00}));
    EXPECT_FALSE(large->getTexture()) << "larger than a cell";

    grid->createSpriteFrameWithFileName(writePicture("c.png", 0));
    grid->createSpriteFrameWithFileName(writePicture("d.png", 0));
    EXPECT_FALSE(cache.addSpriteFrameWithFileNameAndTextureGridAsync(writePicture("e.png", 0), grid)) << "it is full";
}

TEST_F(TextureGridTest, CellsOfUnusedFramesReturn) {
    const RefPtr<SpriteFrame> used =
        cache.addSpriteFrameWithFileNameAndTextureGrid(writePicture("used.png", 0xFF0000), grid);
    cache.addSpriteFrameWithFileNameAndTextureGrid(writePicture("unused.png", 0xFF0000), grid);
    cache.addSpriteFrameWithFileNameAndTextureGridAsync(tempFolder() + "missing.png", grid);
    waitForPool();
    endFrame();
    const RefPtr<TextureGrid> held = grid;
    cache.removeTextureGridFromCacheWithKey("grid");
    EXPECT_FALSE(cache.getTextureGridWithKey("grid"));
    EXPECT_EQ(cache.removeUnusedTextureGridCacheSpriteFrames(), 2);
    EXPECT_EQ(held->getFreeGridPoints().size(), 3u);
    EXPECT_EQ(cornersOf(used)[0], 0xFF0000u);
}

TEST_F(TextureGridTest, ImpossibleGridsAreRefused) {
    EXPECT_EQ(cache.addTextureGrid("grid", 64, 64, 4, 4, PixelFormat::RGBA8888), grid);
    EXPECT_FALSE(grid->initWithGridPixelSize(64, 64, 4, 4, PixelFormat::RGBA8888));
    EXPECT_FALSE(cache.addTextureGrid("no size", 16, 16, 0, 8, PixelFormat::RGBA8888));
    EXPECT_FALSE(cache.addTextureGrid("too many", 257, 16, 1, 8, PixelFormat::RGBA8888));
    EXPECT_FALSE(cache.addTextureGrid("no format", 16, 16, 8, 8, PixelFormat::ETC));
    EXPECT_TRUE(cache.addTextureGrid("enough", 256, 16, 1, 8, PixelFormat::RGBA8888));
}
