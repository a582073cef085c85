#include "renderer/TextureCache.h"

#include "DrawTest.h"
#include "support/Picture.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

class TextureCacheTest : public DrawTest {
protected:
    void TearDown() override {
        TextureCache::destroyInstance();
        DrawTest::TearDown();
    }

    /// A picture of one colour, 0xRRGGBB.
    static std::string writePicture(const std::string& name, int side, uint32_t colour) {
        Picture{side, side, std::vector<uint32_t>(side * side, colour)}.writePng(tempFolder() + name);
        return tempFolder() + name;
    }

    TextureCache& cache() { return *TextureCache::getInstance(); }
};

TEST_F(TextureCacheTest, AFileBecomesOneTexture) {
    const std::string file = writePicture("red.png", 4, 0xFF0000);
    Texture2D* texture = cache().addImage(file);
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->getPixelsWide(), 4);
    EXPECT_EQ(texture->getPixel(1, 1), Color4B::RED);
    EXPECT_EQ(cache().addImage(file), texture);
    EXPECT_EQ(cache().addImage(tempFolder() + "missing.png"), nullptr);
}

}  // namespace
