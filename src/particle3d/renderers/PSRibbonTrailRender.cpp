#include "particle3d/renderers/PSRibbonTrailRender.h"

#include "particle3d/particleMath.h"
#include "particle3d/renderers/PSRibbonTrail.h"

namespace engine {

/// Trails fade by one step whenever the particles of all trails together have lived another half second. So they fade
/// the faster the more there are, and scripts are tuned to that.
static bool isTimeToFade(float dt) {
    static float lived = 0;
    const bool due = !(lived <= 0.5f);
    lived = (due ? 0 : lived) + std::max(dt, 0.0f);
    return due;
}

void PSRibbonTrailRender::prepare() {
    PSChainRender::prepare();
    _initialColours.clear();
}

void PSRibbonTrailRender::updateRender(PSParticle3D& particle, float dt) {
    if (colourChange != Vec4::ZERO && isTimeToFade(dt)) _fadeTime += dt;
    if (particle.visualData == PSParticle3D::noVisualData && !assignChain(particle)) return;
    if (_initialColours.size() < _chains.getNumberOfChains()) {
        _initialColours.push_back(randomInitialColour ? Vec4(ps::randomUnit(), ps::randomUnit(), ps::randomUnit(), 1)
                                                      : initialColour);
    }
    const bool ownWidth = particle.particleType == PT_VISUAL && particle.ownDimensions;
    const float width = ownWidth ? particle.width : _rendererScale.x * trailWidth;
    PSRibbonTrail(_chains, _rendererScale.y * trailLength)
        .updateTrail(particle.visualData, {_initialColours[particle.visualData], particle.position, width});
}

void PSRibbonTrailRender::postUpdateRender(float) {
    if (_fadeTime == 0) return;
    const Vec4 loss = colourChange * std::exchange(_fadeTime, 0);
    PSRibbonTrail trails(_chains, trailLength);
    for (size_t chain = 0; chain < _chains.getNumberOfChains(); ++chain) trails.fade(chain, loss);
}

}  // namespace engine
