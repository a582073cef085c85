#pragma once

#include <functional>

#include "math/Vec3.h"
#include "particle3d/affectors/forces/PSNoise3D.h"
#include "particle3d/script/PSWords.h"

namespace engine {

/// A box in the world in which a force points up the slopes of a noise.
struct PSForceField : PSNoise3D {
    /// No matrix is ever calculated: a field of that type has no force.
    enum ForceFieldType { FF_REALTIME_CALC, FF_MATRIX_CALC };
    friend PSWords wordsOf(ForceFieldType) { return {"realtime", "matrix"}; }

    ForceFieldType forceFieldType = FF_REALTIME_CALC;
    Vec3 worldSize{500, 500, 500};
    /// The lowest corner.
    Vec3 positionBase;

    /// The noise is compared `delta` to either side, in shares of the box. Zero outside the box.
    Vec3 computeForce(const Vec3& position, double delta) const {
        const Vec3 at = Vec3::map(std::divides<float>(), position - positionBase, worldSize);
        // Nothing is inside a side of 0, which gives no number.
        const auto inside = [](float share) { return share >= 0 && share <= 1; };
        if (forceFieldType == FF_MATRIX_CALC || !inside(at.x) || !inside(at.y) || !inside(at.z)) return {};
        const auto slope = [&](double x, double y, double z) {
            return static_cast<float>(noise(at.x + x, at.y + y, at.z + z) - noise(at.x - x, at.y - y, at.z - z));
        };
        return {slope(delta, 0, 0), slope(0, delta, 0), slope(0, 0, delta)};
    }
};

}  // namespace engine
