#pragma once

#include <cstdint>

namespace engine {

/// How the bytes of a picture are laid out. The 16-bit formats are values in the machine's byte order.
enum class PixelFormat : int32_t {
    NONE = -1,
    /// The source's own format.
    AUTO,
    BGRA8888,
    RGBA8888,
    RGB888,
    RGB565,
    A8,
    I8,
    AI88,
    RGBA4444,
    RGB5A1,
    PVRTC4,
    PVRTC4A,
    PVRTC2,
    PVRTC2A,
    ETC,
    S3TC_DXT1,
    S3TC_DXT3,
    S3TC_DXT5,
    ATC_RGB,
    ATC_EXPLICIT_ALPHA,
    ATC_INTERPOLATED_ALPHA,
    DEPTH,
};

/// What GL needs to know to take a format.
struct PixelFormatInfo {
    unsigned internalFormat;
    unsigned format;
    unsigned type;
    int bitsPerPixel;
    bool compressed;
    bool alpha;
};

/// Null for a format that can't become a texture.
const PixelFormatInfo* getPixelFormatInfo(PixelFormat format);

}  // namespace engine
