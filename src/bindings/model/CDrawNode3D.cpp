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
    forgivingMethod<"DrawNode3D", "drawLine", drawLine>(
        "DrawLine(startX, startY, startZ, endX, endY, endZ, red, green, blue, alpha)"),
    forgivingMethod<"DrawNode3D", "drawCube", drawCube>(
        "DrawCube(x1, y1, z1, x2, y2, z2, x3, y3, z3, x4, y4, z4, "
        "x5, y5, z5, x6, y6, z6, x7, y7, z7, x8, y8, z8, red, green, blue, alpha)"),
    forgivingMethod<"DrawNode3D", "drawTriangle", drawTriangle>(
        "DrawTriangle(x1, y1, z1, x2, y2, z2, x3, y3, z3, red, green, blue, alpha)"),
    forgivingMethod<"DrawNode3D", "setLineWidth", [](DrawNode3D& node, float width) { node.setLineWidth(width); }>(
        "SetLineWidth(width)"),
    forgivingMethod<"DrawNode3D", "setBlendFunc", [](DrawNode3D& node, BlendFunc blend) { node.setBlendFunc(blend); }>(
        "SetBlendFunc(source, destination)"),
    method<"DrawNode3D", "getBlendFunc", [](DrawNode3D& node) { return node.getBlendFunc(); }>("GetBlendFunc"),
    forgivingMethod<"DrawNode3D", "SetDepthTestEnabled",
                    [](DrawNode3D& node, bool on) { node.setDepthTestEnabled(on); }>("SetDepthTestEnabled(enabled)"),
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
