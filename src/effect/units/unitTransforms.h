#pragma once

#include <optional>

#include "effect/units/CEffectUnitPool.h"

namespace engine {

// These bring the live units of a pool from their emitter's space into the world. `parent` is that space, except for
// units that have a birth transform: they stay in that.

// --- Into worldPosition and worldSize ---

/// The parent's scale along x counts for all three axes.
void PlaceUnits(CEffectUnitPool& pool, const Mat4& parent, const Vec3& size);
/// Each axis has its own scale, unless the units stay behind.
void PlaceUnitsScaled(CEffectUnitPool& pool, const Mat4& parent, const Vec3& size);

// --- Into worldTransform. A quad lies in its own plane of x and z ---

/// Units that spin do so about the axis, or else about their own normal.
void OrientUnits(CEffectUnitPool& pool, const Mat4& parent, const std::optional<Vec3>& spinAxis);
/// Along the motion with x, or with y for a model, and facing the camera. It takes two calls for which time has passed
/// to learn the motion: until then a unit has no size.
void OrientUnitsAlongMotion(CEffectUnitPool& pool, const Mat4& parent, const Vec3& camera, float elapsed, bool isModel);
/// Turned to the camera about the world's y axis.
void OrientUnitsUpright(CEffectUnitPool& pool, const Mat4& parent, const Vec3& camera, const Vec3& size);
void OrientModelUnits(CEffectUnitPool& pool, const Mat4& parent, bool zReversed);

// --- Pieces ---

/// The product of the turns about x, y and z; in the mirrored frame, about y, x and z.
Mat4 rotationByAngles(const Vec3& angles, bool zReversed);
/// The axis has length 1, or 0 for no turn.
Vec3 turnedAbout(const Vec3& axis, float angle, const Vec3& vector);
/// The same transform for a world in which z runs the other way.
Mat4 mirroredInZ(Mat4 transform);
inline Vec3 mirroredInZ(const Vec3& point) {
    return {point.x, point.y, -point.z};
}
inline Vec3 transformedPoint(const Mat4& transform, Vec3 point) {
    transform.transformPoint(&point);
    return point;
}

}  // namespace engine
