#include "base/ByteReader.h"
#include "renderer/image/codecs.h"
#include "renderer/image/levels.h"
#include "renderer/image/textureDecoders.h"

namespace engine {

struct PkmHeader {
    bool valid;
    int width;
    int height;
};

static PkmHeader readHeader(ByteReader& reader) {
    const bool marked = reader.text(6) == "PKM 10";
    const auto format = reader.readBigEndian<uint16_t>();
    const int encodedWidth = reader.readBigEndian<uint16_t>(), encodedHeight = reader.readBigEndian<uint16_t>();
    const int width = reader.readBigEndian<uint16_t>(), height = reader.readBigEndian<uint16_t>();
    // Encoded sides are those of whole blocks.
    const auto fits = [](int side, int encoded) { return encoded >= side && encoded - side < 4; };
    const bool valid = marked && format == 0 && fits(width, encodedWidth) && fits(height, encodedHeight);
    return {reader.ok() && valid, width, height};
}

bool isPkm(std::string_view file) {
    ByteReader reader(file);
    return readHeader(reader).valid;
}

bool readPkm(std::string_view file, Bitmap& bitmap) {
    ByteReader reader(file);
    const PkmHeader header = readHeader(reader);
    if (!header.valid) return false;

    bitmap.width = header.width;
    bitmap.height = header.height;
    bitmap.format = PixelFormat::RGB888;
    const uint8_t* packed = reader.take(blocksSize(header.width, header.height, 8));
    if (!packed || !bitmap.allocate(INT32_MAX)) return false;
    decodeETC1Image(packed, bitmap.width, bitmap.height, bitmap.pixels.getBytes());
    return true;
}

}  // namespace engine
