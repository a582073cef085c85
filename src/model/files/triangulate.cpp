#include "model/files/triangulate.h"

#include <algorithm>

#include "math/cross.h"

namespace engine {

/// Twice the triangle's area, along its normal.
static Vec3 areaOf(const Vec3& a, const Vec3& b, const Vec3& c) {
    return cross(b - a, c - a);
}

std::vector<uint32_t> triangulate(std::vector<uint32_t> face, std::span<const Vec3> positions) {
    if (face.size() < 3) return {};
    const auto corner = [&](size_t i) -> const Vec3& { return positions[face[i % face.size()]]; };
    Vec3 normal;
    for (size_t i = 2; i < face.size(); ++i) normal += areaOf(corner(0), corner(i - 1), corner(i));
    const auto turn = [&](const Vec3& a, const Vec3& b, const Vec3& c) { return areaOf(a, b, c).dot(normal); };

    // An ear is a corner that points outwards and has no other corner in its triangle.
    const auto isEar = [&](const Vec3& a, const Vec3& b, const Vec3& c) {
        return turn(a, b, c) > 0 && std::ranges::none_of(face, [&](uint32_t index) {
                   const Vec3& other = positions[index];
                   if (other == a || other == b || other == c) return false;
                   return turn(a, b, other) >= 0 && turn(b, c, other) >= 0 && turn(c, a, other) >= 0;
               });
    };

    std::vector<uint32_t> triangles;
    for (size_t at = 0, misses = 0; face.size() > 3 && misses < face.size(); at %= face.size()) {
        if (!isEar(corner(at), corner(at + 1), corner(at + 2))) {
            ++at;
            ++misses;
            continue;
        }
        for (size_t i = at; i < at + 3; ++i) triangles.push_back(face[i % face.size()]);
        face.erase(face.begin() + static_cast<ptrdiff_t>((at + 1) % face.size()));
        misses = 0;
    }
    for (size_t i = 2; i < face.size(); ++i) triangles.insert(triangles.end(), {face[0], face[i - 1], face[i]});
    return triangles;
}

}  // namespace engine
