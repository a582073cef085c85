#pragma once

#include <cstdint>

#include "math/VectorArithmetic.h"

namespace engine {

/// A homogeneous point or a colour. Aligned, so that it moves as one unit.
class alignas(16) Vec4 : public VectorArithmetic<Vec4, float> {
public:
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 0;

    static const Vec4 ZERO;
    static const Vec4 ONE;
    static const Vec4 UNIT_X;
    static const Vec4 UNIT_Y;
    static const Vec4 UNIT_Z;
    static const Vec4 UNIT_W;

    constexpr Vec4() = default;
    constexpr Vec4(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
    explicit constexpr Vec4(const float* array) : x(array[0]), y(array[1]), z(array[2]), w(array[3]) {}
    /// The way from one point to another.
    constexpr Vec4(const Vec4& from, const Vec4& to) : Vec4(to - from) {}
    /// From 0xRRGGBBAA.
    static Vec4 fromColor(uint32_t color);
    using VectorArithmetic::set;
    constexpr void set(float newX, float newY, float newZ, float newW) { *this = {newX, newY, newZ, newW}; }
    constexpr void set(const float* array) { *this = Vec4(array); }
    constexpr bool operator==(const Vec4& v) const { return x == v.x && y == v.y && z == v.z && w == v.w; }

    constexpr bool isZero() const { return *this == ZERO; }
    constexpr bool isOne() const { return *this == ONE; }

    /// The unsigned angle in radians.
    static float angle(const Vec4& a, const Vec4& b);

    template <typename Function, typename... Vectors>
    static constexpr Vec4 map(Function function, const Vectors&... v) {
        return {function(v.x...), function(v.y...), function(v.z...), function(v.w...)};
    }
    constexpr float sum() const { return x + y + z + w; }
};

inline constexpr Vec4 Vec4::ZERO;
inline constexpr Vec4 Vec4::ONE{1, 1, 1, 1};
inline constexpr Vec4 Vec4::UNIT_X{1, 0, 0, 0};
inline constexpr Vec4 Vec4::UNIT_Y{0, 1, 0, 0};
inline constexpr Vec4 Vec4::UNIT_Z{0, 0, 1, 0};
inline constexpr Vec4 Vec4::UNIT_W{0, 0, 0, 1};

}  // namespace engine
