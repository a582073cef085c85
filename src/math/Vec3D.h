#pragma once

#include "math/SpaceVector.h"

namespace engine {

/// The double-precision twin of Vec3, for hit tests that need it.
class Vec3D : public SpaceVector<Vec3D, double> {
public:
    constexpr Vec3D() = default;
    using SpaceVector::SpaceVector;
    using VectorArithmetic::add;
    constexpr void add(double dx, double dy, double dz) { *this += Vec3D(dx, dy, dz); }
};

}  // namespace engine
