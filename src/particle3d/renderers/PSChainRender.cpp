#include "particle3d/renderers/PSChainRender.h"

namespace engine {

void PSChainRender::prepare() {
    listenTo(technique);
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
    if (_chains.getNumberOfChains() >= technique->particleQuota || !_chains.addChain()) return false;
    particle.visualData = _chains.getNumberOfChains() - 1;
    return true;
}

void PSChainRender::particleExpired(PSTechnique&, PSParticle3D& particle) {
    if (particle.visualData == PSParticle3D::noVisualData) return;
    _chains.clearChain(particle.visualData);
    _freeChains.push_back(std::exchange(particle.visualData, PSParticle3D::noVisualData));
}

void PSChainRender::render(const PSDrawing& drawing) {
    _chains.fill(_mesh, technique->opacityModifyRGB);
    _mesh.depthTest = depthTest;
    _mesh.depthWrite = depthWrite;
    // Bands don't take the node's colour.
    PSDrawing untinted = drawing;
    untinted.displayColor = Vec4::ONE;
    _mesh.submitDraw(untinted, technique->blendFunc);
}

}  // namespace engine
