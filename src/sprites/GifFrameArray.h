#pragma once

#include <memory>
#include <string>

#include "base/Vector.h"
#include "sprites/SpriteFrame.h"

namespace engine {

/// The pictures of an animated GIF as sprite frames, each with a texture of its own.
class GifFrameArray {
public:
    /// Null when the file can't be decoded.
    static std::unique_ptr<GifFrameArray> create(const std::string& path);
    bool initWithGifFile(const std::string& path);

    const Vector<SpriteFrame*>& getFrames() const { return _frames; }

private:
    Vector<SpriteFrame*> _frames;
};

}  // namespace engine
