#include "math/Vec4.h"

namespace engine {

Vec4 Vec4::fromColor(uint32_t color) {
    const auto channel = [color](int shift) { return static_cast<float>(color >> shift & 0xff) / 255; };
    return {channel(24), channel(16), channel(8), channel(0)};
}

float Vec4::angle(const Vec4& a, const Vec4& b) {
    const float p = a.w * b.x - a.x * b.w - a.y * b.z + a.z * b.y;
    const float q = a.w * b.y - a.y * b.w - a.z * b.x + a.x * b.z;
    const float r = a.w * b.z - a.z * b.w - a.x * b.y + a.y * b.x;
    return std::atan2(std::sqrt(p * p + q * q + r * r) + MATH_SMALL, a.dot(b));
}

}  // namespace engine
