#pragma once

#include "particle3d/PSListener.h"
#include "particle3d/renderers/PSBillboardChain.h"
#include "particle3d/renderers/PSRender.h"

namespace engine {

/// Draws a band for each particle in place of the particle. Its visual data is the number of its chain.
class PSChainRender : public PSRender, protected PSListener {
public:
    uint32_t maxChainElements = 10;
    bool useVertexColours = true;

    void prepare() override;
    void unPrepare() override { listenTo(nullptr); }
    void render(const PSDrawing& drawing) override;

protected:
    /// Gives the particle an empty chain; false when all that the quota allows are in use.
    bool assignChain(PSParticle3D& particle);
    void particleExpired(PSTechnique&, PSParticle3D& particle) override;

    PSBillboardChain _chains;

private:
    std::vector<int> _freeChains;
};

}  // namespace engine
