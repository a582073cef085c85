#include "renderer/commands/Triangles.h"

namespace engine {

constexpr std::array<uint16_t, maxBatchIndices> allQuadIndices = [] {
    std::array<uint16_t, maxBatchIndices> indices{};
    for (int quad = 0; quad < maxBatchQuads; ++quad) {
        int at = quad * 6;
        for (const int corner : {0, 1, 2, 3, 2, 1}) indices[at++] = static_cast<uint16_t>(quad * 4 + corner);
    }
    return indices;
}();

}  // namespace engine
