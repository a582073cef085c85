#include "scene/nodeUtils.h"

#include <optional>

#include "math/AffineTransform.h"
#include "scene/Node.h"

namespace engine {

Node* FindNodeByName(Node* node, const std::string& name) {
    return node->getName() == name ? node : node->getChildByNameRecursive(name);
}

namespace utils {

Rect getCascadeBoundingBox(Node* node) {
    std::optional<Rect> bounds;
    const auto add = [&](const Rect& box) { bounds = bounds ? bounds->unionWithRect(box) : box; };

    for (Node* child : node->getChildren()) {
        if (!child->isVisible()) continue;
        const Rect box = getCascadeBoundingBox(child);
        if (box.size.width > 0 && box.size.height > 0) add(box);
    }
    const Size& size = node->getContentSize();
    if (size.width > 0 && size.height > 0) {
        add(RectApplyAffineTransform({Vec2::ZERO, size}, node->getNodeToWorldAffineTransform()));
    }
    return bounds.value_or(Rect::ZERO);
}

std::vector<Node*> findChildren(const Node* node, const std::string& name) {
    std::vector<Node*> found;
    node->enumerateChildren(name, [&](Node* child) {
        found.push_back(child);
        return false;
    });
    return found;
}

}  // namespace utils

Color4B tinted(const Node& node, const Color4B& color, bool modifyRGB) {
    const Color3B& shown = node.getDisplayedColor();
    const auto channel = [](int own, int nodes) { return static_cast<uint8_t>(own * nodes / 255); };
    return faded(node, {channel(color.r, shown.r), channel(color.g, shown.g), channel(color.b, shown.b), color.a},
                 modifyRGB);
}

Color4B faded(const Node& node, const Color4B& color, bool modifyRGB) {
    const int alpha = color.a * node.getDisplayedOpacity() / 255;
    const int light = modifyRGB ? alpha : 255;
    const auto channel = [light](int own) { return static_cast<uint8_t>(own * light / 255); };
    return {channel(color.r), channel(color.g), channel(color.b), static_cast<uint8_t>(alpha)};
}

}  // namespace engine
