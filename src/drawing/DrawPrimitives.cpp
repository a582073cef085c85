#include "drawing/DrawPrimitives.h"

#include <vector>

#include "base/RefPtr.h"
#include "base/once.h"
#include "math/curves.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/programs/GLProgram.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/ProgramKey.h"
#include "scene/Director.h"

namespace engine::DrawPrimitives {

static RefPtr<GLProgram> program;
static int colorLocation = -1;
static int pointSizeLocation = -1;
static Color4F drawColor = Color4F::WHITE;
static float pointSize = 1;

void init() {
    if (program) return;
    once([] { Director::addResetStep(ResetStep::CACHES, free); });
    program = GLProgramCache::getInstance()->getGLProgram(ProgramKey::POSITION_U_COLOR);
    colorLocation = program->getUniformLocation("u_color");
    pointSizeLocation = program->getUniformLocation("u_pointSize");
}

void free() {
    program = nullptr;
}

void setDrawColor4F(float r, float g, float b, float a) {
    drawColor = {r, g, b, a};
}
void setDrawColor4B(uint8_t r, uint8_t g, uint8_t b, uint8_t a) {
    drawColor = Color4F(Color4B(r, g, b, a));
}
void setPointSize(float size) {
    pointSize = size * Director::getInstance()->getContentScaleFactor();
}

static void draw(unsigned mode, Points points, const Color4F& color) {
    if (points.empty()) return;
    init();
    GLStateCache::enableVertexAttribs(GLProgram::MASK_POSITION);
    program->use();
    program->setUniformsForBuiltins();
    program->setUniformLocationWith4f(colorLocation, color.r, color.g, color.b, color.a);
    if (mode == GL_POINTS) program->setUniformLocationWith1f(pointSizeLocation, pointSize);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glVertexAttribPointer(GLProgram::SLOT_POSITION, 2, GL_FLOAT, GL_FALSE, 0, points.data());
    glDrawArrays(mode, 0, static_cast<GLsizei>(points.size()));
    Renderer::getCurrent()->countDraw(points.size());
    checkGLError();
}

// --- Points and lines ---

void drawPoint(const Vec2& point) {
    drawPoints({&point, 1});
}
void drawPoints(Points points) {
    draw(GL_POINTS, points, drawColor);
}
void drawLine(const Vec2& origin, const Vec2& destination) {
    const Vec2 ends[] = {origin, destination};
    draw(GL_LINES, ends, drawColor);
}
void drawRect(const Vec2& origin, const Vec2& destination) {
    const Vec2 corners[] = {origin, {destination.x, origin.y}, destination, {origin.x, destination.y}};
    drawPoly(corners, true);
}
void drawPoly(Points points, bool close) {
    draw(close ? GL_LINE_LOOP : GL_LINE_STRIP, points, drawColor);
}

void drawCircle(const Vec2& center, float radius, float angle, unsigned segments, bool lineToCenter, float scaleX,
                float scaleY) {
    std::vector<Vec2> points = circlePoints(center, radius, angle, segments, scaleX, scaleY);
    if (lineToCenter && !points.empty()) points.push_back(center);
    drawPoly(points, false);
}
void drawQuadBezier(const Vec2& origin, const Vec2& control, const Vec2& destination, unsigned segments) {
    drawPoly(quadraticBezierPoints(origin, control, destination, segments), false);
}
void drawCubicBezier(const Vec2& origin, const Vec2& control1, const Vec2& control2, const Vec2& destination,
                     unsigned segments) {
    drawPoly(cubicBezierPoints(origin, control1, control2, destination, segments), false);
}
void drawCardinalSpline(const PointArray* points, float tension, unsigned segments) {
    drawPoly(cardinalSplinePoints(*points, tension, segments), false);
}
void drawCatmullRom(const PointArray* points, unsigned segments) {
    drawCardinalSpline(points, catmullRomTension, segments);
}

// --- Areas ---

void drawSolidRect(const Vec2& origin, const Vec2& destination, const Color4F& color) {
    const Vec2 corners[] = {origin, {destination.x, origin.y}, destination, {origin.x, destination.y}};
    drawSolidPoly(corners, color);
}
void drawSolidPoly(Points points, const Color4F& color) {
    draw(GL_TRIANGLE_FAN, points, color);
}
void drawSolidCircle(const Vec2& center, float radius, float angle, unsigned segments, float scaleX, float scaleY) {
    drawSolidPoly(circlePoints(center, radius, angle, segments, scaleX, scaleY), drawColor);
}

}  // namespace engine::DrawPrimitives
