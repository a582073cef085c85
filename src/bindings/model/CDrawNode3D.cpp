#include "model/props/DrawNode3D.h"
#include "script/ScriptType.h"
#include "script/forgivingMethod.h"

namespace engine {

extern ScriptType cNode;

static void drawLine(DrawNode3D& node, Vec3 from, Vec3 to, Color4B color) {
    node.drawLine(from, to, Color4F(color));
}

static void drawCube(DrawNode3D& node, Vec3 a, Vec3 b, Vec3 c, Vec3 d, Vec3 e, Vec3 f, Vec3 g, Vec3 h, Color4B color) {
    node.drawCube({a, b, c, d, e, f, g, h}, Color4F(color));
}

static void drawTriangle(DrawNode3D& node, Vec3 a, Vec3 b, Vec3 c, Color4B color) {
    node.drawTriangle(a, b, c, Color4F(color));
}

static constexpr ScriptMethod drawNode3DMethods[] = {
    reportingMethod<"DrawNode3D", "drawLine", drawLine>("DrawLine"),
    reportingMethod<"DrawNode3D", "drawCube", drawCube>("DrawCube"),
    reportingMethod<"DrawNode3D", "drawTriangle", drawTriangle>("DrawTriangle"),
    reportingMethod<"DrawNode3D", "setLineWidth", [](DrawNode3D& node, float width) { node.setLineWidth(width); }>(
        "SetLineWidth"),
    reportingMethod<"DrawNode3D", "setBlendFunc", [](DrawNode3D& node, BlendFunc blend) { node.setBlendFunc(blend); }>(
        "SetBlendFunc"),
    method<"DrawNode3D", "getBlendFunc", [](DrawNode3D& node) { return node.getBlendFunc(); }>("GetBlendFunc"),
    reportingMethod<"DrawNode3D", "SetDepthTestEnabled",
                    [](DrawNode3D& node, bool on) { node.setDepthTestEnabled(on); }>("SetDepthTestEnabled"),
    method<"DrawNode3D", "clear", [](DrawNode3D& node) { node.clear(); }>("Clear"),
};

extern ScriptType cDrawNode3D;
ScriptType cDrawNode3D{
    .name = "CDrawNode3D",
    .wraps = &scriptTypeOf<DrawNode3D>,
    .methods = drawNode3DMethods,
    .ancestor = &cNode,
    .creator = creator<[](AnyArguments) { return DrawNode3D::create(); }>(),
};

}  // namespace engine
