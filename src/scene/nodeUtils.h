#pragma once

#include <string>
#include <vector>

#include "math/Color.h"
#include "math/Rect.h"

namespace engine {

class Node;

/// The first node of this name, the node itself included; each child comes with its whole subtree. Null when none has
/// it.
Node* FindNodeByName(Node* node, const std::string& name);

namespace utils {

/// The world rectangle around all that is visible of a node and its subtree; zero when nothing has a size.
Rect getCascadeBoundingBox(Node* node);

/// The nodes below this one that match the pattern of Node::enumerateChildren.
std::vector<Node*> findChildren(const Node* node, const std::string& name);

}  // namespace utils

/// How a colour is drawn in the node: multiplied by the node's displayed colour and opacity. `modifyRGB` also
/// multiplies red, green and blue by the opacity, as premultiplied textures need it.
Color4B tinted(const Node& node, const Color4B& color, bool modifyRGB);
/// The same for a colour that keeps its own hue: only the node's opacity counts.
Color4B faded(const Node& node, const Color4B& color, bool modifyRGB);

}  // namespace engine
