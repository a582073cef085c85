#pragma once

#include "math/Rect.h"

namespace engine {

class Mat4;

/// A transform of the plane: (x, y) becomes (a * x + c * y + tx, b * x + d * y + ty).
struct AffineTransform {
    float a = 0;
    float b = 0;
    float c = 0;
    float d = 0;
    float tx = 0;
    float ty = 0;

    constexpr bool operator==(const AffineTransform&) const = default;
};

AffineTransform AffineTransformMake(float a, float b, float c, float d, float tx, float ty);
AffineTransform AffineTransformMakeIdentity();
bool AffineTransformEqualToTransform(const AffineTransform& t1, const AffineTransform& t2);

Vec2 PointApplyAffineTransform(const Vec2& point, const AffineTransform& t);
Size SizeApplyAffineTransform(const Size& size, const AffineTransform& t);
/// The smallest rectangle around the transformed corners.
Rect RectApplyAffineTransform(const Rect& rect, const AffineTransform& t);

// These three act in the transform's own space; the angle is in radians.
AffineTransform AffineTransformTranslate(const AffineTransform& t, float x, float y);
AffineTransform AffineTransformScale(const AffineTransform& t, float xScale, float yScale);
AffineTransform AffineTransformRotate(const AffineTransform& t, float angle);
/// First t1, then t2: the opposite order of TransformConcat.
AffineTransform AffineTransformConcat(const AffineTransform& t1, const AffineTransform& t2);
/// A transform that flattens the plane gives infinite or undefined numbers.
AffineTransform AffineTransformInvert(const AffineTransform& t);

AffineTransform& AffineTransformTranslateTo(const AffineTransform& t, AffineTransform& result, float x, float y);
AffineTransform& AffineTransformScaleTo(const AffineTransform& t, AffineTransform& result, float xScale, float yScale);
AffineTransform& AffineTransformRotateTo(const AffineTransform& t, AffineTransform& result, float angle);
AffineTransform& AffineTransformConcatTo(const AffineTransform& t1, const AffineTransform& t2, AffineTransform& result);
AffineTransform& AffineTransformInvertTo(const AffineTransform& t, AffineTransform& result);

// A plane's transform as one of space, and back.
Mat4 toMat4(const AffineTransform& t);
AffineTransform toAffineTransform(const Mat4& transform);

Vec2 PointApplyTransform(const Vec2& point, const Mat4& transform);
Rect RectApplyTransform(const Rect& rect, const Mat4& transform);
/// First t2, then t1.
Mat4 TransformConcat(const Mat4& t1, const Mat4& t2);
void TransformConcatTo(const Mat4& t1, const Mat4& t2, Mat4* result);

}  // namespace engine
