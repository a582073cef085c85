#pragma once

#include <cstddef>
#include <cstdint>

#include "base/Data.h"
#include "renderer/image/PixelFormat.h"

namespace engine {

// Loops over whole pictures. Counts are in pixels.

/// Converts pixels into `converted` and returns the format they have there. When there is nothing to convert, or no
/// way from one format to the other, it returns `from` and leaves `converted` empty: the given pixels are the result.
PixelFormat convertDataToFormat(const unsigned char* pixels, int64_t length, PixelFormat from, PixelFormat to,
                                Data& converted);

/// RGBA8888 and AI88, in place.
void premultiplyAlpha(uint8_t* pixels, size_t count);
void premultiplyGreyAlpha(uint8_t* pixels, size_t count);
/// Turns premultiplied RGBA8888 back into straight colours.
void straightenAlpha(const uint8_t* pixels, size_t count, uint8_t* straight);

/// Turns B, G, R into R, G, B and back, for pixels of 3 or 4 bytes.
void swapRedAndBlue(uint8_t* pixels, size_t count, int bytesPerPixel);

/// One byte of brightness for each RGB888 or RGBA8888 pixel, weighted as grey TGA pictures are.
void convertToGrey(const uint8_t* pixels, size_t count, int bytesPerPixel, uint8_t* grey);

/// Halves both sides of an RGBA8888, RGB888, RGB565 or RGBA4444 picture. Every second row is dropped; a pixel is the
/// average of two neighbours, and the first of each row stays alone.
void halvePixels(const uint8_t* pixels, int width, int height, PixelFormat format, uint8_t* halved);

}  // namespace engine
