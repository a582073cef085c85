#include "renderer/textures/Texture2D.h"

#include <gmock/gmock.h>

#include "DrawTest.h"
#include "ImageFiles.h"
#include "base/Scheduler.h"
#include "math/Rect.h"
#include "platform/FontDefinition.h"
#include "renderer/GraphicsCard.h"
#include "renderer/SceneView.h"
#include "renderer/gl.h"
#include "renderer/image/Image.h"

using namespace engine;

namespace {

using Bytes = std::vector<uint8_t>;

class Texture2DTest : public DrawTest {
protected:
    RefPtr<Texture2D> texture = RefPtr<Texture2D>::adopt(new Texture2D);

    bool fill(const Bytes& pixels, PixelFormat format, int width, int height) {
        return texture->initWithData(pixels.data(), pixels.size(), format, width, height, Size(width, height));
    }

    /// What the scene shows where the texture has this pixel, counted from its top left corner.
    Vec4 drawnPixel(int x, int y) {
        clear();
        texture->setAliasTexParameters();
        texture->drawInRect(
            Rect(0, 0, texture->getContentSizeInPixels().width, texture->getContentSizeInPixels().height));
        return pixel(x, static_cast<int>(texture->getContentSizeInPixels().height) - 1 - y);
    }

    static RefPtr<Image> makeImage(int width, int height, const Bytes& pixel) {
        Bytes pixels;
        for (int i = 0; i < width * height; ++i) pixels.insert(pixels.end(), pixel.begin(), pixel.end());
        auto image = RefPtr<Image>::adopt(new Image);
        EXPECT_TRUE(image->initWithRawData(pixels.data(), pixels.size(), width, height, 8, true));
        return image;
    }
};

testing::AssertionResult near(const Color4B& colour, const Color4B& expected, int tolerance) {
    const auto apart = [tolerance](int a, int b) { return std::abs(a - b) > tolerance; };
    if (!apart(colour.r, expected.r) && !apart(colour.g, expected.g) && !apart(colour.b, expected.b) &&
        !apart(colour.a, expected.a)) {
        return testing::AssertionSuccess();
    }
    return testing::AssertionFailure() << int(colour.r) << ", " << int(colour.g) << ", " << int(colour.b) << ", "
                                       << int(colour.a);
}

}  // namespace

TEST_F(Texture2DTest, EveryKindOfFileLooksTheSame) {
    for (const ImageFile& file : makeImageFiles()) {
        SCOPED_TRACE(file.name);
        Image image;
        ASSERT_TRUE(image.initWithImageData(reinterpret_cast<const uint8_t*>(file.bytes.data()), file.bytes.size()));
        ASSERT_TRUE(texture->initWithImage(&image));
        const std::tuple<int, int, Color4B> squares[] = {
            {2, 2, Color4B::RED}, {6, 2, Color4B::GREEN}, {2, 6, Color4B::BLUE}, {6, 6, Color4B::WHITE}};
        for (const auto& [x, y, colour] : squares) {
            const Vec4 drawn = drawnPixel(x, y) * 255;
            EXPECT_TRUE(near(Color4B(drawn.x, drawn.y, drawn.z, drawn.w), colour, 12))
                << " drawn at " << x << ", " << y;
            EXPECT_TRUE(near(texture->getPixel(x, y), colour, 12)) << " read at " << x << ", " << y;
        }
    }
}

TEST_F(Texture2DTest, EveryPixelFormatKeepsWhatItCan) {
    const RefPtr<Image> image = makeImage(3, 3, {200, 100, 60, 160});
    const std::pair<PixelFormat, Color4B> formats[] = {
        {PixelFormat::AUTO, {200, 100, 60, 160}},
        {PixelFormat::RGBA8888, {200, 100, 60, 160}},
        {PixelFormat::RGB888, {200, 100, 60, 255}},
        {PixelFormat::RGB565, {200, 100, 60, 255}},
        {PixelFormat::RGBA4444, {200, 100, 60, 160}},
        {PixelFormat::RGB5A1, {200, 100, 60, 255}},
        {PixelFormat::A8, {0, 0, 0, 160}},
        {PixelFormat::I8, {125, 125, 125, 255}},
        {PixelFormat::AI88, {125, 125, 125, 160}},
    };
    for (const auto& [format, colour] : formats) {
        ASSERT_TRUE(texture->initWithImage(image, format));
        EXPECT_TRUE(near(texture->getPixel(2, 2), colour, 16)) << " in format " << int(format);
        EXPECT_EQ(texture->readPixelData().getSize(), 9 * texture->getBitsPerPixelForFormat() / 8);
    }
}

TEST_F(Texture2DTest, RowsOfAnyLengthStayInPlace) {
    for (int width = 1; width <= 9; ++width) {
        Bytes pixels(width * 2 * 3, 0);
        pixels.back() = 255;  // blue, in the last pixel of the last row
        ASSERT_TRUE(fill(pixels, PixelFormat::RGB888, width, 2));
        EXPECT_EQ(texture->getPixel(width - 1, 1), Color4B::BLUE) << width;
        // A part of another width than the upload before.
        const Bytes part = {255, 0, 0, 0, 255, 0};
        ASSERT_TRUE(texture->updateWithData(part.data(), width - 1, 0, 1, 2));
        EXPECT_EQ(texture->getPixel(width - 1, 0), Color4B::RED) << width;
        EXPECT_EQ(texture->getPixel(width - 1, 1), Color4B::GREEN) << width;
    }
}

TEST_F(Texture2DTest, WhatCannotBeUploadedLeavesThePictureThatWasThere) {
    ASSERT_TRUE(fill({255, 0, 0, 255}, PixelFormat::RGBA8888, 1, 1));
    const unsigned name = texture->getName();

    EXPECT_FALSE(fill(Bytes(15), PixelFormat::RGBA8888, 2, 2)) << "too short";
    EXPECT_FALSE(fill(Bytes(16), PixelFormat::PVRTC4, 4, 4));
    EXPECT_FALSE(fill(Bytes(16), static_cast<PixelFormat>(99), 2, 2));
    EXPECT_FALSE(fill(Bytes(16), PixelFormat::RGBA8888, -2, -2));
    EXPECT_FALSE(texture->initWithImage(nullptr));
    EXPECT_EQ(texture->getErrorCode(), Texture2D::NO_IMAGE);
    const int tooWide = GraphicsCard::getInstance()->getMaxTextureSize() + 1;
    EXPECT_FALSE(texture->initWithImage(makeImage(tooWide, 1, {0, 0, 0, 0})));

    EXPECT_EQ(texture->getName(), name);
    EXPECT_EQ(texture->getPixel(0, 0), Color4B::RED);
}

TEST_F(Texture2DTest, AnErrorLeftByOthersDoesNotFailAnUpload) {
    glEnable(0xFFFF);
    EXPECT_TRUE(fill(Bytes(4), PixelFormat::RGBA8888, 1, 1));
}

TEST_F(Texture2DTest, PaddedPicturesKnowWhereTheyEnd) {
    texture->setPowerOfTwo(true);
    ASSERT_TRUE(texture->initWithImage(makeImage(6, 3, {255, 0, 0, 255})));
    EXPECT_EQ(texture->getPixelsWide(), 8);
    EXPECT_EQ(texture->getPixelsHigh(), 4);
    EXPECT_EQ(texture->getContentSizeInPixels().width, 6);
    EXPECT_FLOAT_EQ(texture->getMaxS(), 0.75f);
    EXPECT_FLOAT_EQ(texture->getMaxT(), 0.75f);
    EXPECT_TRUE(sameColor(drawnPixel(5, 2), Vec4(1, 0, 0, 1)));
    const Data pixels = texture->readPixelData();
    EXPECT_EQ(pixels.getBytes()[6 * 4 + 3], 0) << "the rest is transparent";

    ASSERT_TRUE(texture->initWithImage(makeImage(6, 3, {255, 0, 0, 255}), PixelFormat::RGBA4444));
    EXPECT_EQ(texture->getPixelsWide(), 6) << "16-bit pictures aren't padded";
    EXPECT_EQ(texture->getMaxS(), 1);
}

TEST_F(Texture2DTest, AFewLevelsAreEnoughToDraw) {
    const Bytes large(16 * 4, 255), small(4 * 4, 255);
    const MipmapInfo levels[] = {{large.data(), 64}, {small.data(), 16}};
    ASSERT_TRUE(texture->initWithMipmaps(levels, PixelFormat::RGBA8888, 4, 4));
    EXPECT_TRUE(sameColor(drawnPixel(1, 1), Vec4(1, 1, 1, 1)));
}

TEST_F(Texture2DTest, FiltersSuitTheLevels) {
    fill(Bytes(16), PixelFormat::RGBA8888, 2, 2);
    EXPECT_EQ(texture->getTexParameters().minFilter, unsigned(GL_LINEAR));
    texture->setAliasTexParameters();
    EXPECT_EQ(texture->getTexParameters().minFilter, unsigned(GL_NEAREST));
    EXPECT_EQ(texture->getTexParameters().magFilter, unsigned(GL_NEAREST));
    texture->generateMipmap();
    EXPECT_EQ(texture->getTexParameters().minFilter, unsigned(GL_NEAREST_MIPMAP_NEAREST));
    texture->setTexParameters({GL_LINEAR, GL_LINEAR, GL_REPEAT, GL_REPEAT});
    EXPECT_EQ(texture->getTexParameters().minFilter, unsigned(GL_LINEAR_MIPMAP_NEAREST));
    EXPECT_EQ(texture->getTexParameters().wrapS, unsigned(GL_REPEAT));

    const auto before = std::exchange(sceneView.textureAntiAlias, [] { return false; });
    fill(Bytes(16), PixelFormat::RGBA8888, 2, 2);
    sceneView.textureAntiAlias = before;
    EXPECT_EQ(texture->getTexParameters().magFilter, unsigned(GL_NEAREST));
}

TEST_F(Texture2DTest, PixelsAreCountedFromTheTop) {
    ASSERT_TRUE(fill({255, 0, 0, 255, 0, 0, 255, 255}, PixelFormat::RGBA8888, 1, 2));
    EXPECT_EQ(texture->getPixel(0, 0), Color4B::RED);
    EXPECT_EQ(texture->getPixel(1, 0), Color4B::BLACK) << "outside";
    // What GL has drawn begins at the bottom, and may change behind the texture's back.
    texture->setTextureType(Texture2D::TextureType::RENDER_TEXTURE);
    EXPECT_EQ(texture->getPixel(0, 0), Color4B::BLUE);
    const Bytes white(4, 255);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 1, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, white.data());
    EXPECT_EQ(texture->getPixel(0, 0), Color4B::WHITE);
}

TEST_F(Texture2DTest, TextsAreDrawnNowOrInTheBackground) {
    FontDefinition definition;
    definition.fontSize = 20;
    EXPECT_FALSE(texture->initWithString("", definition));
    ASSERT_TRUE(texture->initWithString("Wide text", definition));
    const Size size = texture->getContentSizeInPixels();
    EXPECT_GT(size.width, size.height);
    EXPECT_EQ(texture->getPixelFormat(), PixelFormat::RGBA4444);
    EXPECT_EQ(texture->getTextureType(), Texture2D::TextureType::LABEL_TTF);

    const auto before = std::exchange(sceneView.contentScaleFactor, [] { return 2.0f; });
    auto later = RefPtr<Texture2D>::adopt(new Texture2D);
    EXPECT_TRUE(later->initWithString("Wide text", definition, true));
    sceneView.contentScaleFactor = before;
    EXPECT_EQ(later->getName(), 0u);
    while (!later->getName()) Scheduler::getMain()->update(0);
    EXPECT_NEAR(later->getContentSizeInPixels().width, size.width * 2, 6);
}
