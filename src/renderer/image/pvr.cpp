#include <algorithm>
#include <bit>

#include "renderer/image/codecs.h"
#include "renderer/image/levels.h"
#include "renderer/image/textureDecoders.h"

namespace engine {

// Files of version 2 and 3 hold the same kinds of pixels under different headers of the same size.

static constexpr size_t headerSize = 52;

static bool isPvrtc(PixelFormat format) {
    return format >= PixelFormat::PVRTC4 && format <= PixelFormat::PVRTC2A;
}

static PixelFormat formatOfVersion2(uint8_t pixelType) {
    switch (pixelType) {
        case 0x10:
            return PixelFormat::RGBA4444;
        case 0x11:
            return PixelFormat::RGB5A1;
        case 0x12:
            return PixelFormat::RGBA8888;
        case 0x13:
            return PixelFormat::RGB565;
        case 0x15:
            return PixelFormat::RGB888;
        case 0x16:
            return PixelFormat::I8;
        case 0x17:
            return PixelFormat::AI88;
        case 0x18:
            return PixelFormat::PVRTC2A;
        case 0x19:
            return PixelFormat::PVRTC4A;
        case 0x1A:
            return PixelFormat::BGRA8888;
        case 0x1B:
            return PixelFormat::A8;
        default:
            return PixelFormat::NONE;
    }
}

/// Either a number, or the channels' letters and then their bits.
static PixelFormat formatOfVersion3(std::string_view pixelFormat) {
    using namespace std::string_view_literals;
    static constexpr std::pair<std::string_view, PixelFormat> formats[] = {
        {"\0\0\0\0\0\0\0\0"sv, PixelFormat::PVRTC2},   {"\1\0\0\0\0\0\0\0"sv, PixelFormat::PVRTC2A},
        {"\2\0\0\0\0\0\0\0"sv, PixelFormat::PVRTC4},   {"\3\0\0\0\0\0\0\0"sv, PixelFormat::PVRTC4A},
        {"\6\0\0\0\0\0\0\0"sv, PixelFormat::ETC},      {"bgra\10\10\10\10"sv, PixelFormat::BGRA8888},
        {"rgba\10\10\10\10"sv, PixelFormat::RGBA8888}, {"rgba\4\4\4\4"sv, PixelFormat::RGBA4444},
        {"rgba\5\5\5\1"sv, PixelFormat::RGB5A1},       {"rgb\0\5\6\5\0"sv, PixelFormat::RGB565},
        {"rgb\0\10\10\10\0"sv, PixelFormat::RGB888},   {"a\0\0\0\10\0\0\0"sv, PixelFormat::A8},
        {"l\0\0\0\10\0\0\0"sv, PixelFormat::I8},       {"la\0\0\10\10\0\0"sv, PixelFormat::AI88},
    };
    const auto found = std::find_if(std::begin(formats), std::end(formats),
                                    [pixelFormat](const auto& entry) { return entry.first == pixelFormat; });
    return found == std::end(formats) ? PixelFormat::NONE : found->second;
}

static LevelPacking pvrtcPacking(bool twoBits) {
    const int blockWidth = twoBits ? 8 : 4;
    return {[=](int width, int height) { return std::max(width / blockWidth, 2) * std::max(height / 4, 2) * 8ll; },
            [=](const uint8_t* packed, int width, int height, uint8_t* pixels) {
                decodePVRTC(packed, width, height, twoBits, pixels);
            }};
}

/// Sets the picture's format: that of the file, or the one it is decoded to.
static LevelPacking packingOf(PixelFormat format, Bitmap& bitmap) {
    if (isPvrtc(format)) {
        bitmap.format = PixelFormat::RGBA8888;
        return pvrtcPacking(format == PixelFormat::PVRTC2 || format == PixelFormat::PVRTC2A);
    }
    if (format == PixelFormat::ETC) {
        bitmap.format = PixelFormat::RGB888;
        return {[](int width, int height) { return blocksSize(width, height, 8); }, decodeETC1Image};
    }
    bitmap.format = format;
    const PixelFormatInfo* info = getPixelFormatInfo(format);
    const int bytesPerPixel = info ? info->bitsPerPixel / 8 : 0;
    return {[=](int width, int height) { return static_cast<int64_t>(width) * height * bytesPerPixel; }, nullptr};
}

static bool readPixels(ByteReader& reader, PixelFormat format, std::optional<uint32_t> levelCount, Bitmap& bitmap) {
    const auto isPowerOfTwo = [](int side) { return side > 0 && std::has_single_bit(static_cast<unsigned>(side)); };
    if (isPvrtc(format) && !(isPowerOfTwo(bitmap.width) && isPowerOfTwo(bitmap.height))) return false;

    const LevelPacking packing = packingOf(format, bitmap);
    return readLevels(reader, packing, levelCount, 0, bitmap);
}

static bool readVersion2(std::string_view file, Bitmap& bitmap) {
    ByteReader header(file);
    header.skip(4);
    bitmap.height = header.read<int32_t>();
    bitmap.width = header.read<int32_t>();
    header.skip(4);
    const PixelFormat format = formatOfVersion2(header.read<uint32_t>() & 0xFF);
    const auto pixelsSize = header.read<uint32_t>();
    header.seek(headerSize);
    const std::string_view pixels = header.text(pixelsSize);
    if (!header.ok()) return false;
    ByteReader reader(pixels);
    return readPixels(reader, format, std::nullopt, bitmap);
}

static bool readVersion3(std::string_view file, Bitmap& bitmap) {
    ByteReader header(file);
    header.skip(4);
    constexpr uint32_t premultiplied = 2;
    bitmap.premultipliedAlpha = header.read<uint32_t>() & premultiplied;
    const PixelFormat format = formatOfVersion3(header.text(8));
    header.skip(8);
    bitmap.height = header.read<int32_t>();
    bitmap.width = header.read<int32_t>();
    header.skip(12);
    const auto levelCount = header.read<uint32_t>();
    const auto metadataSize = header.read<uint32_t>();
    header.skip(metadataSize);
    return readPixels(header, format, levelCount, bitmap);
}

bool readPvr(std::string_view file, bool version2Premultiplied, Bitmap& bitmap) {
    if (file.starts_with("PVR\3")) return readVersion3(file, bitmap);
    bitmap.premultipliedAlpha = version2Premultiplied;
    return readVersion2(file, bitmap);
}

}  // namespace engine
