#include "renderer/image/pixels.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace engine {

// Shuffling bytes within a register came after the oldest machines we run on. With this a loop is compiled for both
// kinds, and the loader picks one when the program starts.
#ifdef __SANITIZE_THREAD__  // It is not yet set up when the loader picks.
#define FOR_EACH_MACHINE
#else
#define FOR_EACH_MACHINE __attribute__((target_clones("avx2", "default")))
#endif

namespace {

// Each format reads into, and writes from, the bytes R, G, B, A packed in one number with red lowest: whole numbers
// are what the compiler turns into vector code best.

struct Rgba8888 {
    static constexpr int size = 4;
    static constexpr bool hasAlpha = true;
    static uint32_t read(const uint8_t* from) {
        uint32_t pixel;
        std::memcpy(&pixel, from, 4);
        return pixel;
    }
    static void write(uint32_t pixel, uint8_t* to) { std::memcpy(to, &pixel, 4); }
};

struct Rgb888 {
    static constexpr int size = 3;
    static constexpr bool hasAlpha = false;
    static uint32_t read(const uint8_t* from) { return from[0] | from[1] << 8 | from[2] << 16 | 0xFF000000u; }
    static void write(uint32_t pixel, uint8_t* to) {
        to[0] = static_cast<uint8_t>(pixel);
        to[1] = static_cast<uint8_t>(pixel >> 8);
        to[2] = static_cast<uint8_t>(pixel >> 16);
    }
};

struct I8 {
    static constexpr int size = 1;
    static constexpr bool hasAlpha = false;
    static uint32_t read(const uint8_t* from) { return from[0] * 0x010101u | 0xFF000000u; }
    static void write(uint32_t pixel, uint8_t* to) {
        const uint32_t sum = (pixel & 0xFF) * 299 + (pixel >> 8 & 0xFF) * 587 + (pixel >> 16 & 0xFF) * 114 + 500;
        // The sum / 1000, exact for every sum there is, without the 64-bit product of a general division.
        to[0] = static_cast<uint8_t>((sum >> 3) * 33555 >> 22);
    }
};

struct Ai88 {
    static constexpr int size = 2;
    static constexpr bool hasAlpha = true;
    static uint32_t read(const uint8_t* from) { return from[0] * 0x010101u | static_cast<uint32_t>(from[1]) << 24; }
    static void write(uint32_t pixel, uint8_t* to) {
        I8::write(pixel, to);
        to[1] = static_cast<uint8_t>(pixel >> 24);
    }
};

struct A8 {
    static constexpr int size = 1;
    static void write(uint32_t pixel, uint8_t* to) { to[0] = static_cast<uint8_t>(pixel >> 24); }
};

template <uint32_t pack(uint32_t)>
struct Packed {
    static constexpr int size = 2;
    static void write(uint32_t pixel, uint8_t* to) {
        const auto packed = static_cast<uint16_t>(pack(pixel));
        std::memcpy(to, &packed, 2);
    }
};
constexpr uint32_t pack565(uint32_t p) {
    return (p & 0xF8) << 8 | (p >> 5 & 0x7E0) | (p >> 19 & 0x1F);
}
constexpr uint32_t pack4444(uint32_t p) {
    return (p & 0xF0) << 8 | (p >> 4 & 0xF00) | (p >> 16 & 0xF0) | p >> 28;
}
constexpr uint32_t pack5551(uint32_t p) {
    return (p & 0xF8) << 8 | (p >> 5 & 0x7C0) | (p >> 18 & 0x3E) | p >> 31;
}

template <typename From, typename To>
FOR_EACH_MACHINE void convertPixels(const uint8_t* __restrict from, size_t count, uint8_t* __restrict to) {
    for (size_t i = 0; i < count; ++i) To::write(From::read(from + i * From::size), to + i * To::size);
}

struct Conversion {
    void (*run)(const uint8_t* from, size_t count, uint8_t* to) = nullptr;
    int fromSize = 0;
    int toSize = 0;
};

template <typename From, typename To>
Conversion conversion() {
    return {convertPixels<From, To>, From::size, To::size};
}

template <typename From>
Conversion conversionFrom(PixelFormat to) {
    switch (to) {
        case PixelFormat::RGBA8888:
            return conversion<From, Rgba8888>();
        case PixelFormat::RGB888:
            return conversion<From, Rgb888>();
        case PixelFormat::RGB565:
            return conversion<From, Packed<pack565>>();
        case PixelFormat::RGBA4444:
            return conversion<From, Packed<pack4444>>();
        case PixelFormat::RGB5A1:
            return conversion<From, Packed<pack5551>>();
        case PixelFormat::I8:
            return conversion<From, I8>();
        case PixelFormat::AI88:
            return conversion<From, Ai88>();
        case PixelFormat::A8:
            if constexpr (From::hasAlpha) return conversion<From, A8>();
            return {};
        default:
            return {};
    }
}

Conversion findConversion(PixelFormat from, PixelFormat to) {
    if (from == to) return {};
    switch (from) {
        case PixelFormat::I8:
            return conversionFrom<I8>(to);
        case PixelFormat::AI88:
            return conversionFrom<Ai88>(to);
        case PixelFormat::RGB888:
            return conversionFrom<Rgb888>(to);
        case PixelFormat::RGBA8888:
            return conversionFrom<Rgba8888>(to);
        default:
            return {};
    }
}

}  // namespace

PixelFormat convertDataToFormat(const unsigned char* pixels, int64_t length, PixelFormat from, PixelFormat to,
                                Data& converted) {
    converted.clear();
    const Conversion conversion = findConversion(from, to);
    if (!conversion.run || length < conversion.fromSize) return from;

    const size_t count = length / conversion.fromSize;
    auto* buffer = static_cast<unsigned char*>(std::malloc(count * conversion.toSize));
    if (!buffer) return from;
    conversion.run(pixels, count, buffer);
    converted.fastSet(buffer, count * conversion.toSize);
    return to;
}

FOR_EACH_MACHINE void premultiplyAlpha(uint8_t* pixels, size_t count) {
    for (size_t i = 0; i < count; ++i) {
        const uint32_t pixel = Rgba8888::read(pixels + i * 4);
        const uint32_t scale = (pixel >> 24) + 1;
        const uint32_t redAndBlue = (pixel & 0xFF00FF) * scale >> 8 & 0xFF00FF;
        const uint32_t green = (pixel & 0xFF00) * scale >> 8 & 0xFF00;
        Rgba8888::write(redAndBlue | green | (pixel & 0xFF000000), pixels + i * 4);
    }
}

FOR_EACH_MACHINE void premultiplyGreyAlpha(uint8_t* pixels, size_t count) {
    for (size_t i = 0; i < count; ++i) {
        pixels[i * 2] = static_cast<uint8_t>(pixels[i * 2] * (pixels[i * 2 + 1] + 1) >> 8);
    }
}

FOR_EACH_MACHINE void straightenAlpha(const uint8_t* __restrict pixels, size_t count, uint8_t* __restrict straight) {
    for (size_t i = 0; i < count; ++i) {
        const uint32_t pixel = Rgba8888::read(pixels + i * 4);
        const uint32_t alpha = pixel >> 24;
        // Nearly opaque colours stay as they are.
        const float scale = alpha > 251 ? 1.0f : alpha == 0 ? 0.0f : 255.0f / static_cast<float>(alpha);
        const auto straighten = [scale](uint32_t colour) {
            return static_cast<uint32_t>(std::min(255.0f, static_cast<float>(colour) * scale));
        };
        const uint32_t red = straighten(pixel & 0xFF);
        const uint32_t green = straighten(pixel >> 8 & 0xFF);
        const uint32_t blue = straighten(pixel >> 16 & 0xFF);
        Rgba8888::write(red | green << 8 | blue << 16 | alpha << 24, straight + i * 4);
    }
}

FOR_EACH_MACHINE void swapRedAndBlue(uint8_t* pixels, size_t count, int bytesPerPixel) {
    if (bytesPerPixel == 4) {
        for (size_t i = 0; i < count; ++i) {
            const uint32_t pixel = Rgba8888::read(pixels + i * 4);
            Rgba8888::write((pixel & 0xFF00FF00) | (pixel >> 16 & 0xFF) | (pixel & 0xFF) << 16, pixels + i * 4);
        }
        return;
    }
    for (size_t i = 0; i < count; ++i) std::swap(pixels[i * 3], pixels[i * 3 + 2]);
}

/// `lowBits` marks the lowest bit of each channel. Half of a sum of channels is made without the carries that would run
/// from one channel into the next.
template <typename Pixel, Pixel lowBits>
FOR_EACH_MACHINE static void halveRow(const uint8_t* __restrict row, int halfWidth, uint8_t* __restrict halved) {
    const auto read = [row](int x) {
        Pixel pixel;
        std::memcpy(&pixel, row + x * sizeof(Pixel), sizeof(Pixel));
        return pixel;
    };
    for (int x = 1; x < halfWidth; ++x) {
        const Pixel left = read(2 * x - 1), right = read(2 * x);
        const Pixel average = (left & right) + (((left ^ right) & static_cast<Pixel>(~lowBits)) >> 1);
        std::memcpy(halved + x * sizeof(Pixel), &average, sizeof(Pixel));
    }
}

FOR_EACH_MACHINE static void halveRowOfBytes(const uint8_t* __restrict row, int halfWidth, uint8_t* __restrict halved) {
    for (int x = 1; x < halfWidth; ++x) {
        for (int channel = 0; channel < 3; ++channel) {
            halved[x * 3 + channel] = (row[(2 * x - 1) * 3 + channel] + row[2 * x * 3 + channel]) / 2;
        }
    }
}

void convertToGrey(const uint8_t* pixels, size_t count, int bytesPerPixel, uint8_t* grey) {
    for (size_t i = 0; i < count; ++i, pixels += bytesPerPixel) {
        grey[i] = static_cast<uint8_t>(pixels[2] * 0.11 + pixels[1] * 0.59 + pixels[0] * 0.30);
    }
}

void halvePixels(const uint8_t* pixels, int width, int height, PixelFormat format, uint8_t* halved) {
    const int pixelSize = getPixelFormatInfo(format)->bitsPerPixel / 8;
    const auto halve = format == PixelFormat::RGBA8888   ? halveRow<uint32_t, 0x01010101>
                       : format == PixelFormat::RGB565   ? halveRow<uint16_t, 0x0821>
                       : format == PixelFormat::RGBA4444 ? halveRow<uint16_t, 0x1111>
                                                         : halveRowOfBytes;
    const int halfWidth = width / 2;
    if (halfWidth == 0) return;
    for (int y = 0; y < height / 2; ++y) {
        const uint8_t* row = pixels + static_cast<size_t>(2 * y) * width * pixelSize;
        uint8_t* to = halved + static_cast<size_t>(y) * halfWidth * pixelSize;
        std::memcpy(to, row, pixelSize);
        halve(row, halfWidth, to);
    }
}

}  // namespace engine
