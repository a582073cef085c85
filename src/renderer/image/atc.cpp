#include "renderer/image/blocks.h"
#include "renderer/image/textureDecoders.h"

namespace engine {

/// `base` less a quarter of `other`.
static EndColour darken(const EndColour& base, const EndColour& other) {
    const auto darken = [](uint32_t base, uint32_t other) { return base - std::min(base, other / 4); };
    return {darken(base.red, other.red), darken(base.green, other.green), darken(base.blue, other.blue)};
}

static std::array<uint32_t, 4> makeColoursOfAtc(uint16_t packedFirst, uint16_t packedLast, AlphaBlock alphaBlock) {
    // The first colour gives its top bit to say how the four are made; its green shares a bit with blue instead.
    const EndColour first{EndColour::fiveBits(packedFirst >> 10), EndColour::sixBits(packedFirst >> 4),
                          EndColour::fiveBits(packedFirst)};
    const EndColour last = EndColour::from565(packedLast);
    const uint32_t alpha = alphaBlock == AlphaBlock::None ? 255 : 0;
    if (packedFirst & 0x8000) {
        constexpr EndColour black{0, 0, 0};
        return {black.withAlpha(alpha), darken(first, last).withAlpha(alpha), first.withAlpha(alpha),
                last.withAlpha(alpha)};
    }
    return {first.withAlpha(alpha), third(first, last).withAlpha(alpha), third(last, first).withAlpha(alpha),
            last.withAlpha(alpha)};
}

void decodeATC(const uint8_t* packed, int width, int height, PixelFormat format, uint8_t* pixels) {
    const AlphaBlock alphaBlock = format == PixelFormat::ATC_RGB              ? AlphaBlock::None
                                  : format == PixelFormat::ATC_EXPLICIT_ALPHA ? AlphaBlock::Explicit
                                                                              : AlphaBlock::Interpolated;
    decodeBlocks(packed, width, height, alphaBlock, pixels, makeColoursOfAtc);
}

}  // namespace engine
