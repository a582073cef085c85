#pragma once

#include <utility>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "renderer/image/Image.h"

namespace engine {

/// One picture of an animation, as large as the whole screen of the GIF.
class GifFrame : public Ref {
public:
    GifFrame(RefPtr<Image> image, int delay) : _image(std::move(image)), _delay(delay) {}

    Image* getImage() const { return _image; }
    /// How long it shows, in milliseconds.
    int getDelay() const { return _delay; }

private:
    const RefPtr<Image> _image;
    const int _delay;
};

}  // namespace engine
