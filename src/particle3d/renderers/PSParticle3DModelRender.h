#pragma once

#include "particle3d/renderers/PSRender.h"
#include "particle3d/renderers/ParticleModels.h"

namespace engine {

/// Draws each visual particle as a model.
class PSParticle3DModelRender : public PSRender {
public:
    ParticleModels models;

    void loadTexture(const std::string& file, PSTechnique&) override { models.texFile = file; }
    void prepare() override { models.tryAgain(); }
    void reset() override { models.clear(); }
    void render(const PSDrawing& drawing) override { models.draw(drawing, *this); }
};

}  // namespace engine
