#pragma once

#include "particle3d/renderers/PSParticle3DEntityRender.h"

namespace engine {

/// Draws each particle as a copy of a solid, on which the picture turns about the axis of view.
class PSSolidRender : public PSParticle3DEntityRender {
public:
    void render(const PSDrawing& drawing) override;

protected:
    struct Solid {
        /// From -1 to 1.
        std::vector<VertexInfo> vertices;
        std::vector<uint32_t> indices;
    };

    virtual const Solid& getSolid() const = 0;
    /// How the solid is stretched and turned for the particle.
    virtual Mat4 shapeOf(const PSParticle3D& particle) const = 0;
};

}  // namespace engine
