#pragma once

#include "particle3d/renderers/PSSolidRender.h"

namespace engine {

/// Boxes of the particles' size, along the world's axes.
class PSParticle3DBoxRender : public PSSolidRender {
protected:
    const Solid& getSolid() const override {
        static const Solid box{
            {
                {{-1, -1, 1}, {0, 0.75f}, {}},
                {{1, -1, 1}, {0, 0.25f}, {}},
                {{1, 1, 1}, {0.5f, 0.25f}, {}},
                {{-1, 1, 1}, {0.5f, 0.75f}, {}},
                {{1, -1, -1}, {0, 0}, {}},
                {{-1, -1, -1}, {0, 1}, {}},
                {{-1, 1, -1}, {0.5f, 1}, {}},
                {{1, 1, -1}, {0.5f, 0}, {}},
            },
            {0, 2, 3, 0, 1, 2, 1, 7, 2, 1, 4, 7, 4, 6, 7, 4, 5, 6,
             5, 3, 6, 5, 0, 3, 3, 7, 6, 3, 2, 7, 5, 1, 0, 5, 4, 1},
        };
        return box;
    }
    Mat4 shapeOf(const PSParticle3D& particle) const override {
        Mat4 shape;
        Mat4::createScale(particle.getSize() / 2, &shape);
        return shape;
    }
};

}  // namespace engine
