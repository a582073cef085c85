#include "drawing/DrawNode.h"

#include <algorithm>
#include <array>

#include "base/autoreleased.h"
#include "math/AffineTransform.h"
#include "math/curves.h"
#include "renderer/programs/GLProgram.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "scene/frameCommand.h"

namespace engine {

DrawNode::DrawNode(float lineWidth) : _lineWidth(lineWidth), _defaultLineWidth(lineWidth) {}
DrawNode::~DrawNode() = default;

DrawNode* DrawNode::create(float lineWidth) {
    return autoreleased(new DrawNode(lineWidth), &DrawNode::init);
}

bool DrawNode::init() {
    const GLProgramCache* programs = GLProgramCache::getInstance();
    _pointsProgram = programs->getGLProgram(ProgramKey::POSITION_COLOR_TEX_AS_POINT_SIZE);
    _linesProgram = programs->getGLProgram(ProgramKey::POSITION_LENGTH_TEXTURE_COLOR);
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_LENGTH_TEXTURE_COLOR));
    return true;
}

void DrawNode::clear() {
    for (ShapeBuffer* shapes : {&_triangles, &_points, &_lines}) shapes->clear();
    _lineWidth = _defaultLineWidth;
    _hasBounds = false;
}

// --- Bounds ---

void DrawNode::widenBounds(const Vec2& point) {
    if (!_hasBounds) _lowest = _highest = point;
    _hasBounds = true;
    if (_hasClipRect) _contentSizeDirty = true;  // It may reach into the clip rectangle now.
    _lowest = {std::min(_lowest.x, point.x), std::min(_lowest.y, point.y)};
    _highest = {std::max(_highest.x, point.x), std::max(_highest.y, point.y)};
}

Rect DrawNode::getBounds() const {
    if (!_hasBounds) return {};
    return {_lowest.x, _lowest.y, _highest.x - _lowest.x, _highest.y - _lowest.y};
}

Rect DrawNode::getBoundingBox() const {
    return RectApplyAffineTransform(getBounds(), getNodeToParentAffineTransform());
}

Rect DrawNode::getViewBoundingBox() const {
    return RectApplyTransform(getBounds(), _modelViewTransform);
}

// --- Points ---

void DrawNode::drawPoint(const Vec2& position, float size, const Color4F& color) {
    drawPoints({&position, 1}, size, color);
}

void DrawNode::drawPoints(Points points, float size, const Color4F& color) {
    for (const Vec2& point : points) {
        _points.add(point, Color4B(color), {size, 0});
        widenBounds(point);
    }
}

// --- Lines ---

void DrawNode::addLine(const Vec2& origin, const Vec2& destination, const Color4B& color) {
    _lines.add(origin, color);
    _lines.add(destination, color);
}

void DrawNode::drawLine(const Vec2& origin, const Vec2& destination, const Color4F& color, bool widen) {
    addLine(origin, destination, Color4B(color));
    if (!widen) return;
    widenBounds(origin);
    widenBounds(destination);
}

void DrawNode::drawRect(const Vec2& origin, const Vec2& destination, const Color4F& color) {
    drawRect(origin, {destination.x, origin.y}, destination, {origin.x, destination.y}, color);
}

void DrawNode::drawRect(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Vec2& p4, const Color4F& color) {
    drawPoly(std::array{p1, p2, p3, p4}, true, color);
}

void DrawNode::drawPoly(Points points, bool close, const Color4F& color) {
    if (points.size() < 2) return;
    for (size_t i = 1; i < points.size(); ++i) addLine(points[i - 1], points[i], Color4B(color));
    if (close) addLine(points.back(), points.front(), Color4B(color));
    for (const Vec2& point : points) widenBounds(point);
}

void DrawNode::drawCircle(const Vec2& center, float radius, float angle, unsigned segments, bool lineToCenter,
                          float scaleX, float scaleY, const Color4F& color) {
    std::vector<Vec2> points = circlePoints(center, radius, angle, segments, scaleX, scaleY);
    if (lineToCenter && !points.empty()) points.push_back(center);
    drawPoly(points, true, color);
}

void DrawNode::drawQuadraticBezier(const Vec2& origin, const Vec2& control, const Vec2& destination, unsigned segments,
                                   const Color4F& color) {
    drawPoly(quadraticBezierPoints(origin, control, destination, segments), false, color);
}

void DrawNode::drawCubicBezier(const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination,
                               unsigned segments, const Color4F& color) {
    drawPoly(cubicBezierPoints(origin, control1, control2, destination, segments), false, color);
}

void DrawNode::drawCardinalSpline(const PointArray* points, float tension, unsigned segments, const Color4F& color) {
    drawPoly(cardinalSplinePoints(*points, tension, segments), false, color);
}

void DrawNode::drawCatmullRom(const PointArray* points, unsigned segments, const Color4F& color) {
    drawCardinalSpline(points, catmullRomTension, segments, color);
}

// --- Areas. The program shows what lies within 1 of the origin of the texture coordinates ---

void DrawNode::drawDot(const Vec2& position, float radius, const Color4F& color) {
    static constexpr Vec2 corners[] = {{-1, -1}, {-1, 1}, {1, 1}, {-1, -1}, {1, 1}, {1, -1}};
    for (const Vec2& corner : corners) _triangles.add(position + corner * radius, Color4B(color), corner);
    widenBounds(position - Vec2(radius, radius));
    widenBounds(position + Vec2(radius, radius));
}

static Vec2 perpendicular(const Vec2& v) {
    return {-v.y, v.x};
}

void DrawNode::drawSegment(const Vec2& from, const Vec2& to, float radius, const Color4F& color) {
    const Vec2 side = perpendicular(to - from).getNormalized();
    const Vec2 back = perpendicular(side);
    // A strip of four pairs, from end to end: the outer quads are cut to half circles.
    const struct {
        const Vec2& center;
        Vec2 along;
    } pairs[] = {{to, -back}, {to, {}}, {from, {}}, {from, back}};
    const auto add = [&](int pair, int sign) {
        const Vec2 offset = pairs[pair].along + side * static_cast<float>(sign);
        _triangles.add(pairs[pair].center + offset * radius, Color4B(color), offset);
    };
    for (int pair = 0; pair < 3; ++pair) {
        add(pair, -1), add(pair, 1), add(pair + 1, -1);
        add(pair + 1, 1), add(pair, 1), add(pair + 1, -1);
    }
    for (const Vec2& end : {from, to}) {
        widenBounds(end - Vec2(radius, radius));
        widenBounds(end + Vec2(radius, radius));
    }
}

void DrawNode::drawTriangle(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Color4F& color) {
    drawSolidPoly(std::array{p1, p2, p3}, color);
}

void DrawNode::drawPolygon(Points vertices, const Color4F& fillColor, float borderWidth, const Color4F& borderColor) {
    if (vertices.size() < 3) return;
    for (size_t i = 2; i < vertices.size(); ++i) {
        for (const Vec2& vertex : {vertices[0], vertices[i - 1], vertices[i]}) {
            _triangles.add(vertex, Color4B(fillColor));
        }
    }
    if (borderWidth > 0 && borderColor.a > 0) addBorder(vertices, borderWidth, Color4B(borderColor));
    for (const Vec2& vertex : vertices) widenBounds(vertex);
}

void DrawNode::addBorder(Points vertices, float width, const Color4B& color) {
    const size_t count = vertices.size();
    const auto normalAfter = [&](size_t i) {
        return perpendicular(vertices[(i + 1) % count] - vertices[i]).getNormalized();
    };
    // To where the borders of the two edges meet.
    const auto miterAt = [&](size_t i) {
        const Vec2 before = normalAfter((i + count - 1) % count), after = normalAfter(i);
        const float spread = before.dot(after) + 1;
        // Where an edge runs back on the one before, they meet nowhere.
        return spread > 0.001f ? (before + after) * (width / spread) : after * width;
    };
    for (size_t i = 0; i < count; ++i) {
        const size_t next = (i + 1) % count;
        const Vec2 normal = normalAfter(i), miter = miterAt(i), nextMiter = miterAt(next);
        _triangles.add(vertices[i] - miter, color, -normal);
        _triangles.add(vertices[next] - nextMiter, color, -normal);
        _triangles.add(vertices[next] + nextMiter, color, normal);
        _triangles.add(vertices[i] - miter, color, -normal);
        _triangles.add(vertices[i] + miter, color, normal);
        _triangles.add(vertices[next] + nextMiter, color, normal);
    }
}

void DrawNode::drawSolidRect(const Vec2& origin, const Vec2& destination, const Color4F& color) {
    const Vec2 corners[] = {origin, {destination.x, origin.y}, destination, {origin.x, destination.y}};
    drawSolidPoly(corners, color);
}

void DrawNode::drawSolidCircle(const Vec2& center, float radius, float angle, unsigned segments, float scaleX,
                               float scaleY, const Color4F& color) {
    std::vector<Vec2> points = circlePoints(center, radius, angle, segments, scaleX, scaleY);
    if (!points.empty()) points.pop_back();  // The first one again.
    drawSolidPoly(points, color);
}

// --- Drawing ---

void DrawNode::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    queue(*renderer, _trianglesCommand, _triangles, getGLProgram(), transform, flags);
    queue(*renderer, _pointsCommand, _points, _pointsProgram, transform, flags);
    queue(*renderer, _linesCommand, _lines, _linesProgram, transform, flags);
}

void DrawNode::queue(Renderer& renderer, ShapesCommand& ownCommand, ShapeBuffer& shapes, GLProgram* program,
                     const Mat4& transform, uint32_t flags) {
    if (shapes.isEmpty()) return;
    ShapesCommand& command = frameCommand(renderer, ownCommand, *this, flags);
    command.init(_globalZOrder, transform, flags);
    // A brush is visited, cleared and drawn anew many times before the first of its captures is drawn.
    if (&command != &ownCommand) command.ownShapes = shapes.clone();
    command.shapes = command.ownShapes ? command.ownShapes.get() : &shapes;
    command.program = program;
    command.blend = _blend;
    command.modelView = transform;
    command.color = Color4F(Color4B(_displayedColor.r, _displayedColor.g, _displayedColor.b, _displayedOpacity));
    command.lineWidth = _lineWidth;
    renderer.addCommand(&command);
}

}  // namespace engine
