#pragma once

#include "particle3d/renderers/PSChainRender.h"

namespace engine {

/// Draws a fading ribbon along the way that each particle has come.
class PSRibbonTrailRender : public PSChainRender {
public:
    float trailLength = 400;
    /// Unless the particle has a size of its own.
    float trailWidth = 5;
    bool randomInitialColour = true;
    Vec4 initialColour = Vec4::ONE;
    /// What a second of fading takes away.
    Vec4 colourChange{0.5f, 0.5f, 0.5f, 0.5f};

    void prepare() override;
    void updateRender(PSParticle3D& particle, float dt) override;
    void postUpdateRender(float dt) override;

private:
    /// One for each chain.
    std::vector<Vec4> _initialColours;
    /// The seconds of fading that this step has come to.
    float _fadeTime = 0;
};

}  // namespace engine
