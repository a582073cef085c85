#include "drawing/ClippingNode.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cNode;

/// A script may have added the stencil to the children; it doesn't count as one.
static std::vector<Node*> childrenOf(ClippingNode& node) {
    std::vector<Node*> children(node.getChildren().begin(), node.getChildren().end());
    std::erase(children, node.getStencil());
    return children;
}

static constexpr ScriptMethod clippingMethods[] = {
    method<"ClippingNode", "getChildrenCount", [](ClippingNode& node) { return childrenOf(node).size(); }>(
        "GetChildrenCount"),
    method<"ClippingNode", "getChildren", [](ClippingNode& node) { return makeTupleOf(childrenOf(node)); }>(
        "GetChildren"),
    method<"ClippingNode", "SetStencil",
           [](ClippingNode& node, Node* stencil) {
               if (stencil) node.setStencil(stencil);
           }>("SetStencil(node)"),
    method<"ClippingNode", "getStencil", [](ClippingNode& node) { return node.getStencil(); }>("GetStencil"),
    method<"ClippingNode", "SetInverted", [](ClippingNode& node, bool inverted) { node.setInverted(inverted); }>(
        "SetInverted(inverted)"),
    method<"ClippingNode", "isInverted", [](ClippingNode& node) { return node.isInverted(); }>("IsInverted"),
    method<"ClippingNode", "SetAlphaThreshold",
           [](ClippingNode& node, float threshold) { node.setAlphaThreshold(threshold); }>(
        "SetAlphaThreshold(threshold)"),
    method<"ClippingNode", "getAlphaThreshold", [](ClippingNode& node) { return node.getAlphaThreshold(); }>(
        "GetAlphaThreshold"),
};

extern ScriptType cClippingNode;
ScriptType cClippingNode{
    .name = "CClippingNode",
    .wraps = &scriptTypeOf<ClippingNode>,
    .methods = clippingMethods,
    .ancestor = &cNode,
    .creator = creator<[](Opt<float> width, Opt<float> height) {
        return ClippingNode::createWithLayerColorSize({width, height});
    }>("w", "h"),
    .creationError = "CClippingNode",
};

}  // namespace engine
