#pragma once

#include <cstdint>

#include "renderer/image/PixelFormat.h"

namespace engine {

// Decoders for textures that the graphics card can't take. `packed` holds all blocks that touch the picture; what they
// hold beyond its edges is left out. They write RGBA8888, and ETC RGB888.

/// S3TC_DXT1, S3TC_DXT3 and S3TC_DXT5.
void decodeS3TC(const uint8_t* packed, int width, int height, PixelFormat format, uint8_t* pixels);
/// ATC_RGB, ATC_EXPLICIT_ALPHA and ATC_INTERPOLATED_ALPHA.
void decodeATC(const uint8_t* packed, int width, int height, PixelFormat format, uint8_t* pixels);
void decodeETC1Image(const uint8_t* packed, int width, int height, uint8_t* pixels);
void decodeETC1ImageTo565(const uint8_t* packed, int width, int height, uint16_t* pixels);
/// Both sides are powers of two. At least 2 × 2 blocks are there, however small the picture.
void decodePVRTC(const uint8_t* packed, int width, int height, bool twoBits, uint8_t* pixels);

}  // namespace engine
