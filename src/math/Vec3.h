#pragma once

#include "math/Vec3D.h"

namespace engine {

/// A point, a direction or a colour without alpha.
class Vec3 : public SpaceVector<Vec3, float> {
public:
    static const Vec3 ZERO;

    constexpr Vec3() = default;
    using SpaceVector::SpaceVector;
    explicit constexpr Vec3(const Vec3D& v)
        : SpaceVector(static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z)) {}
};

inline constexpr Vec3 Vec3::ZERO;

}  // namespace engine
