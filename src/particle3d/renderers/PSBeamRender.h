#pragma once

#include "particle3d/PSSimpleSpline.h"
#include "particle3d/renderers/PSChainRender.h"

namespace engine {

/// Draws lightning from the technique to each visual particle: a curve through midpoints that are thrown to the side
/// again and again.
class PSBeamRender : public PSChainRender {
public:
    static constexpr uint32_t mostSegments = 100;

    PSBeamRender() { useVertexColours = false; }

    /// Seconds between the throws.
    float updateInterval = 0.1f;
    float deviation = 300;
    /// Midpoints are at their new places at once; else they glide towards them.
    bool jump = false;
    PSBillboardChain::TexCoordDirection texCoordDirection = PSBillboardChain::TCD_V;
    /// How many midpoints.
    void setNumberOfSegments(uint32_t count) { _numberOfSegments = std::min(count, mostSegments); }

    void prepare() override;
    void updateRender(PSParticle3D& particle, float dt) override;
    void render(const PSDrawing& drawing) override;

private:
    /// Both from the technique's place.
    struct Midpoint {
        Vec3 position, destination;
    };
    struct Beam {
        std::vector<Midpoint> midpoints;
        float timeToNextThrow = 0;
    };

    void particleEmitted(PSTechnique&, PSParticle3D& particle) override;
    void throwMidpoints(Beam& beam, const Vec3& end) const;
    void layBeam(const PSParticle3D& particle);

    uint32_t _numberOfSegments = 2;
    /// One for each chain.
    std::vector<Beam> _beams;
    PSSimpleSpline _spline;
};

}  // namespace engine
