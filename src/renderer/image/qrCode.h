#pragma once

#include <string>

#include "base/Data.h"

namespace engine {

/// A text as a QR code in the middle of a picture: black on white, RGBA8888. `error` is 0 on success; -2: there is no
/// text, -3: it is too long.
Data qrCodePixels(const std::string& text, int width, int height, int& error);

}  // namespace engine
