#include "particle3d/renderers/PSSolidRender.h"

#include "particle3d/particleMath.h"

namespace engine {

void PSSolidRender::render(const PSDrawing& drawing) {
    const Solid& solid = getSolid();
    const Vec3 backward(ParticleMesh::cameraToWorld().m + 8);
    drawShapes(drawing, solid.vertices.size(), solid.indices, [&](const PSParticle3D& particle, auto vertices) {
        const Mat4 shape = shapeOf(particle);
        const Quaternion turn(backward, particle.zRotation);
        const Vec3 u = ps::rotated({1, 0, 0}, turn), v = ps::rotated({0, 1, 0}, turn);
        for (size_t i = 0; i < vertices.size(); ++i) {
            const VertexInfo& original = solid.vertices[i];
            shape.transformVector(original.position, &vertices[i].position);
            vertices[i].position += particle.position;
            vertices[i].texCoord = Vec2(u.x, u.y) * original.texCoord.x + Vec2(v.x, v.y) * original.texCoord.y;
        }
    });
}

}  // namespace engine
