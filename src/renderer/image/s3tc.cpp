#include "renderer/image/blocks.h"
#include "renderer/image/textureDecoders.h"

namespace engine {

static std::array<uint32_t, 4> makeColoursOfS3tc(uint16_t packedFirst, uint16_t packedLast, AlphaBlock alphaBlock) {
    const EndColour first = EndColour::from565(packedFirst), last = EndColour::from565(packedLast);
    const bool hasAlphas = alphaBlock != AlphaBlock::None;
    const uint32_t alpha = hasAlphas ? 0 : 255;
    if (hasAlphas || packedFirst > packedLast) {
        return {first.withAlpha(alpha), last.withAlpha(alpha), third(first, last).withAlpha(alpha),
                third(last, first).withAlpha(alpha)};
    }
    const EndColour middle{(first.red + last.red) / 2, (first.green + last.green) / 2, (first.blue + last.blue) / 2};
    constexpr uint32_t transparent = 0;
    return {first.withAlpha(alpha), last.withAlpha(alpha), middle.withAlpha(alpha), transparent};
}

void decodeS3TC(const uint8_t* packed, int width, int height, PixelFormat format, uint8_t* pixels) {
    const AlphaBlock alphaBlock = format == PixelFormat::S3TC_DXT1   ? AlphaBlock::None
                                  : format == PixelFormat::S3TC_DXT3 ? AlphaBlock::Explicit
                                                                     : AlphaBlock::Interpolated;
    decodeBlocks(packed, width, height, alphaBlock, pixels, makeColoursOfS3tc);
}

}  // namespace engine
