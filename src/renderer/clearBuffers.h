#pragma once

#include "math/Color.h"

namespace engine {

/// Clears buffers of the bound frame buffer, which GL's bits name. Depth writes are off afterwards.
void clearWithDepth(const Color4F& color, unsigned buffers);

struct ClearValues {
    Color4F color{};
    float depth = 1;
    int stencil = 0;
};
/// The same with other values, and depth writes stay as they are.
void clearBuffers(unsigned buffers, const ClearValues& values);

}  // namespace engine
