#pragma once

#include <array>
#include <cstdint>

#include "math/BlendFunc.h"
#include "math/Color.h"
#include "math/Mat4.h"
#include "math/Quaternion.h"
#include "math/Rect.h"
#include "math/Size.h"
#include "math/Vec2.h"
#include "math/Vec3.h"
#include "math/Vec4.h"

namespace engine {

/// How a value that scripts see as a row of numbers is split into them: points, sizes, colours, blend functions.
template <typename T>
struct ScriptValueParts;

template <typename T>
concept HasParts = requires {
    ScriptValueParts<T>::count;
};

template <typename T, typename PartType, int Count>
struct PartsInOrder {
    using Part = PartType;
    static constexpr int count = Count;
    static T join(const std::array<Part, Count>& parts) {
        return std::apply([](auto... part) { return T(part...); }, parts);
    }
};

template <>
struct ScriptValueParts<Vec2> : PartsInOrder<Vec2, float, 2> {
    static std::array<float, 2> split(const Vec2& v) { return {v.x, v.y}; }
};
template <>
struct ScriptValueParts<Vec3> : PartsInOrder<Vec3, float, 3> {
    static std::array<float, 3> split(const Vec3& v) { return {v.x, v.y, v.z}; }
};
template <>
struct ScriptValueParts<Vec4> : PartsInOrder<Vec4, float, 4> {
    static std::array<float, 4> split(const Vec4& v) { return {v.x, v.y, v.z, v.w}; }
};
template <>
struct ScriptValueParts<Quaternion> : PartsInOrder<Quaternion, float, 4> {
    static std::array<float, 4> split(const Quaternion& q) { return {q.x, q.y, q.z, q.w}; }
};
/// Column by column.
template <>
struct ScriptValueParts<Mat4> {
    using Part = float;
    static constexpr int count = 16;
    static Mat4 join(const std::array<float, 16>& columns) { return Mat4(columns.data()); }
    static std::array<float, 16> split(const Mat4& matrix) { return std::to_array(matrix.m); }
};
template <>
struct ScriptValueParts<Size> : PartsInOrder<Size, float, 2> {
    static std::array<float, 2> split(const Size& size) { return {size.width, size.height}; }
};
template <>
struct ScriptValueParts<Rect> : PartsInOrder<Rect, float, 4> {
    static std::array<float, 4> split(const Rect& rect) {
        return {rect.origin.x, rect.origin.y, rect.size.width, rect.size.height};
    }
};
template <>
struct ScriptValueParts<Color3B> : PartsInOrder<Color3B, uint8_t, 3> {
    static std::array<uint8_t, 3> split(const Color3B& color) { return {color.r, color.g, color.b}; }
};
template <>
struct ScriptValueParts<Color4B> : PartsInOrder<Color4B, uint8_t, 4> {
    static std::array<uint8_t, 4> split(const Color4B& color) { return {color.r, color.g, color.b, color.a}; }
};
template <>
struct ScriptValueParts<Color4F> : PartsInOrder<Color4F, float, 4> {
    static std::array<float, 4> split(const Color4F& color) { return {color.r, color.g, color.b, color.a}; }
};
template <>
struct ScriptValueParts<BlendFunc> : PartsInOrder<BlendFunc, unsigned, 2> {
    static std::array<unsigned, 2> split(const BlendFunc& blend) { return {blend.src, blend.dst}; }
};

}  // namespace engine
