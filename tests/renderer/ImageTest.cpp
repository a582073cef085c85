#include "renderer/image/Image.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <memory>

#include "renderer/ImageFiles.h"
#include "renderer/image/codecs.h"
#include "support/damage.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

/// From a buffer of exactly this size, so that the memory checker sees every byte read beyond it.
bool load(Image& image, std::string_view file, bool lowResolution = false, bool premultiply = true) {
    const auto bytes = std::make_unique<unsigned char[]>(file.size());
    std::copy(file.begin(), file.end(), bytes.get());
    return image.initWithImageData(bytes.get(), file.size(), lowResolution, premultiply);
}

std::vector<int> pixelOf(const Image& image, int x, int y) {
    const int size = image.getBitPerPixel() / 8;
    const unsigned char* pixel = image.getData() + (y * image.getWidth() + x) * size;
    return {pixel, pixel + size};
}

std::string makePng(PixelFormat format, int width, int height, std::vector<uint8_t> pixels) {
    Bitmap bitmap;
    bitmap.width = width;
    bitmap.height = height;
    bitmap.format = format;
    bitmap.pixels.copy(pixels.data(), pixels.size());
    return writePng(bitmap, false);
}

}  // namespace

TEST(Image, ShowsTheSamePictureFromEveryKindOfFile) {
    struct Square {
        int x, y;
        std::vector<int> colour;
    };
    const Square squares[] = {{2, 2, {255, 0, 0}}, {6, 2, {0, 255, 0}}, {2, 6, {0, 0, 255}}, {6, 6, {255, 255, 255}}};
    for (const ImageFile& file : makeImageFiles()) {
        SCOPED_TRACE(file.name);
        Image image;
        ASSERT_TRUE(load(image, file.bytes));
        ASSERT_EQ(image.getWidth(), 8);
        ASSERT_EQ(image.getHeight(), 8);
        for (const Square& square : squares) {
            const std::vector<int> pixel = pixelOf(image, square.x, square.y);
            for (int channel = 0; channel < 3; ++channel) {
                // Formats of few bits don't reach full white.
                EXPECT_NEAR(pixel[channel], square.colour[channel], 12) << square.x << ", " << square.y;
            }
            EXPECT_EQ(pixel.size() == 4 ? pixel[3] : 255, 255);
        }
    }
}

TEST(Image, CutFilesGiveNoPicture) {
    for (const ImageFile& file : makeImageFiles()) {
        SCOPED_TRACE(file.name);
        for (size_t length = 0; length < file.bytes.size(); ++length) {
            Image image;
            const bool loaded = load(image, file.bytes.substr(0, length));
            EXPECT_TRUE(!loaded || length + file.dispensable >= file.bytes.size())
                << length << " of " << file.bytes.size() << " bytes";
        }
    }
}

TEST(Image, DamagedFilesDoNoHarm) {
    for (const ImageFile& file : makeImageFiles()) {
        const auto read = [&](const std::string& bytes) {
            Image image;
            const bool loaded = load(image, bytes);
            EXPECT_EQ(loaded, image.getDataLen() > 0) << file.name;
            return loaded;
        };
        damage(file.bytes, read);
        for (size_t position = 0; position < file.bytes.size(); ++position) {
            for (const char flipped : {'\x01', '\x80', '\xFF'}) {
                std::string damaged = file.bytes;
                damaged[position] ^= flipped;
                read(damaged);
            }
        }
    }
}

TEST(Image, PngColoursAreMultipliedByAlphaOnRequest) {
    struct Case {
        PixelFormat format;
        std::vector<uint8_t> pixel;
        bool premultiply;
        std::vector<int> expected;
    };
    const Case cases[] = {
        {PixelFormat::RGBA8888, {200, 100, 50, 128}, true, {100, 50, 25, 128}},
        {PixelFormat::RGBA8888, {200, 100, 50, 128}, false, {200, 100, 50, 128}},
        {PixelFormat::RGB888, {200, 100, 50}, true, {200, 100, 50}},
    };
    for (const Case& test : cases) {
        Image image;
        ASSERT_TRUE(load(image, makePng(test.format, 1, 1, test.pixel), false, test.premultiply));
        EXPECT_EQ(image.getRenderFormat(), test.format);
        EXPECT_EQ(pixelOf(image, 0, 0), test.expected);
        EXPECT_EQ(image.hasPremultipliedAlpha(), test.premultiply);
    }
}

TEST(Image, HalvesItsSidesForLowResolution) {
    std::vector<uint8_t> pixels;
    for (int i = 0; i < 5 * 3; ++i) pixels.insert(pixels.end(), {uint8_t(i * 10), uint8_t(255 - i), uint8_t(i), 255});
    Image image;
    ASSERT_TRUE(load(image, makePng(PixelFormat::RGBA8888, 5, 3, pixels), true, false));
    EXPECT_EQ(image.getWidth(), 2);
    EXPECT_EQ(image.getHeight(), 1);
    EXPECT_EQ(pixelOf(image, 0, 0), (std::vector{0, 255, 0, 255}));
    EXPECT_EQ(pixelOf(image, 1, 0), (std::vector{15, 253, 1, 255}));
}

TEST(Image, TexturesBringTheirSmallerLevels) {
    for (const ImageFile& file : makeImageFiles()) {
        if (file.name != "DDS") continue;
        Image image;
        ASSERT_TRUE(load(image, file.bytes));
        const std::vector<MipmapInfo> levels = image.getMipmaps();
        ASSERT_EQ(levels.size(), 4u);
        EXPECT_EQ(levels[0].address, image.getData());
        EXPECT_EQ(levels[3].address + levels[3].length, image.getData() + image.getDataLen());
        EXPECT_EQ(levels[3].length, image.isCompressed() ? 16 : 4);
    }
}

TEST(Image, MovesTheAlphaOfTgaFilesOf16Bits) {
    struct Case {
        uint8_t alphaBits;
        uint16_t pixel, expected;
    };
    // The file has alpha in the top bit, the image in the lowest. Without alpha bits the pixel is opaque.
    for (const Case& test : {Case{0, 0x7C00, 0xF801}, Case{1, 0x7C00, 0xF800}, Case{1, 0x801F, 0x003F}}) {
        std::string file(18, '\0');
        file[2] = 2;
        file[12] = file[14] = 1;
        file[16] = 16;
        file[17] = static_cast<char>(test.alphaBits);
        file += {static_cast<char>(test.pixel), static_cast<char>(test.pixel >> 8)};
        Image image;
        ASSERT_TRUE(load(image, file));
        EXPECT_EQ(image.getRenderFormat(), PixelFormat::RGB5A1);
        EXPECT_EQ(pixelOf(image, 0, 0), (std::vector{test.expected & 255, test.expected >> 8}));
    }
}

TEST(Image, RawPixelsMustBeComplete) {
    const unsigned char pixels[4 * 4] = {1, 2, 3, 4};
    Image image;
    EXPECT_TRUE(image.initWithRawData(pixels, sizeof(pixels), 2, 2, 8, true));
    EXPECT_EQ(pixelOf(image, 0, 0), (std::vector{1, 2, 3, 4}));
    EXPECT_FALSE(image.initWithRawData(pixels, sizeof(pixels) - 1, 2, 2, 8, true));
    EXPECT_FALSE(image.initWithRawData(pixels, sizeof(pixels), 0, 2, 8, true));
    EXPECT_FALSE(image.initWithRawData(pixels, sizeof(pixels), 1 << 30, 1 << 30, 8, true));
}

namespace {

class SavedImage : public testing::Test {
protected:
    SavedImage() {
        std::filesystem::create_directories(folder);
        std::vector<unsigned char> pixels;
        for (int i = 0; i < 16 * 16; ++i) pixels.insert(pixels.end(), {100, 50, 25, 128});
        image.initWithRawData(pixels.data(), pixels.size(), 16, 16, 8, true);
    }
    ~SavedImage() override { std::filesystem::remove_all(folder); }

    std::vector<int> savedPixel(const std::string& name) {
        Image saved;
        EXPECT_TRUE(saved.initWithImageFile(folder + name, false, false));
        return pixelOf(saved, 0, 0);
    }

    const std::string folder = tempFolder() + "saved images/";
    Image image;
};

}  // namespace

TEST_F(SavedImage, PngHasStraightColoursAndTheImageStaysAsItIs) {
    ASSERT_TRUE(image.saveToFile(folder + "shot.PNG", false, 0));
    EXPECT_EQ(savedPixel("shot.PNG"), (std::vector{199, 99, 49, 128}));
    EXPECT_EQ(pixelOf(image, 0, 0), (std::vector{100, 50, 25, 128}));

    ASSERT_TRUE(image.saveToFile(folder + "opaque.png", true, 0));
    EXPECT_EQ(savedPixel("opaque.png"), (std::vector{100, 50, 25}));
}

TEST_F(SavedImage, JpegAndWebpTakeTheQuality) {
    ASSERT_TRUE(image.saveToFile(folder + "shot.jpg", true, 90));
    EXPECT_NEAR(savedPixel("shot.jpg")[0], 100, 4);
    ASSERT_TRUE(image.saveToFile(folder + "shot.webp", false, 90));
    EXPECT_NEAR(savedPixel("shot.webp")[0], 100, 4);
}

TEST_F(SavedImage, FailureLeavesTheOldFileAndNothingElse) {
    std::ofstream(folder + "shot.webp") << "old";
    EXPECT_FALSE(image.saveToFile(folder + "shot.webp", false, 200));
    EXPECT_FALSE(image.saveToFile(folder + "shot.gif", false, 90));
    EXPECT_FALSE(image.saveToFile(folder + "missing/shot.png", false, 90));
    EXPECT_EQ(std::filesystem::file_size(folder + "shot.webp"), 3u);
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1);
}
