#include "audio/banks/nearestPoint.h"
#include "math/cross.h"

namespace engine::wwise::SoundEngine {

static Vec3 nearestOnSegment(const Vec3& from, const Vec3& to, const Vec3& point) {
    if (from == to) return from;
    const float share = (point - from).dot(to - from) / from.distanceSquared(to);
    return share <= 0 ? from : share >= 1 ? to : from.lerp(to, share);
}

static Vec3 nearestOnOutline(std::span<const Vec3> vertices, const Vec3& point) {
    Vec3 nearest = vertices[0];
    for (size_t i = 0; i < vertices.size(); ++i) {
        const Vec3 candidate = nearestOnSegment(vertices[i], vertices[(i + 1) % vertices.size()], point);
        if (i == 0 || point.distanceSquared(candidate) < point.distanceSquared(nearest)) nearest = candidate;
    }
    return nearest;
}

/// Onto the plane of three vertices far apart; nothing when they lie on a line.
static std::optional<Vec3> project(std::span<const Vec3> vertices, const Vec3& point) {
    const Vec3 u = vertices[vertices.size() / 3] - vertices[0];
    const Vec3 v = vertices[2 * vertices.size() / 3] - vertices[0];
    if (u.dot(v) * u.dot(v) == u.lengthSquared() * v.lengthSquared()) return std::nullopt;
    const Vec3 normal = cross(u, v);
    return point - normal * (normal.dot(point - vertices[0]) / normal.lengthSquared());
}

/// For a point in the triangle's plane. The edges count, with a little to spare: rounding must not let a point fall
/// between two triangles of the fan.
static bool isInTriangle(const Vec3& point, const Vec3& a, const Vec3& b, const Vec3& c) {
    constexpr float spare = 1e-6f;
    const Vec3 normal = cross(b - a, c - a);
    if (normal.lengthSquared() == 0) return false;
    const float towardsB = cross(point - a, c - a).dot(normal) / normal.lengthSquared();
    const float towardsC = cross(b - a, point - a).dot(normal) / normal.lengthSquared();
    return towardsB >= -spare && towardsC >= -spare && towardsB + towardsC <= 1 + spare;
}

std::optional<Vec3> GetNearestPoint(std::span<const Vec3> vertices, const Vec3& point) {
    if (vertices.empty()) return std::nullopt;
    const std::optional<Vec3> projection = project(vertices, point);
    for (size_t k = 1; projection && k + 1 < vertices.size(); ++k) {
        if (isInTriangle(*projection, vertices[0], vertices[k], vertices[k + 1])) return projection;
    }
    return nearestOnOutline(vertices, point);
}

}  // namespace engine::wwise::SoundEngine
