#include "renderer/image/Bitmap.h"

#include <cstdint>
#include <cstdlib>

namespace engine {

bool Bitmap::allocate(int64_t mostPixels) {
    const PixelFormatInfo* info = getPixelFormatInfo(format);
    if (!info || width <= 0 || height <= 0) return false;

    const int64_t count = static_cast<int64_t>(width) * height;
    const int64_t bytesPerPixel = info->bitsPerPixel / 8;
    // Whoever takes the pixels counts their bytes in 32 bits.
    if (count > mostPixels || count > INT32_MAX / bytesPerPixel) return false;

    auto* buffer = static_cast<unsigned char*>(std::malloc(count * bytesPerPixel));
    if (!buffer) return false;
    pixels.fastSet(buffer, count * bytesPerPixel);
    return true;
}

}  // namespace engine
