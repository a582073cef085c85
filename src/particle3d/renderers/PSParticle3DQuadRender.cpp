#include "particle3d/renderers/PSParticle3DQuadRender.h"

#include "particle3d/particleMath.h"
#include "particle3d/renderers/ParticleQuad.h"

namespace engine {

void PSParticle3DQuadRender::render(const PSDrawing& drawing) {
    const Axes common = commonAxes();
    const bool ownAxes =
        billboardType == ORIENTED_SELF || billboardType == ORIENTED_SHAPE || billboardType == PERPENDICULAR_SELF;
    const Quaternion nodeRotation = ps::rotationOf(drawing.transform);
    const float toRight = 1 - billboardOrigin % 3, toTop = billboardOrigin / 3 - 1;

    _mesh.cullsBackFaces = billboardType != PERPENDICULAR_COMMON && billboardType != PERPENDICULAR_SELF;
    drawShapes(drawing, 4, ParticleQuad::indices, [&](const PSParticle3D& particle, std::span<VertexInfo> corners) {
        const Axes axes = ownAxes ? axesOf(particle, common, nodeRotation) : common;
        ParticleQuad quad(particle, axes.right, axes.up);
        if (_rows > 1 || _columns > 1) chooseCell(quad, particle.textureCoordsCurrent);
        if (particle.zRotation != 0) turn(quad, axes.backward, -particle.zRotation);
        quad.centre += quad.right * toRight + quad.up * toTop;
        quad.write(corners);
    });
}

/// The right axis of a quad that stands along `up` and faces `backward` as well as it can.
static Vec3 rightOf(const Vec3& up, const Vec3& backward) {
    return cross(up, backward).getNormalized();
}

PSParticle3DQuadRender::Axes PSParticle3DQuadRender::commonAxes() const {
    const float* camera = ParticleMesh::cameraToWorld().m;
    const Vec3 backward(camera + 8);
    if (billboardType == ORIENTED_COMMON) {
        return {rightOf(commonDirection, backward), commonDirection.getNormalized(), backward};
    }
    if (billboardType == PERPENDICULAR_COMMON) {
        return {rightOf(commonUpVector, commonDirection), commonUpVector.getNormalized(), commonDirection};
    }
    return {Vec3(camera), Vec3(camera + 4), backward};
}

PSParticle3DQuadRender::Axes PSParticle3DQuadRender::axesOf(const PSParticle3D& particle, const Axes& common,
                                                            const Quaternion& nodeRotation) const {
    if (billboardType == PERPENDICULAR_SELF) {
        const Vec3& facing = particle.emissionDirection;
        return {ps::rotated(rightOf(commonUpVector, facing), nodeRotation),
                ps::rotated(commonUpVector.getNormalized(), nodeRotation), ps::rotated(facing, nodeRotation)};
    }
    const Quaternion& shape = particle.orientation;
    const Vec3 up = billboardType == ORIENTED_SELF ? particle.direction : Vec3(shape.x, shape.y, shape.z);
    return {rightOf(up, common.backward), up.getNormalized(), common.backward};
}

void PSParticle3DQuadRender::chooseCell(ParticleQuad& quad, uint16_t cell) const {
    const Vec2 size(1.0f / _columns, 1.0f / _rows);
    const auto rowFromBelow = static_cast<uint16_t>(_rows - cell / _columns - 1);
    quad.setTextureRect({cell % _columns * size.x, rowFromBelow * size.y}, size);
}

void PSParticle3DQuadRender::turn(ParticleQuad& quad, const Vec3& axis, float angle) const {
    if (rotationType == VERTEX) {
        const Quaternion rotation(axis, angle);
        quad.right = ps::rotated(quad.right, rotation);
        quad.up = ps::rotated(quad.up, rotation);
    } else {
        const float cosine = std::cos(angle), sine = std::sin(angle);
        quad.texRight = Vec2(cosine, sine) * quad.texRight.x;
        quad.texUp = Vec2(-sine, cosine) * quad.texUp.y;
    }
}

}  // namespace engine
