#include "particle3d/renderers/PSBillboardChain.h"

#include <algorithm>

#include "particle3d/particleMath.h"

namespace engine {

void PSBillboardChain::setMaxChainElements(size_t count) {
    _maxElements = std::clamp<size_t>(count, 2, 1024);
    _elements.clear();
    _segments.clear();
}

bool PSBillboardChain::addChain() {
    if (2 * (_elements.size() + _maxElements) > ParticleMesh::mostVertices) return false;
    _elements.resize(_elements.size() + _maxElements);
    _segments.emplace_back();
    return true;
}

void PSBillboardChain::addChainElement(size_t chain, const Element& element) {
    ChainSegment& segment = _segments[chain];
    segment.head = (segment.head == 0 ? _maxElements : segment.head) - 1;
    segment.count += segment.count < _maxElements;
    getChainElement(chain, 0) = element;
}

void PSBillboardChain::fill(ParticleMesh& mesh, bool premultiplyColours) {
    mesh.clear();
    for (size_t chain = 0; chain < _segments.size(); ++chain) {
        if (_segments[chain].count >= 2) fillBand(mesh.addBand(_segments[chain].count), chain, premultiplyColours);
    }
}

void PSBillboardChain::fillBand(std::span<ParticleMesh::VertexInfo> vertices, size_t chain, bool premultiplyColours) {
    const Vec3 eye(ParticleMesh::cameraToWorld().m + 12);
    const auto texCoord = [&](float along, float across) {
        return !useTexCoords ? Vec2() : texCoordDirection == TCD_U ? Vec2(along, across) : Vec2(across, along);
    };
    const size_t last = _segments[chain].count - 1;
    for (size_t i = 0; i <= last; ++i) {
        const Element& element = getChainElement(chain, i);
        const Vec3 tangent =
            getChainElement(chain, i + (i < last)).position - getChainElement(chain, i - (i > 0)).position;
        const Vec3 side = cross(tangent, eye - element.position).getNormalized() * (element.width / 2);
        Vec4 colour = useVertexColours ? element.colour : Vec4::ONE;
        if (premultiplyColours) colour = ParticleMesh::premultiplied(colour);
        vertices[2 * i] = {element.position - side, texCoord(element.texCoord, otherTexCoordRange.x), colour};
        vertices[2 * i + 1] = {element.position + side, texCoord(element.texCoord, otherTexCoordRange.y), colour};
    }
}

}  // namespace engine
