#pragma once

#include "renderer/textures/Texture2D.h"

namespace engine {

/// Textures loaded meanwhile get another default format than usual; a negative number leaves it alone.
class PixelFormatOverride {
public:
    explicit PixelFormatOverride(int format) : _before(Texture2D::getDefaultAlphaPixelFormat()) {
        if (format >= 0) Texture2D::setDefaultAlphaPixelFormat(static_cast<PixelFormat>(format));
    }
    ~PixelFormatOverride() { Texture2D::setDefaultAlphaPixelFormat(_before); }
    PixelFormatOverride(const PixelFormatOverride&) = delete;
    PixelFormatOverride& operator=(const PixelFormatOverride&) = delete;

private:
    PixelFormat _before;
};

}  // namespace engine
