#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "math/Vec3.h"

namespace engine {

/// Cuts a face, which may be concave, into triangles that run the same way round. Its corners and the result are
/// indices into the positions. One that crosses itself gets as many triangles, but they may lie outside it.
std::vector<uint32_t> triangulate(std::vector<uint32_t> face, std::span<const Vec3> positions);

}  // namespace engine
