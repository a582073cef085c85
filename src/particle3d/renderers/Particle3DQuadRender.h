#pragma once

#include "particle3d/ParticleSystem3D.h"
#include "particle3d/renderers/ParticleQuad.h"

namespace engine {

/// Draws the particles of a plain system as pictures that face the camera.
class Particle3DQuadRender : public Particle3DRender {
public:
    explicit Particle3DQuadRender(const std::string& texFile = {}) : _texFile(texFile) {
        Particle3DQuadRender::reset();
    }

    /// In place of its system's.
    void setBlendFunc(const BlendFunc& blendFunc) { _mesh.blendFunc = blendFunc; }

    void reset() override {
        if (!_texFile.empty()) _mesh.loadTexture(_texFile);
    }

    void render(Renderer& renderer, const Mat4&) override {
        const auto& particles = particleSystem->getParticlePool().getActiveDataList();
        const float* camera = ParticleMesh::cameraToWorld().m;
        auto vertices = _mesh.makeShapes(particles.size(), 4, ParticleQuad::indices);
        for (auto particle = particles.begin(); !vertices.empty(); ++particle, vertices = vertices.subspan(4)) {
            ParticleQuad(*particle, Vec3(camera), Vec3(camera + 4)).write(vertices);
            for (auto& corner : vertices.first(4)) corner.color = particle->color;
        }
        _mesh.depthTest = depthTest;
        _mesh.depthWrite = depthWrite;
        _mesh.submitDraw(renderer, *particleSystem, _drawSettings);
    }

private:
    std::string _texFile;
    ParticleMesh _mesh;
};

}  // namespace engine
