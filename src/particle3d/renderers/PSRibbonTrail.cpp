#include "particle3d/renderers/PSRibbonTrail.h"

namespace engine {

void PSRibbonTrail::updateTrail(size_t chain, const PSBillboardChain::Element& head) {
    if (_chains.getNumChainElements(chain) < 2) resetTrail(chain, head, {});

    // After a jump, only the last of the way can be seen; the rest of it isn't laid.
    const size_t most = _chains.getMaxChainElements();
    const float length = std::max(0.0f, _elementLength * most);
    const Vec3 back = _chains.getChainElement(chain, 1).position - head.position;
    if (back.lengthSquared() > length * length) resetTrail(chain, head, back.getNormalized() * length);

    for (size_t added = 0; added < most && addElement(chain, head);) ++added;
    _chains.getChainElement(chain, 0).position = head.position;
    if (_chains.getNumChainElements(chain) == most && most > 2) drawInTail(chain);
}

void PSRibbonTrail::resetTrail(size_t chain, PSBillboardChain::Element start, const Vec3& offset) {
    start.position += offset;
    _chains.clearChain(chain);
    _chains.addChainElement(chain, start);
    _chains.addChainElement(chain, start);
}

bool PSRibbonTrail::addElement(size_t chain, const PSBillboardChain::Element& head) {
    const Vec3 anchor = _chains.getChainElement(chain, 1).position;
    const Vec3 way = head.position - anchor;
    if (!(_elementLength > 0 && way.lengthSquared() >= _elementLength * _elementLength)) return false;
    _chains.getChainElement(chain, 0).position = anchor + way.getNormalized() * _elementLength;
    _chains.addChainElement(chain, head);
    return true;
}

void PSRibbonTrail::drawInTail(size_t chain) {
    const auto positionOf = [&](size_t index) -> Vec3& { return _chains.getChainElement(chain, index).position; };
    const size_t tail = _chains.getMaxChainElements() - 1;
    const float left = std::max(0.0f, _elementLength - positionOf(0).distance(positionOf(1)));
    positionOf(tail) = positionOf(tail - 1) + (positionOf(tail) - positionOf(tail - 1)).getNormalized() * left;
}

void PSRibbonTrail::fade(size_t chain, const Vec4& colourLoss, float widthLoss) {
    for (size_t i = 1; i < _chains.getNumChainElements(chain); ++i) {
        PSBillboardChain::Element& element = _chains.getChainElement(chain, i);
        Vec4::clamp(element.colour - colourLoss, Vec4::ZERO, Vec4::ONE, &element.colour);
        if (widthLoss != 0) element.width = std::max(0.0f, element.width - widthLoss);
    }
}

}  // namespace engine
