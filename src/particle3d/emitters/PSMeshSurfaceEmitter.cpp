#include "particle3d/emitters/PSMeshSurfaceEmitter.h"

#include "model/files/Bundle3D.h"

namespace engine {

void PSMeshSurfaceEmitter::build(const std::string& modelFile) {
    constexpr size_t perCorner = 5;
    const std::vector<float> list = Bundle3D::loadTriangleList(modelFile);
    std::vector<Triangle> triangles(list.size() / perCorner / 3);
    for (size_t i = 0; i < triangles.size() * 3; ++i) triangles[i / 3][i % 3] = Vec3(&list[i * perCorner]);
    _triangles = std::make_shared<const std::vector<Triangle>>(std::move(triangles));
}

/// The size of a normally distributed number, of which 4 counts as 1.
static float randomHalfNormal() {
    const float size = std::sqrt(-2 * std::log(1 - ps::randomUnit())) * std::cos(ps::randomUnit() * ps::fullTurn);
    return std::abs(size) / 4;
}

const PSMeshSurfaceEmitter::Triangle& PSMeshSurfaceEmitter::chooseTriangle() const {
    const float share = distribution > HETEROGENEOUS_1 ? ps::randomUnit() : randomHalfNormal();
    return (*_triangles)[std::min(static_cast<size_t>(share * _triangles->size()), _triangles->size() - 1)];
}

Vec3 PSMeshSurfaceEmitter::choosePoint(const Triangle& triangle) const {
    if (distribution == VERTEX || distribution == EDGE) {
        const size_t corner = ps::randomIndex(0, 2);
        return triangle[corner].lerp(triangle[(corner + 1) % 3], distribution == EDGE ? ps::randomUnit() : 0);
    }
    float a = ps::randomUnit(), b = ps::randomUnit();
    if (a + b > 1) a = 1 - a, b = 1 - b;
    return triangle[0] * a + triangle[1] * b + triangle[2] * (1 - a - b);
}

void PSMeshSurfaceEmitter::initParticlePosition(PSParticle3D& particle) {
    if (!_triangles || _triangles->empty()) return PSEmitter::initParticlePosition(particle);
    const Triangle& triangle = chooseTriangle();
    _normal = cross(triangle[1] - triangle[0], triangle[2] - triangle[0]).getNormalized();
    place(particle, toWorld(choosePoint(triangle)));
}

Vec3 PSMeshSurfaceEmitter::initParticleDirection(PSParticle3D& particle) {
    if (!autoDirection || _normal == Vec3::ZERO) return PSEmitter::initParticleDirection(particle);
    // Here alone the angle is in radians, and all of it is taken.
    return ps::randomDeviant(_normal, _upVector, now(angle));
}

}  // namespace engine
