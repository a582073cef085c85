#include "drawing/ScissorNode.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cNode;

static constexpr ScriptMethod scissorMethods[] = {
    method<"ScissorNode", "SetEnabled", [](ScissorNode& node, bool enabled) { node.setEnabled(enabled); }>(
        "SetEnabled(enabled)"),
    method<"ScissorNode", "isEnabled", [](ScissorNode& node) { return node.isEnabled(); }>("IsEnabled"),
};

extern ScriptType cScissorNode;
ScriptType cScissorNode{
    .name = "CScissorNode",
    .wraps = &scriptTypeOf<ScissorNode>,
    .methods = scissorMethods,
    .ancestor = &cNode,
    .creator = creator<[](Opt<float> width, Opt<float> height) {
        return ScissorNode::createWithSize({width, height});
    }>("w", "h"),
    .creationError = "ScissorNode",
};

}  // namespace engine
