#include "drawing/ParallaxNode.h"

#include <algorithm>

#include "base/autoreleased.h"

namespace engine {

ParallaxNode* ParallaxNode::create() {
    return autoreleased(new ParallaxNode);
}

Vec2 ParallaxNode::absolutePosition() const {
    Vec2 sum = _position;
    for (const Node* node = getParent(); node; node = node->getParent()) sum = sum + node->getPosition();
    return sum;
}

/// What the transform adds for the node's own place is taken away again.
void ParallaxNode::place(const Layer& layer, const Vec2& absolute) {
    layer.child->setPosition(layer.ratio.x * absolute.x - absolute.x + layer.offset.x,
                             layer.ratio.y * absolute.y - absolute.y + layer.offset.y);
}

void ParallaxNode::addChild(Node* child, int localZOrder, const Vec2& ratio, const Vec2& offset) {
    if (!canAddChild(child)) return;
    _layers.push_back({child, ratio, offset});
    const Vec2 absolute = absolutePosition();
    place(_layers.back(), absolute);
    if (_lastPosition && !_lastPosition->equals(absolute)) _lastPosition.reset();
    Node::addChild(child, localZOrder, child->getName());
}

void ParallaxNode::forget(Node* child) {
    const auto layer = std::ranges::find(_layers, child, &Layer::child);
    if (layer != _layers.end()) _layers.erase(layer);
}

void ParallaxNode::removeChild(Node* child, bool cleanup) {
    forget(child);
    Node::removeChild(child, cleanup);
}

void ParallaxNode::destroyChild(Node* child) {
    forget(child);
    Node::destroyChild(child);
}

void ParallaxNode::removeAllChildrenWithCleanup(bool cleanup) {
    _layers.clear();
    Node::removeAllChildrenWithCleanup(cleanup);
}

void ParallaxNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    const Vec2 absolute = absolutePosition();
    if (!_lastPosition || !_lastPosition->equals(absolute)) {
        for (const Layer& layer : _layers) place(layer, absolute);
        _lastPosition = absolute;
    }
    Node::visit(renderer, parentTransform, parentFlags);
}

}  // namespace engine
