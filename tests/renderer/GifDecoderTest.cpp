#include "renderer/image/GifDecoder.h"

#include <gtest/gtest.h>

#include "support/damage.h"

using namespace engine;

namespace {

/// Writes GIF files of the colours black, red, green and blue, with 0 to 3 for each pixel.
class GifWriter {
public:
    GifWriter(int width, int height) {
        _file = "GIF89a";
        number(width);
        number(height);
        // Four colours; the second is the background.
        _file += std::string("\xF1\1\0", 3) + std::string("\0\0\0\xFF\0\0\0\xFF\0\0\0\xFF", 12);
    }

    GifWriter& loop(int count) {
        _file += std::string("\x21\xFF\x0BNETSCAPE2.0\3\1", 16);
        number(count);
        _file += '\0';
        return *this;
    }
    GifWriter& control(int disposal, int delay, int transparentIndex = -1) {
        _file += std::string("\x21\xF9\4", 3) + static_cast<char>(disposal << 2 | (transparentIndex >= 0));
        number(delay);
        _file += static_cast<char>(std::max(transparentIndex, 0));
        _file += '\0';
        return *this;
    }
    GifWriter& image(int x, int y, int width, int height, const std::string& pixels, bool interlaced = false) {
        _file += '\x2C';
        for (int value : {x, y, width, height}) number(value);
        _file += interlaced ? '\x40' : '\0';
        _file += '\2';
        std::string codes = packCodes(pixels);
        for (size_t start = 0; start < codes.size(); start += 255) {
            const std::string block = codes.substr(start, 255);
            _file += static_cast<char>(block.size()) + block;
        }
        _file += '\0';
        return *this;
    }
    std::string finish() const { return _file + '\x3B'; }

private:
    void number(int value) {
        _file += static_cast<char>(value);
        _file += static_cast<char>(value >> 8);
    }

    /// One code a pixel. The table of the reader grows all the same, and with it the codes, until it is full.
    static std::string packCodes(const std::string& pixels) {
        std::string bytes;
        uint32_t bits = 0;
        int bitCount = 0, codeSize = 3, nextFreeCode = 5;
        const auto add = [&](int code) {
            bits |= static_cast<uint32_t>(code) << bitCount;
            for (bitCount += codeSize; bitCount >= 8; bitCount -= 8, bits >>= 8) bytes += static_cast<char>(bits);
        };
        add(4);
        for (const char pixel : pixels) {
            add(pixel - '0');
            if (nextFreeCode < 4096 && ++nextFreeCode == 1 << codeSize && codeSize < 12) ++codeSize;
        }
        add(5);
        return bytes + static_cast<char>(bits);
    }

    std::string _file;
};

/// The frame's pixels as digits, and "." where it is transparent.
std::string shownBy(const GifDecoder& gif, int frame) {
    std::string shown;
    const Image& image = *gif.getFrame(frame)->getImage();
    for (int64_t i = 0; i < image.getDataLen(); i += 4) {
        const unsigned char* pixel = image.getData() + i;
        shown += pixel[3] == 0 ? '.' : pixel[0] ? '1' : pixel[1] ? '2' : pixel[2] ? '3' : '0';
    }
    return shown;
}

constexpr int keep = 1, background = 2, restore = 3;

}  // namespace

TEST(GifDecoder, DrawsFramesOnWhatTheOnesBeforeLeft) {
    struct Case {
        const char* name;
        int firstDisposal, secondDisposal;
        int secondTransparent;
        const char* second;
        const char* third;
    };
    // Three red pixels; then black and blue over the last two; then green over the last.
    const Case cases[] = {
        {"kept", keep, keep, -1, "103", "102"},
        {"kept where the next is transparent", keep, keep, 0, "113", "112"},
        {"filled with the background", keep, background, -1, "103", "112"},
        {"as it was before", keep, restore, -1, "103", "112"},
        {"as it was before, twice", restore, restore, -1, ".03", "..2"},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        GifWriter file(3, 1);
        file.loop(7).control(test.firstDisposal, 10).image(0, 0, 3, 1, "111");
        file.control(test.secondDisposal, 20, test.secondTransparent).image(1, 0, 2, 1, "03");
        file.image(2, 0, 1, 1, "2");
        GifDecoder gif;
        ASSERT_TRUE(gif.loadData(file.finish()));
        ASSERT_EQ(gif.getFrameCount(), 3);
        EXPECT_EQ(shownBy(gif, 0), "111");
        EXPECT_EQ(shownBy(gif, 1), test.second);
        EXPECT_EQ(shownBy(gif, 2), test.third);
        EXPECT_EQ(gif.getFrame(0)->getDelay(), 100);
        EXPECT_EQ(gif.getFrame(1)->getDelay(), 200);
        EXPECT_EQ(gif.getFrame(2)->getDelay(), 0);
        EXPECT_EQ(gif.getLoopCount(), 7);
    }
}

TEST(GifDecoder, PutsInterlacedRowsInTheirPlaces) {
    GifDecoder gif;
    ASSERT_TRUE(gif.loadData(GifWriter(1, 10).image(0, 0, 1, 10, "0011223333", true).finish()));
    EXPECT_EQ(shownBy(gif, 0), "0213132303");
}

TEST(GifDecoder, GoesOnWhenTheCodeTableIsFull) {
    std::string pixels;
    for (int i = 0; i < 100 * 100; ++i) pixels += static_cast<char>('0' + i * i / 7 % 4);
    GifDecoder gif;
    ASSERT_TRUE(gif.loadData(GifWriter(100, 100).image(0, 0, 100, 100, pixels).finish()));
    EXPECT_TRUE(shownBy(gif, 0) == pixels);
}

TEST(GifDecoder, BearsImagesBeyondTheScreenAndDamagedFiles) {
    const std::string file = GifWriter(3, 2)
                                 .control(restore, 1, 2)
                                 .image(2, 1, 3, 3, "123123123")
                                 .control(background, 1)
                                 .image(9, 9, 1, 1, "1", true)
                                 .finish();
    GifDecoder whole;
    ASSERT_TRUE(whole.loadData(file));
    EXPECT_EQ(shownBy(whole, 0), ".....1");

    for (size_t length = 0; length < file.size(); ++length) {
        EXPECT_FALSE(GifDecoder().loadData(std::string(file, 0, length))) << length;
    }
    for (size_t position = 6; position < file.size(); ++position) {
        for (int value = 0; value < 256; value += 5) {
            std::string damaged = file;
            damaged[position] = static_cast<char>(value);
            GifDecoder().loadData(damaged);
        }
    }
    damage(file, [](const std::string& bytes) { return GifDecoder().loadData(bytes); });
}
