#include "drawing/GroupRenderNode.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cNode;

static constexpr ScriptMethod groupRenderMethods[] = {
    method<"GroupRenderNode", "SetClearDepth", [](GroupRenderNode& node, bool clear) { node.setClearDepth(clear); }>(
        "SetClearDepth(enabled)"),
    method<"GroupRenderNode", "IsClearDepth", [](GroupRenderNode& node) { return node.isClearDepth(); }>(
        "IsClearDepth"),
    method<"GroupRenderNode", "Enable2DDepthTest",
           [](GroupRenderNode& node, bool test, bool write) { node.enable2DDepthTest(test, write); }>(
        "Enable2DDepthTest(test, write)"),
};

extern ScriptType cGroupRenderNode;
ScriptType cGroupRenderNode{
    .name = "CGroupRenderNode",
    .wraps = &scriptTypeOf<GroupRenderNode>,
    .methods = groupRenderMethods,
    .ancestor = &cNode,
    .creator = creator<[](AnyArguments) { return GroupRenderNode::create(); }>(),
};

}  // namespace engine
