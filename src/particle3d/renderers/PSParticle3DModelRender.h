#pragma once

#include "particle3d/renderers/PSRender.h"
#include "particle3d/renderers/ParticleModels.h"

namespace engine {

/// Draws each visual particle as a model.
class PSParticle3DModelRender : public PSRender {
public:
    ParticleModels models;

    void loadTexture(const std::string& file, PSParticleSystem3D&) override { models.texFile = file; }
    bool isAutoRotate() const override { return true; }
    void prepare() override { models.tryAgain(); }
    void reset() override { models.clear(); }
    void render(Renderer& renderer, const Mat4& transform) override {
        models.draw(renderer, transform, system().getVisualParticles(), *this);
    }
};

}  // namespace engine
