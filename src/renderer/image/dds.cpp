#include "renderer/image/codecs.h"
#include "renderer/image/levels.h"
#include "renderer/image/textureDecoders.h"

namespace engine {

static PixelFormat formatOfCode(std::string_view code) {
    if (code == "DXT1") return PixelFormat::S3TC_DXT1;
    if (code == "DXT3") return PixelFormat::S3TC_DXT3;
    if (code == "DXT5") return PixelFormat::S3TC_DXT5;
    return PixelFormat::NONE;
}

bool readDds(std::string_view file, bool keepCompressed, Bitmap& bitmap) {
    ByteReader header(file);
    header.skip(12);
    bitmap.height = header.read<int32_t>();
    bitmap.width = header.read<int32_t>();
    header.skip(8);
    const auto levelCount = header.read<uint32_t>();
    header.seek(84);
    const PixelFormat format = formatOfCode(header.text(4));
    if (format == PixelFormat::NONE) return false;

    LevelPacking packing;
    packing.packedSize = [format](int width, int height) {
        return blocksSize(width, height, format == PixelFormat::S3TC_DXT1 ? 8 : 16);
    };
    if (!keepCompressed) {
        packing.decode = [format](const uint8_t* packed, int width, int height, uint8_t* pixels) {
            decodeS3TC(packed, width, height, format, pixels);
        };
    }
    bitmap.format = keepCompressed ? format : PixelFormat::RGBA8888;
    bitmap.premultipliedAlpha = false;
    header.seek(128);
    return readLevels(header, packing, levelCount, 0, bitmap);
}

}  // namespace engine
