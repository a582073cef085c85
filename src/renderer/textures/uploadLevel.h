#pragma once

#include "renderer/image/MipmapInfo.h"
#include "renderer/image/PixelFormat.h"

namespace engine {

/// Sends one level to the bound texture, or to the face of the bound cube that the target names. False, with a log
/// line, when GL has an error afterwards.
bool uploadLevel(unsigned target, const MipmapInfo& level, int index, const PixelFormatInfo& info, int width,
                 int height);

}  // namespace engine
