#pragma once

#include <functional>
#include <string>

#include "base/RefPtr.h"
#include "math/Size.h"
#include "renderer/image/Image.h"

namespace engine::utils {

/// The window's size in pixels, not rounded.
Size frameBufferSize();
/// What the bound frame buffer holds, at the window's size; null when there is no memory for it.
RefPtr<Image> readFrameBuffer();

/// Told on the main thread whether the picture was saved, and where.
using AfterCaptured = std::function<void(bool succeeded, const std::string& path)>;

/// Saves the next frame as ".png", ".jpg" or ".webp", in the writable folder unless the name is a full path. One
/// request a frame: another one is not answered.
void captureScreen(const AfterCaptured& afterCaptured, const std::string& fileName);

/// Does so now; the frame must be drawn and not yet shown. Fails while the capture before is still being saved.
void onCaptureScreen(const AfterCaptured& afterCaptured, const std::string& fileName);

}  // namespace engine::utils
