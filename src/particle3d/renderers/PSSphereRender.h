#pragma once

#include "particle3d/particleMath.h"
#include "particle3d/renderers/PSSolidRender.h"

namespace engine {

/// Balls as wide as the particles, turned as they are.
class PSSphereRender : public PSSolidRender {
protected:
    const Solid& getSolid() const override {
        static const Solid sphere = makeSphere(16, 16);
        return sphere;
    }
    Mat4 shapeOf(const PSParticle3D& particle) const override {
        Mat4 shape;
        Mat4::createRotation(particle.orientation, &shape);
        shape.scale(particle.width / 2);
        return shape;
    }

private:
    static Solid makeSphere(uint32_t rings, uint32_t segments) {
        Solid sphere;
        for (uint32_t ring = 0; ring <= rings; ++ring) {
            const float down = static_cast<float>(ring) / rings, latitude = down * ps::fullTurn / 2;
            for (uint32_t segment = 0; segment <= segments; ++segment) {
                const float round = static_cast<float>(segment) / segments, longitude = round * ps::fullTurn;
                const Vec3 position = Vec3(std::sin(longitude), 0, std::cos(longitude)) * std::sin(latitude);
                const uint32_t own = sphere.vertices.size(), below = own + segments + 1;
                sphere.vertices.push_back({position + Vec3(0, std::cos(latitude), 0), {round, 1 - down}, {}});
                if (ring < rings)
                    sphere.indices.insert(sphere.indices.end(), {below, own, below - 1, below, own + 1, own});
            }
        }
        return sphere;
    }
};

}  // namespace engine
