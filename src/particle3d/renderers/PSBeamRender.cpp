#include "particle3d/renderers/PSBeamRender.h"

#include "particle3d/particleMath.h"

namespace engine {

void PSBeamRender::prepare() {
    PSChainRender::prepare();
    _chains.useTexCoords = !useVertexColours;
    _chains.texCoordDirection = texCoordDirection;
    _beams.clear();
}

void PSBeamRender::particleEmitted(PSTechnique&, PSParticle3D& particle) {
    if (particle.particleType != PT_VISUAL || !assignChain(particle)) return;
    if (_beams.size() < _chains.getNumberOfChains()) _beams.push_back({std::vector<Midpoint>(_numberOfSegments)});
    for (size_t i = 0; i < _chains.getMaxChainElements(); ++i) _chains.addChainElement(particle.visualData, {});
}

void PSBeamRender::updateRender(PSParticle3D& particle, float dt) {
    if (particle.visualData == PSParticle3D::noVisualData) return;
    Beam& beam = _beams[particle.visualData];
    if ((beam.timeToNextThrow -= dt) < 0) {
        throwMidpoints(beam, particle.position - technique->getDerivedPosition());
        beam.timeToNextThrow += updateInterval;
    }
    const float share = jump ? 1 : std::min(dt, 1.0f);
    for (auto& [position, destination] : beam.midpoints) position = position.lerp(destination, share);
}

void PSBeamRender::throwMidpoints(Beam& beam, const Vec3& end) const {
    const float count = beam.midpoints.size();
    for (size_t i = 0; i < beam.midpoints.size(); ++i) {
        const Vec3 sideways = cross(end, ps::randomVector()).getNormalized();
        beam.midpoints[i].destination = end * ((i + 1) / (count + 1)) + scaled(sideways, _rendererScale) * deviation;
    }
}

void PSBeamRender::render(const PSDrawing& drawing) {
    for (const PSParticle3D& particle : technique->getVisualParticles()) {
        if (particle.visualData != PSParticle3D::noVisualData) layBeam(particle);
    }
    PSChainRender::render(drawing);
}

/// It ends one element short of the particle.
void PSBeamRender::layBeam(const PSParticle3D& particle) {
    const Vec3& base = technique->getDerivedPosition();
    _spline.clear();
    _spline.addPoint(base);
    for (const Midpoint& midpoint : _beams[particle.visualData].midpoints) _spline.addPoint(base + midpoint.position);
    _spline.addPoint(particle.position);

    const float width = _rendererScale.x * (particle.ownDimensions ? particle.width : technique->defaultSize.x);
    const size_t count = _chains.getMaxChainElements();
    for (size_t i = 0; i < count; ++i) {
        const Vec3 position = _spline.interpolate(static_cast<float>(i) / count);
        _chains.getChainElement(particle.visualData, i) = {particle.color, position, width};
    }
}

}  // namespace engine
