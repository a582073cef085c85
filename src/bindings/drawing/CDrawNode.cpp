#include "drawing/DrawNode.h"
#include "script/ScriptType.h"
#include "script/forgivingMethod.h"

namespace engine {

extern ScriptType cNode;

/// A shape with wrong arguments is left out.
template <FixedText Operation, auto Function>
static constexpr ScriptMethod shape(const char* name) {
    return forgivingMethod<"DrawNode", Operation, Function>(name);
}

/// The points are a list of pairs.
static PyObject* drawPolygon(DrawNode& node, PyObject* list, Color4B fill, float borderWidth, Color4B border) {
    if (!PyList_Check(list)) return PyErr_Format(PyExc_TypeError, "DrawPolygon needs a list of points");
    std::vector<Vec2> points;
    for (Py_ssize_t i = 0; i < PyList_GET_SIZE(list); ++i) {
        Vec2& point = points.emplace_back();
        if (!PyArg_Parse(PyList_GET_ITEM(list, i), "(ff)", &point.x, &point.y)) return nullptr;
    }
    node.drawPolygon(points, Color4F(fill), borderWidth, Color4F(border));
    Py_RETURN_NONE;
}

static void drawCircle(DrawNode& node, Vec2 center, float radius, unsigned segments, Color4B color, float angle,
                       Vec2 scale, bool solid, bool lineToCenter) {
    if (solid) {
        node.drawSolidCircle(center, radius, angle, segments, scale.x, scale.y, Color4F(color));
    } else {
        node.drawCircle(center, radius, angle, segments, lineToCenter, scale.x, scale.y, Color4F(color));
    }
}

static constexpr ScriptMethod drawNodeMethods[] = {
    shape<"drawDot", [](DrawNode& node, Vec2 position, float radius,
                        Color4B color) { node.drawDot(position, radius, Color4F(color)); }>(
        "DrawDot(x, y, radius, red, green, blue, alpha)"),
    shape<"drawLine",
          [](DrawNode& node, Vec2 from, Vec2 to, Color4B color) { node.drawLine(from, to, Color4F(color)); }>(
        "DrawLine(startX, startY, endX, endY, red, green, blue, alpha)"),
    shape<"drawSegment", [](DrawNode& node, Vec2 from, Vec2 to, float radius,
                            Color4B color) { node.drawSegment(from, to, radius, Color4F(color)); }>(
        "DrawSegment(startX, startY, endX, endY, radius, red, green, blue, alpha)"),
    shape<"drawTriangle", [](DrawNode& node, Vec2 p1, Vec2 p2, Vec2 p3,
                             Color4B color) { node.drawTriangle(p1, p2, p3, Color4F(color)); }>(
        "DrawTriangle(x1, y1, x2, y2, x3, y3, red, green, blue, alpha)"),
    shape<"drawPolygon", drawPolygon>(
        "DrawPolygon(points, red, green, blue, alpha, borderWidth, borderRed, borderGreen, borderBlue, borderAlpha)"),
    shape<"drawCubicBezier",
          [](DrawNode& node, Vec2 from, Vec2 control1, Vec2 control2, Vec2 to, unsigned segments, Color4B color) {
              node.drawCubicBezier(from, control1, control2, to, segments, Color4F(color));
          }>("DrawCubicBezier(startX, startY, control1X, control1Y, control2X, control2Y, endX, endY, segments, red, "
             "green, blue, alpha)"),
    shape<"drawQuadraticBezier",
          [](DrawNode& node, Vec2 from, Vec2 control, Vec2 to, unsigned segments, Color4B color) {
              node.drawQuadraticBezier(from, control, to, segments, Color4F(color));
          }>("DrawQuadraticBezier(startX, startY, controlX, controlY, endX, endY, segments, red, green, blue, alpha)"),
    method<"DrawNode", "DrawCircle",
           [](DrawNode& node, Vec2 center, float radius, unsigned segments, Color4B color, Opt<float> angle,
              Opt<float, 1.f> scaleX, Opt<float, 1.f> scaleY, Opt<bool> solid, Opt<bool> lineToCenter) {
               drawCircle(node, center, radius, segments, color, angle, {scaleX, scaleY}, solid, lineToCenter);
           }>("DrawCircle(x, y, radius, segments, red, green, blue, alpha)", "angle", "scaleX", "scaleY", "solid",
              "drawLineToCenter"),
    method<"DrawNode", "clear", [](DrawNode& node) { node.clear(); }>("Clear"),
    method<"DrawNode", "setBlendFunc", [](DrawNode& node, BlendFunc blend) { node.setBlendFunc(blend); }>(
        "SetBlendFunc(source, destination)"),
    method<"DrawNode", "getBlendFunc", [](DrawNode& node) { return node.getBlendFunc(); }>("GetBlendFunc"),
    method<"DrawNode", "setLineWidth", [](DrawNode& node, float width) { node.setLineWidth(width); }>(
        "SetLineWidth(width)"),
};

extern ScriptType cDrawNode;
ScriptType cDrawNode{
    .name = "CDrawNode",
    .wraps = &scriptTypeOf<DrawNode>,
    .methods = drawNodeMethods,
    .ancestor = &cNode,
    .creator = creator<[](AnyArguments) { return DrawNode::create(2); }>(),
};

}  // namespace engine
