#pragma once

#include "base/Ref.h"

namespace engine {

/// A 2D texture in GL memory.
class Texture2D : public Ref {
public:
    /// The GL name, 0 when there is none.
    unsigned getName() const { return _name; }
    int getPixelsWide() const { return _pixelsWide; }
    int getPixelsHigh() const { return _pixelsHigh; }

protected:
    unsigned _name = 0;
    int _pixelsWide = 0;
    int _pixelsHigh = 0;
};

}  // namespace engine
