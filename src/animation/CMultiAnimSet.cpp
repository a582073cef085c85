#include "animation/CMultiAnimSet.h"

#include "animation/nodes/Follower.h"
#include "base/autoreleased.h"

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
        if (isFollower(part.getAnimType())) function(*part.getNode(), part.getDescription());
    }
}

// --- In the scene ---

void CMultiAnimSet::placePart(COneAnim& part) {
    Node& node = *part.getNode();
    if (!isFollower(part.getAnimType())) return addChild(&node);
    if (_parent) _parent->addChild(&node);
    const PartDescription& own = part.getDescription();
    node.setScale(own.scale.x, own.scale.y);
    node.setPosition(own.position);
    node.setVisible(own.visible);
    node.setRotation(own.rotation);
    node.setOpacity(own.opacity);
}

void CMultiAnimSet::setParent(Node* parent, int z, int tag) {
    const auto add = [&](Node& node, int64_t ownZ) {
        if (z == 0) return parent->addChild(&node);
        const auto order = static_cast<int>(ownZ + z);
        tag == -1 ? parent->addChild(&node, order) : parent->addChild(&node, order, tag);
    };
    add(*this, 0);
    if (_parent != parent) return;
    forFollowers([&](Node& node, const PartDescription& own) { add(node, own.localZOrder); });
}

void CMultiAnimSet::delParent(bool cleanup) {
    if (!_parent) return;
    removeFromParentAndCleanup(cleanup);
    forFollowers([](Node& node, const PartDescription& own) {
        node.removeFromParent();
        if (isParticles(own.kind)) static_cast<ParticleSystem&>(node).resetSystem();
    });
}

// --- What the followers get ---

void CMultiAnimSet::setPosition(float x, float y) {
    Node::setPosition(x, y);
    // From where its actions have taken it, or no follower could move while its set walks.
    forFollowers(
        [](Node& node, auto&) { node.setPosition(dynamic_cast<FollowerBase&>(node).getOwnValues().getPosition()); });
}

void CMultiAnimSet::setLocalZOrder(int z) {
    Node::setLocalZOrder(z);
    forFollowers([](Node& node, auto& own) { node.setLocalZOrder(own.localZOrder); });
}

void CMultiAnimSet::setScaleX(float scale) {
    Node::setScaleX(scale);
    forFollowers([](Node& node, auto& own) { node.setScaleX(own.scale.x); });
}

void CMultiAnimSet::setScaleY(float scale) {
    Node::setScaleY(scale);
    forFollowers([](Node& node, auto& own) { node.setScaleY(own.scale.y); });
}

void CMultiAnimSet::setScale(float scale) {
    Node::setScale(scale);
    forFollowers([](Node& node, auto& own) { node.setScale(own.scale.x); });
}

void CMultiAnimSet::setScale(float x, float y) {
    Node::setScale(x, y);
    forFollowers([](Node& node, auto& own) { node.setScale(own.scale.x, own.scale.y); });
}

void CMultiAnimSet::setSkewX(float angle) {
    Node::setSkewX(angle);
    forFollowers([](Node& node, auto&) { node.setSkewX(0); });
}

void CMultiAnimSet::setSkewY(float angle) {
    Node::setSkewY(angle);
    forFollowers([](Node& node, auto&) { node.setSkewY(0); });
}

void CMultiAnimSet::setVisible(bool visible) {
    Node::setVisible(visible);
    forFollowers([](Node& node, auto& own) { node.setVisible(own.visible); });
}

void CMultiAnimSet::setRotation(float angle) {
    Node::setRotation(angle);
    forFollowers([](Node& node, auto& own) { node.setRotation(own.rotation); });
}

void CMultiAnimSet::setOpacity(uint8_t opacity) {
    Node::setOpacity(opacity);
    forFollowers([](Node& node, auto& own) { node.setOpacity(own.opacity); });
}

void CMultiAnimSet::setColor(const Color3B& color) {
    Node::setColor(color);
    forFollowers([](Node& node, auto&) { node.setColor({255, 255, 255}); });
}

void CMultiAnimSet::resume() {
    Node::resume();
    forFollowers([](Node& node, auto&) { node.resume(); });
}

void CMultiAnimSet::pause() {
    Node::pause();
    forFollowers([](Node& node, auto&) { node.pause(); });
}

}  // namespace engine::extension
