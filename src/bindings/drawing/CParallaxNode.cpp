#include "drawing/ParallaxNode.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cNode;

static constexpr ScriptMethod parallaxMethods[] = {
    method<"ParallaxNode", "AddLayerChild",
           [](ParallaxNode& node, Node& child, int z, Vec2 ratio, Vec2 offset) {
               node.addChild(&child, z, ratio, offset);
           }>("AddLayerChild(child, z, ratioX, ratioY, offsetX, offsetY)")
        .about("A ratio of 0 stands still on the screen, 1 moves with the node."),
};

extern ScriptType cParallaxNode;
ScriptType cParallaxNode{
    .name = "CParallaxNode",
    .wraps = &scriptTypeOf<ParallaxNode>,
    .methods = parallaxMethods,
    .ancestor = &cNode,
    .creator = creator<[](AnyArguments) { return ParallaxNode::create(); }>(),
};

}  // namespace engine
