#pragma once

#include <cstddef>

#include "base/Ref.h"
#include "renderer/PixelFormat.h"

namespace engine {

class Size;

/// A 2D texture in GL memory.
class Texture2D : public Ref {
public:
    Texture2D() = default;
    ~Texture2D() override;

    /// False for a format that can't become a texture.
    bool initWithData(const void* data, size_t dataLength, PixelFormat format, int pixelsWide, int pixelsHigh,
                      const Size& contentSize);

    /// The GL name, 0 when there is none.
    unsigned getName() const { return _name; }
    PixelFormat getPixelFormat() const { return _pixelFormat; }
    int getPixelsWide() const { return _pixelsWide; }
    int getPixelsHigh() const { return _pixelsHigh; }

private:
    unsigned _name = 0;
    PixelFormat _pixelFormat = PixelFormat::AUTO;
    int _pixelsWide = 0;
    int _pixelsHigh = 0;
};

}  // namespace engine
