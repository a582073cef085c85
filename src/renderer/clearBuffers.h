#pragma once

namespace engine {

struct Color4F;

/// Clears buffers of the bound frame buffer, which GL's bits name. Depth writes are off afterwards.
void clearWithDepth(const Color4F& color, unsigned buffers);

}  // namespace engine
