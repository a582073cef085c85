#include "renderer/image/qrCode.h"

#include <qrencode.h>

#include <algorithm>
#include <cstring>
#include <memory>

namespace engine {

Data qrCodePixels(const std::string& text, int width, int height, int& error) {
    error = text.empty() ? -2 : 0;
    if (error) return {};
    const std::unique_ptr<QRcode, void (*)(QRcode*)> code(QRcode_encodeString8bit(text.c_str(), 0, QR_ECLEVEL_H),
                                                          QRcode_free);
    if (!code) {
        error = -3;
        return {};
    }
    Data pixels = Data::allocate(static_cast<int64_t>(width) * height * 4);
    if (!pixels.getBytes()) return pixels;
    std::memset(pixels.getBytes(), 0xFF, pixels.getSize());

    const int modules = code->width;
    const int side = std::max(std::min(width, height) / modules, 1);  // Of a module, in pixels.
    const int left = std::max(width - modules * side, 0) / 2, top = std::max(height - modules * side, 0) / 2;
    for (int y = top; y < std::min(top + modules * side, height); ++y) {
        for (int x = left; x < std::min(left + modules * side, width); ++x) {
            const bool dark = code->data[(y - top) / side * modules + (x - left) / side] & 1;
            if (dark) std::memset(pixels.getBytes() + (static_cast<int64_t>(y) * width + x) * 4, 0, 3);
        }
    }
    return pixels;
}

}  // namespace engine
