#pragma once

#include <optional>
#include <span>

#include "math/Vec3.h"

namespace engine::wwise::SoundEngine {

/// The point of a flat polygon, inside or on its outline, that is nearest to the given one: where the sound of a lake
/// comes from. The inside is the fan of triangles around the first vertex. Nothing for no vertices.
std::optional<Vec3> GetNearestPoint(std::span<const Vec3> vertices, const Vec3& point);

}  // namespace engine::wwise::SoundEngine
