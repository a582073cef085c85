#pragma once

#include "particle3d/renderers/PSRender.h"

namespace engine {

/// Draws each visual particle as the same shape of a few triangles, all in one draw.
class PSParticle3DEntityRender : public PSRender {
public:
    /// Only from then on does it heed the depth flags.
    void reset() override {
        if (!_texFile.empty()) loadTexture(_texFile, *technique);
        _mesh.depthTest = depthTest;
        _mesh.depthWrite = depthWrite;
    }

protected:
    using VertexInfo = ParticleMesh::VertexInfo;

    /// `place(particle, vertices)` gives the vertices of one shape their positions and texture coordinates.
    template <typename Place>
    void drawShapes(const PSDrawing& drawing, size_t verticesEach, std::span<const uint32_t> indices, Place place) {
        const auto& particles = technique->getVisualParticles();
        const std::span<VertexInfo> vertices = _mesh.makeShapes(particles.size(), verticesEach, indices);
        const bool premultiply = technique->opacityModifyRGB;
        auto particle = particles.begin();
        for (size_t first = 0; first < vertices.size(); first += verticesEach, ++particle) {
            const std::span<VertexInfo> shape = vertices.subspan(first, verticesEach);
            place(*particle, shape);
            const Vec4 color = premultiply ? ParticleMesh::premultiplied(particle->color) : particle->color;
            for (VertexInfo& vertex : shape) vertex.color = color;
        }
        _mesh.submitDraw(drawing, technique->blendFunc);
    }
};

}  // namespace engine
