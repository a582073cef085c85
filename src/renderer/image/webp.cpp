#include <algorithm>

#include <webp/decode.h>
#include <webp/encode.h>

#include "base/log.h"
#include "renderer/image/codecs.h"

namespace engine {

bool readWebp(std::string_view file, Bitmap& bitmap) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(file.data());
    WebPDecoderConfig config;
    if (!WebPInitDecoderConfig(&config)) return false;
    if (WebPGetFeatures(bytes, file.size(), &config.input) != VP8_STATUS_OK) return false;

    const bool hasAlpha = config.input.has_alpha;
    bitmap.width = config.input.width;
    bitmap.height = config.input.height;
    bitmap.format = hasAlpha ? PixelFormat::RGBA8888 : PixelFormat::RGB888;
    bitmap.premultipliedAlpha = hasAlpha;
    if (!bitmap.allocate(std::max<int64_t>(largestPlainBitmap, file.size() * 4096))) return false;

    // Straight into our own pixels.
    config.output.colorspace = hasAlpha ? MODE_rgbA : MODE_RGB;
    config.output.is_external_memory = 1;
    config.output.u.RGBA.rgba = bitmap.pixels.getBytes();
    config.output.u.RGBA.size = bitmap.pixels.getSize();
    config.output.u.RGBA.stride = bitmap.width * (hasAlpha ? 4 : 3);
    const bool read = WebPDecode(bytes, file.size(), &config) == VP8_STATUS_OK;
    WebPFreeDecBuffer(&config.output);
    return read;
}

static int appendBytes(const uint8_t* bytes, size_t size, const WebPPicture* webp) {
    static_cast<std::string*>(webp->custom_ptr)->append(reinterpret_cast<const char*>(bytes), size);
    return 1;
}

std::string writeWebp(const Bitmap& bitmap, int quality) {
    WebPConfig config;
    WebPPicture webp;
    if (!WebPConfigPreset(&config, WEBP_PRESET_PHOTO, static_cast<float>(quality))) return {};
    if (!WebPValidateConfig(&config) || !WebPPictureInit(&webp)) return {};

    std::string file;
    webp.width = bitmap.width;
    webp.height = bitmap.height;
    webp.writer = appendBytes;
    webp.custom_ptr = &file;
    const uint8_t* pixels = bitmap.pixels.getBytes();
    const bool imported = bitmap.format == PixelFormat::RGBA8888
                              ? WebPPictureImportRGBA(&webp, pixels, bitmap.width * 4)
                              : WebPPictureImportRGB(&webp, pixels, bitmap.width * 3);
    const bool encoded = imported && WebPEncode(&config, &webp);
    if (imported && !encoded) logError("Error! Cannot encode picture as WebP, Error code: %d", webp.error_code);
    WebPPictureFree(&webp);
    return encoded ? file : std::string();
}

}  // namespace engine
