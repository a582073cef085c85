#pragma once

#include "particle3d/renderers/ParticleMesh.h"
#include "particle3d/script/PSWords.h"

namespace engine {

/// Chains of points, each drawn as a band that turns to the camera's place. A chain is a ring of slots: a new element
/// becomes its head, and in a full one takes the place of the oldest.
class PSBillboardChain {
public:
    struct Element {
        Vec4 colour;
        Vec3 position;
        float width = 0;
        /// Where in the picture it lies, along the band.
        float texCoord = 0;
    };
    /// Along which side of the picture a band runs.
    enum TexCoordDirection { TCD_U, TCD_V };
    friend PSWords wordsOf(TexCoordDirection) { return {"tcd_u", "tcd_v"}; }

    bool useTexCoords = true;
    bool useVertexColours = true;
    TexCoordDirection texCoordDirection = TCD_V;
    /// From where to where in the picture a band reaches across its width.
    Vec2 otherTexCoordRange{0, 1};

    /// From 2 to 1,024. All chains go.
    void setMaxChainElements(size_t count);
    size_t getMaxChainElements() const { return _maxElements; }
    /// One more, which is empty; false when a mesh couldn't hold it.
    bool addChain();
    size_t getNumberOfChains() const { return _segments.size(); }

    void addChainElement(size_t chain, const Element& element);
    /// The oldest.
    void removeChainElement(size_t chain) { _segments[chain].count -= _segments[chain].count > 0; }
    void clearChain(size_t chain) { _segments[chain].count = 0; }
    void clearAllChains() { _segments.assign(_segments.size(), {}); }
    size_t getNumChainElements(size_t chain) const { return _segments[chain].count; }
    /// Counted from the head.
    Element& getChainElement(size_t chain, size_t index) {
        const size_t slot = _segments[chain].head + index;
        return _elements[chain * _maxElements + (slot < _maxElements ? slot : slot - _maxElements)];
    }

    /// The bands of all chains with two elements or more.
    void fill(ParticleMesh& mesh, bool premultiplyColours);

private:
    struct ChainSegment {
        uint32_t head = 0;
        uint32_t count = 0;
    };

    void fillBand(std::span<ParticleMesh::VertexInfo> vertices, size_t chain, bool premultiplyColours);

    size_t _maxElements = 20;
    std::vector<Element> _elements;
    std::vector<ChainSegment> _segments;
};

}  // namespace engine
