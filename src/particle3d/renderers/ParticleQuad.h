#pragma once

#include "particle3d/Particle3D.h"
#include "particle3d/renderers/ParticleMesh.h"

namespace engine {

/// A particle as two triangles.
struct ParticleQuad {
    static constexpr uint32_t indices[] = {0, 1, 3, 0, 3, 2};

    /// In the world, and in the texture: the middle, and the ways from there to the right edge and to the top edge.
    Vec3 centre, right, up;
    Vec2 texCentre, texRight, texUp;

    /// The axes are of unit length.
    ParticleQuad(const Particle3D& particle, const Vec3& rightAxis, const Vec3& upAxis)
        : centre(particle.position), right(rightAxis * (particle.width / 2)), up(upAxis * (particle.height / 2)) {
        setTextureRect(particle.lbUV, particle.rtUV - particle.lbUV);
    }

    void setTextureRect(const Vec2& lowerLeft, const Vec2& size) {
        texCentre = lowerLeft + size / 2;
        texRight = {size.x / 2, 0};
        texUp = {0, size.y / 2};
    }

    /// All but the colours.
    void write(std::span<ParticleMesh::VertexInfo> corners) const {
        const auto put = [&](int corner, float x, float y) {
            corners[corner].position = centre + right * x + up * y;
            corners[corner].texCoord = texCentre + texRight * x + texUp * y;
        };
        put(0, -1, -1);
        put(1, 1, -1);
        put(2, -1, 1);
        put(3, 1, 1);
    }
};

}  // namespace engine
