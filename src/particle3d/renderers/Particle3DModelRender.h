#pragma once

#include "particle3d/ParticleSystem3D.h"
#include "particle3d/renderers/ParticleModels.h"

namespace engine {

/// Draws the particles of a plain system as models.
class Particle3DModelRender : public Particle3DRender {
public:
    Particle3DModelRender(const std::string& modelFile, const std::string& texFile) {
        _models.modelFile = modelFile;
        _models.texFile = texFile;
    }

    void reset() override { _models.clear(); }
    void render(Renderer& renderer, const Mat4& transform) override {
        _models.draw(renderer, transform, particleSystem->getParticlePool().getActiveDataList(), *this);
    }

private:
    ParticleModels _models;
};

}  // namespace engine
