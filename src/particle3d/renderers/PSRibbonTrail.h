#pragma once

#include "particle3d/renderers/PSBillboardChain.h"

namespace engine {

/// Lays chains along the ways of things that move. The head follows; an element stays behind after every so much of
/// the way; the tail of a full chain draws in, so that the trail keeps its length.
class PSRibbonTrail {
public:
    PSRibbonTrail(PSBillboardChain& chains, float trailLength)
        : _chains(chains), _elementLength(trailLength / chains.getMaxChainElements()) {}

    /// `head` is where the thing is now, and what new elements look like.
    void updateTrail(size_t chain, const PSBillboardChain::Element& head);
    /// Takes from the colours and widths of all elements but the head.
    void fade(size_t chain, const Vec4& colourLoss, float widthLoss = 0);

private:
    void resetTrail(size_t chain, PSBillboardChain::Element start, const Vec3& offset);
    /// Lets the head stay behind at full length, and makes a new one there; false when the way is too short for that.
    bool addElement(size_t chain, const PSBillboardChain::Element& head);
    void drawInTail(size_t chain);

    PSBillboardChain& _chains;
    float _elementLength;
};

}  // namespace engine
