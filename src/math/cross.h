#pragma once

#include "math/Vec3.h"

namespace engine {

constexpr Vec3 cross(Vec3 a, const Vec3& b) {
    a.cross(b);
    return a;
}

}  // namespace engine
