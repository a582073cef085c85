#include "animation/CMultiAnimSet.h"

#include "animation/COneAnim.h"
#include "base/autoreleased.h"
#include "particles/ParticleSystem.h"

namespace engine::extension {

CMultiAnimSet* CMultiAnimSet::create() {
    return autoreleased(new CMultiAnimSet);
}

CMultiAnimSet* CMultiAnimSet::clone() const {
    SetHeader header = getHeader();
    header.stateNames.clear();
    CMultiAnimSet* set = create();
    set->copyFrom(*this, std::move(header));
    return set;
}

template <typename Function>
void CMultiAnimSet::forFollowers(Function function) {
    // By index: a node that leaves the scene may run scripts that change the parts.
    for (size_t i = 0; i < getParts().size(); ++i) {
        const COneAnim& part = *getParts()[i];
        if (isFollower(part.getAnimType())) function(*part.getNode());
    }
}

// --- In the scene ---

/// A follower's order among the set's siblings is its own and the set's.
static int sumOfOrders(int64_t own, int64_t ofSet) {
    return static_cast<int>(own + ofSet);
}

void CMultiAnimSet::placePart(COneAnim& part) {
    Node& node = *part.getNode();
    if (!isFollower(part.getAnimType())) return addChild(&node);
    node.setLocalZOrder(sumOfOrders(node.getLocalZOrder(), getLocalZOrder()));
    node.updateDisplayedOpacity(255);
    node.updateDisplayedColor(Color3B(255, 255, 255));
    if (_parent) _parent->addChild(&node);
}

void CMultiAnimSet::setParent(Node* parent, int z, int tag) {
    const auto add = [&](Node& node, int order) {
        z == 0 || tag == -1 ? parent->addChild(&node, order) : parent->addChild(&node, order, tag);
    };
    add(*this, z == 0 ? getLocalZOrder() : z);
    if (_parent != parent) return;
    forFollowers([&](Node& node) {
        node.removeFromParent();  // Where it was left behind.
        add(node, node.getLocalZOrder());
    });
}

void CMultiAnimSet::delParent(bool cleanup) {
    if (!_parent) return;
    removeFromParentAndCleanup(cleanup);
    forFollowers([](Node& node) {
        node.removeFromParent();
        if (auto* particles = dynamic_cast<ParticleSystem*>(&node)) particles->resetSystem();
    });
}

// --- What the followers get ---

void CMultiAnimSet::_setLocalZOrder(int z) {
    const int64_t step = int64_t{z} - getLocalZOrder();
    CAnimSet::_setLocalZOrder(z);
    if (step == 0) return;
    forFollowers([step](Node& node) { node.setLocalZOrder(sumOfOrders(node.getLocalZOrder(), step)); });
}

void CMultiAnimSet::updateDisplayedOpacity(uint8_t parentOpacity) {
    CAnimSet::updateDisplayedOpacity(parentOpacity);
    forFollowers([=](Node& node) { node.updateDisplayedOpacity(parentOpacity); });
}

void CMultiAnimSet::updateDisplayedColor(const Color3B& parentColor) {
    CAnimSet::updateDisplayedColor(parentColor);
    forFollowers([&](Node& node) { node.updateDisplayedColor(parentColor); });
}

void CMultiAnimSet::resume() {
    CAnimSet::resume();
    forFollowers([](Node& node) { node.resume(); });
}

void CMultiAnimSet::pause() {
    CAnimSet::pause();
    forFollowers([](Node& node) { node.pause(); });
}

}  // namespace engine::extension
