#include "math/AffineTransform.h"

#include <algorithm>

#include "math/Mat4.h"

namespace engine {

/// The smallest rectangle around the four corners, each moved by `transform`.
template <typename Transform>
static Rect boundsOfCorners(const Rect& rect, Transform transform) {
    const Vec2 a = transform(Vec2(rect.getMinX(), rect.getMinY())), b = transform(Vec2(rect.getMaxX(), rect.getMinY()));
    const Vec2 c = transform(Vec2(rect.getMinX(), rect.getMaxY())), d = transform(Vec2(rect.getMaxX(), rect.getMaxY()));
    const auto [left, right] = std::minmax({a.x, b.x, c.x, d.x});
    const auto [bottom, top] = std::minmax({a.y, b.y, c.y, d.y});
    return {left, bottom, right - left, top - bottom};
}

AffineTransform AffineTransformMake(float a, float b, float c, float d, float tx, float ty) {
    return {a, b, c, d, tx, ty};
}

AffineTransform AffineTransformMakeIdentity() {
    return {1, 0, 0, 1, 0, 0};
}

bool AffineTransformEqualToTransform(const AffineTransform& t1, const AffineTransform& t2) {
    return t1 == t2;
}

Vec2 PointApplyAffineTransform(const Vec2& point, const AffineTransform& t) {
    const double x = point.x, y = point.y;
    return {static_cast<float>(t.a * x + t.c * y + t.tx), static_cast<float>(t.b * x + t.d * y + t.ty)};
}

Size SizeApplyAffineTransform(const Size& size, const AffineTransform& t) {
    const double width = size.width, height = size.height;
    return {static_cast<float>(t.a * width + t.c * height), static_cast<float>(t.b * width + t.d * height)};
}

Rect RectApplyAffineTransform(const Rect& rect, const AffineTransform& t) {
    return boundsOfCorners(rect, [&](const Vec2& corner) { return PointApplyAffineTransform(corner, t); });
}

AffineTransform AffineTransformTranslate(const AffineTransform& t, float x, float y) {
    return {t.a, t.b, t.c, t.d, t.tx + t.a * x + t.c * y, t.ty + t.b * x + t.d * y};
}

AffineTransform AffineTransformScale(const AffineTransform& t, float xScale, float yScale) {
    return {t.a * xScale, t.b * xScale, t.c * yScale, t.d * yScale, t.tx, t.ty};
}

AffineTransform AffineTransformRotate(const AffineTransform& t, float angle) {
    const float s = std::sin(angle), k = std::cos(angle);
    return {t.a * k + t.c * s, t.b * k + t.d * s, t.c * k - t.a * s, t.d * k - t.b * s, t.tx, t.ty};
}

AffineTransform AffineTransformConcat(const AffineTransform& t1, const AffineTransform& t2) {
    return {t1.a * t2.a + t1.b * t2.c,           t1.a * t2.b + t1.b * t2.d,  //
            t1.c * t2.a + t1.d * t2.c,           t1.c * t2.b + t1.d * t2.d,  //
            t1.tx * t2.a + t1.ty * t2.c + t2.tx, t1.tx * t2.b + t1.ty * t2.d + t2.ty};
}

AffineTransform AffineTransformInvert(const AffineTransform& t) {
    const float k = 1 / (t.a * t.d - t.b * t.c);
    return {k * t.d, -k * t.b, -k * t.c, k * t.a, k * (t.c * t.ty - t.d * t.tx), k * (t.b * t.tx - t.a * t.ty)};
}

AffineTransform& AffineTransformTranslateTo(const AffineTransform& t, AffineTransform& result, float x, float y) {
    return result = AffineTransformTranslate(t, x, y);
}

AffineTransform& AffineTransformScaleTo(const AffineTransform& t, AffineTransform& result, float xScale, float yScale) {
    return result = AffineTransformScale(t, xScale, yScale);
}

AffineTransform& AffineTransformRotateTo(const AffineTransform& t, AffineTransform& result, float angle) {
    return result = AffineTransformRotate(t, angle);
}

AffineTransform& AffineTransformConcatTo(const AffineTransform& t1, const AffineTransform& t2,
                                         AffineTransform& result) {
    return result = AffineTransformConcat(t1, t2);
}

AffineTransform& AffineTransformInvertTo(const AffineTransform& t, AffineTransform& result) {
    return result = AffineTransformInvert(t);
}

Mat4 toMat4(const AffineTransform& t) {
    return {t.a, t.c, 0, t.tx, t.b, t.d, 0, t.ty, 0, 0, 1, 0, 0, 0, 0, 1};
}

AffineTransform toAffineTransform(const Mat4& transform) {
    const float* m = transform.m;
    return {m[0], m[1], m[4], m[5], m[12], m[13]};
}

Vec2 PointApplyTransform(const Vec2& point, const Mat4& transform) {
    Vec3 moved;
    transform.transformPoint({point.x, point.y, 0}, &moved);
    return {moved.x, moved.y};
}

Rect RectApplyTransform(const Rect& rect, const Mat4& transform) {
    return boundsOfCorners(rect, [&](const Vec2& corner) { return PointApplyTransform(corner, transform); });
}

Mat4 TransformConcat(const Mat4& t1, const Mat4& t2) {
    return t1 * t2;
}

void TransformConcatTo(const Mat4& t1, const Mat4& t2, Mat4* result) {
    Mat4::multiply(t1, t2, result);
}

}  // namespace engine
