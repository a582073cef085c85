#pragma once

#include <cstdint>

#include "math/VectorArithmetic.h"

namespace engine {

/// What Vec3 and its double-precision twin Vec3D do alike.
template <typename Vector, typename Number>
class SpaceVector : public VectorArithmetic<Vector, Number> {
public:
    Number x = 0;
    Number y = 0;
    Number z = 0;

    constexpr SpaceVector() = default;
    constexpr SpaceVector(Number x, Number y, Number z) : x(x), y(y), z(z) {}
    explicit constexpr SpaceVector(const Number* array) : SpaceVector(array[0], array[1], array[2]) {}
    /// The way from one point to another.
    constexpr SpaceVector(const Vector& from, const Vector& to)
        : SpaceVector(to.x - from.x, to.y - from.y, to.z - from.z) {}
    /// From 0xRRGGBB.
    static constexpr Vector fromColor(uint32_t color) {
        const auto channel = [color](int shift) { return static_cast<Number>(color >> shift & 0xff) / 255; };
        return {channel(16), channel(8), channel(0)};
    }

    using VectorArithmetic<Vector, Number>::set;
    constexpr void set(Number newX, Number newY, Number newZ) { x = newX, y = newY, z = newZ; }
    constexpr void set(const Number* array) { set(array[0], array[1], array[2]); }
    friend constexpr bool operator==(const Vector& a, const Vector& b) {
        return a.x == b.x && a.y == b.y && a.z == b.z;
    }

    /// The unsigned angle in radians, of single precision.
    static float angle(const Vector& a, const Vector& b) {
        Vector normal;
        cross(a, b, &normal);
        const double sine = std::sqrt(static_cast<double>(normal.lengthSquared()));
        return std::atan2(static_cast<float>(sine + MATH_SMALL), static_cast<float>(a.dot(b)));
    }
    /// this = this x v
    constexpr void cross(const Vector& v) {
        auto& self = static_cast<Vector&>(*this);
        cross(self, v, &self);
    }
    static constexpr void cross(const Vector& a, const Vector& b, Vector* result) {
        *result = {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }

    /// Moves towards the target, the faster the shorter the response time.
    constexpr void smooth(const Vector& target, Number elapsedTime, Number responseTime) {
        if (!(elapsedTime > 0)) return;
        auto& self = static_cast<Vector&>(*this);
        self += (target - self) * (elapsedTime / (elapsedTime + responseTime));
    }
    constexpr Vector lerp(const Vector& target, Number alpha) const {
        return static_cast<const Vector&>(*this) * (1 - alpha) + target * alpha;
    }

    template <typename Function, typename... Vectors>
    static constexpr Vector map(Function function, const Vectors&... v) {
        return {function(v.x...), function(v.y...), function(v.z...)};
    }
    constexpr Number sum() const { return x + y + z; }
};

}  // namespace engine
