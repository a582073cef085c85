#include "particle3d/renderers/PSChainRender.h"

namespace engine {

void PSChainRender::prepare() {
    listenTo(&system());
    _chains.setMaxChainElements(maxChainElements);
    _chains.useVertexColours = useVertexColours;
    _freeChains.clear();
}

bool PSChainRender::assignChain(PSParticle3D& particle) {
    if (!_freeChains.empty()) {
        particle.visualData = _freeChains.back();
        _freeChains.pop_back();
        return true;
    }
    if (_chains.getNumberOfChains() >= system().getParticleQuota() || !_chains.addChain()) return false;
    particle.visualData = _chains.getNumberOfChains() - 1;
    return true;
}

void PSChainRender::particleExpired(PSParticleSystem3D&, PSParticle3D& particle) {
    if (particle.visualData == PSParticle3D::noVisualData) return;
    _chains.clearChain(particle.visualData);
    _freeChains.push_back(std::exchange(particle.visualData, PSParticle3D::noVisualData));
}

void PSChainRender::render(Renderer& renderer, const Mat4&) {
    _chains.fill(_mesh, system().isOpacityModifyRGB());
    _mesh.depthTest = depthTest;
    _mesh.depthWrite = depthWrite;
    // Bands don't take the node's colour.
    DrawSettings settings = _drawSettings;
    settings.displayColor = Vec4::ONE;
    _mesh.submitDraw(renderer, system(), settings);
}

}  // namespace engine
