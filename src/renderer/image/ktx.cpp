#include "renderer/image/codecs.h"
#include "renderer/image/levels.h"
#include "renderer/image/textureDecoders.h"

namespace engine {

static PixelFormat formatOfInternal(uint32_t internalFormat) {
    switch (internalFormat) {
        case 0x8C92:
            return PixelFormat::ATC_RGB;
        case 0x8C93:
            return PixelFormat::ATC_EXPLICIT_ALPHA;
        case 0x87EE:
            return PixelFormat::ATC_INTERPOLATED_ALPHA;
        default:
            return PixelFormat::NONE;
    }
}

bool readKtx(std::string_view file, Bitmap& bitmap) {
    ByteReader header(file);
    header.skip(28);
    const PixelFormat format = formatOfInternal(header.read<uint32_t>());
    header.skip(4);
    bitmap.width = header.read<int32_t>();
    bitmap.height = header.read<int32_t>();
    header.skip(12);
    const auto levelCount = header.read<uint32_t>();
    const auto keyValueSize = header.read<uint32_t>();
    header.skip(keyValueSize);
    if (format == PixelFormat::NONE) return false;

    LevelPacking packing;
    packing.packedSize = [format](int width, int height) {
        return blocksSize(width, height, format == PixelFormat::ATC_RGB ? 8 : 16);
    };
    packing.decode = [format](const uint8_t* packed, int width, int height, uint8_t* pixels) {
        decodeATC(packed, width, height, format, pixels);
    };
    bitmap.format = PixelFormat::RGBA8888;
    // Each level follows its own size.
    return readLevels(header, packing, levelCount, sizeof(uint32_t), bitmap);
}

}  // namespace engine
