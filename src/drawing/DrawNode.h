#pragma once

#include <span>

#include "drawing/ShapeBuffer.h"
#include "drawing/ShapesCommand.h"
#include "math/BlendFunc.h"
#include "scene/Node.h"

namespace engine {

class PointArray;

/// Collects shapes in its own space and draws them in every frame until they are cleared.
///
/// What has too few points to be seen is left out: less than two for a line, three for an area, or no segments.
class DrawNode : public Node {
public:
    using Points = std::span<const Vec2>;

    static DrawNode* create(float lineWidth);
    bool init() override;
    /// Takes all shapes away, and the line width back to that of the creation.
    void clear();

    void setBlendFunc(const BlendFunc& blend) { _blend = blend; }
    const BlendFunc& getBlendFunc() const { return _blend; }
    /// Of all lines, in pixels.
    void setLineWidth(float width) { _lineWidth = width; }
    float getLineWidth() const { return _lineWidth; }

    // --- Points, whose size is in pixels ---
    void drawPoint(const Vec2& position, float size, const Color4F& color);
    void drawPoints(Points points, const Color4F& color) { drawPoints(points, 1, color); }
    void drawPoints(Points points, float size, const Color4F& color);

    // --- Lines. Angles are radians ---
    /// A line may be left out of the node's bounds.
    void drawLine(const Vec2& origin, const Vec2& destination, const Color4F& color, bool widenBounds = true);
    void drawRect(const Vec2& origin, const Vec2& destination, const Color4F& color);
    void drawRect(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Vec2& p4, const Color4F& color);
    void drawPoly(Points points, bool close, const Color4F& color);
    void drawCircle(const Vec2& center, float radius, float angle, unsigned segments, bool lineToCenter, float scaleX,
                    float scaleY, const Color4F& color);
    void drawCircle(const Vec2& center, float radius, float angle, unsigned segments, bool lineToCenter,
                    const Color4F& color) {
        drawCircle(center, radius, angle, segments, lineToCenter, 1, 1, color);
    }
    void drawQuadraticBezier(const Vec2& origin, const Vec2& control, const Vec2& destination, unsigned segments,
                             const Color4F& color);
    void drawCubicBezier(const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination,
                         unsigned segments, const Color4F& color);
    void drawCardinalSpline(const PointArray* points, float tension, unsigned segments, const Color4F& color);
    void drawCatmullRom(const PointArray* points, unsigned segments, const Color4F& color);

    // --- Areas ---
    void drawDot(const Vec2& position, float radius, const Color4F& color);
    /// A thick line with round ends.
    void drawSegment(const Vec2& from, const Vec2& to, float radius, const Color4F& color);
    void drawTriangle(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Color4F& color);
    /// The polygon is convex. Its border lies half inside, half outside.
    void drawPolygon(Points vertices, const Color4F& fillColor, float borderWidth, const Color4F& borderColor);
    void drawSolidRect(const Vec2& origin, const Vec2& destination, const Color4F& color);
    void drawSolidPoly(Points vertices, const Color4F& color) { drawPolygon(vertices, color, 0, {}); }
    void drawSolidCircle(const Vec2& center, float radius, float angle, unsigned segments, float scaleX, float scaleY,
                         const Color4F& color);
    void drawSolidCircle(const Vec2& center, float radius, float angle, unsigned segments, const Color4F& color) {
        drawSolidCircle(center, radius, angle, segments, 1, 1, color);
    }

    // The shapes count here, not the content size.
    Rect getBoundingBox() const override;
    Rect getViewBoundingBox() const override;

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    explicit DrawNode(float lineWidth);
    ~DrawNode() override;

private:
    void widenBounds(const Vec2& point);
    void addLine(const Vec2& origin, const Vec2& destination, const Color4B& color);
    void addBorder(Points vertices, float width, const Color4B& color);
    Rect getBounds() const;
    void queue(Renderer& renderer, ShapesCommand& ownCommand, ShapeBuffer& shapes, GLProgram* program,
               const Mat4& transform, uint32_t flags);

    ShapeBuffer _triangles{ShapeBuffer::Kind::TRIANGLES};
    ShapeBuffer _points{ShapeBuffer::Kind::POINTS};
    ShapeBuffer _lines{ShapeBuffer::Kind::LINES};
    ShapesCommand _trianglesCommand, _pointsCommand, _linesCommand;
    // For triangles there is the node's own program.
    RefPtr<GLProgram> _pointsProgram, _linesProgram;
    BlendFunc _blend = BlendFunc::ALPHA_PREMULTIPLIED;
    float _lineWidth;
    float _defaultLineWidth;
    Vec2 _lowest, _highest;   // The corners of the bounds,
    bool _hasBounds = false;  // once something was drawn.
};

}  // namespace engine
