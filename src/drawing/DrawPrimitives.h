#pragma once

#include <cstdint>
#include <span>

#include "math/Color.h"
#include "math/Vec2.h"

namespace engine {
class PointArray;
}

/// Draws shapes at once, in the Director's current matrices: for the functions of render commands. Angles are radians.
namespace engine::DrawPrimitives {

using Points = std::span<const Vec2>;

/// Gets ready before the first draw; nobody has to call it.
void init();
void free();

// For what is drawn next, except areas that bring a colour.
void setDrawColor4F(float r, float g, float b, float a);
void setDrawColor4B(uint8_t r, uint8_t g, uint8_t b, uint8_t a);
/// In points.
void setPointSize(float size);

void drawPoint(const Vec2& point);
void drawPoints(Points points);
void drawLine(const Vec2& origin, const Vec2& destination);
void drawRect(const Vec2& origin, const Vec2& destination);
void drawPoly(Points points, bool close);
void drawCircle(const Vec2& center, float radius, float angle, unsigned segments, bool lineToCenter, float scaleX = 1,
                float scaleY = 1);
void drawQuadBezier(const Vec2& origin, const Vec2& control, const Vec2& destination, unsigned segments);
void drawCubicBezier(const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination,
                     unsigned segments);
void drawCardinalSpline(const PointArray* points, float tension, unsigned segments);
void drawCatmullRom(const PointArray* points, unsigned segments);

void drawSolidRect(const Vec2& origin, const Vec2& destination, const Color4F& color);
/// The polygon is convex.
void drawSolidPoly(Points points, const Color4F& color);
void drawSolidCircle(const Vec2& center, float radius, float angle, unsigned segments, float scaleX = 1,
                     float scaleY = 1);

}  // namespace engine::DrawPrimitives
