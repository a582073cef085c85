#include "effect/units/unitTransforms.h"
#include "math/cross.h"
#include "math/scaled.h"

namespace engine {

static Mat4 withAxes(const Vec3& x, const Vec3& y, const Vec3& z) {
    return {x.x, y.x, z.x, 0, x.y, y.y, z.y, 0, x.z, y.z, z.z, 0, 0, 0, 0, 1};
}

static Mat4 scaling(const Vec3& scale) {
    return withAxes({scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z});
}

static Mat4 movedTo(Mat4 transform, const Vec3& place) {
    transform.setColumn(3, place.x, place.y, place.z, 1);
    return transform;
}

static const Mat4& parentOf(const CEffectUnitPool& pool, EffectUnit unit, const Mat4& parent) {
    return pool.birthTransform.empty() ? parent : pool.birthTransform[unit];
}

static Vec3 evenScaleOf(const Mat4& transform) {
    const float scale = Vec3(transform.m).length();
    return {scale, scale, scale};
}

static Vec3 scaleOf(const Mat4& transform) {
    Vec3 scale;
    transform.getScale(&scale);
    return scale;
}

/// The scale of the unit's parent, given that of the common one.
static Vec3 parentScaleOf(const CEffectUnitPool& pool, EffectUnit unit, const Vec3& common) {
    return pool.birthTransform.empty() ? common : evenScaleOf(pool.birthTransform[unit]);
}

static void place(CEffectUnitPool& pool, const Mat4& parent, const Vec3& parentScale, const Vec3& size) {
    for (const EffectUnit unit : pool.active) {
        pool.worldPosition[unit] = transformedPoint(parentOf(pool, unit, parent), pool.position[unit]);
        pool.worldSize[unit] = scaled(scaled(pool.scale[unit], size), parentScaleOf(pool, unit, parentScale));
    }
}

void PlaceUnits(CEffectUnitPool& pool, const Mat4& parent, const Vec3& size) {
    place(pool, parent, evenScaleOf(parent), size);
}

void PlaceUnitsScaled(CEffectUnitPool& pool, const Mat4& parent, const Vec3& size) {
    place(pool, parent, scaleOf(parent), size);
}

void OrientUnits(CEffectUnitPool& pool, const Mat4& parent, const std::optional<Vec3>& spinAxis) {
    for (const EffectUnit unit : pool.active) {
        const Mat4& atBirth = pool.rotationMatrix[unit];
        Mat4 local = scaling(pool.scale[unit]) * atBirth;
        if (!pool.spin.empty()) {
            Mat4 spin;
            Mat4::createRotation(spinAxis.value_or(Vec3(atBirth.m + 4)), -pool.spin[unit], &spin);
            local = spin * local;
        }
        pool.worldTransform[unit] = parentOf(pool, unit, parent) * movedTo(local, pool.position[unit]);
    }
}

/// Along an axis on which it hasn't moved a unit keeps the direction it had.
static void followMotion(CEffectUnitPool::MotionTrack& track, const Vec3& place) {
    if (track.updateCount < UINT8_MAX) ++track.updateCount;
    const Vec3 motion = track.updateCount > 2 ? place - track.lastWorldPosition : Vec3::ZERO;
    track.lastWorldPosition = place;
    track.lastDirection = Vec3::map([](float moved, float now, float before) { return moved != 0 ? now : before; },
                                    motion, motion.getNormalized(), track.lastDirection);
}

void OrientUnitsAlongMotion(CEffectUnitPool& pool, const Mat4& parent, const Vec3& camera, float elapsed,
                            bool isModel) {
    const Vec3 parentScale = scaleOf(parent);
    for (const EffectUnit unit : pool.active) {
        const Vec3 place = transformedPoint(parentOf(pool, unit, parent), pool.position[unit]);
        CEffectUnitPool::MotionTrack& track = pool.motionTrack[unit];
        if (elapsed > 0) followMotion(track, place);
        const Vec3& along = track.lastDirection;
        const Vec3 across = cross(along, (camera - place).getNormalized()).getNormalized();
        const Vec3 normal = cross(along, across);
        const Mat4 frame = isModel ? withAxes(normal, along, across) : withAxes(along, normal, across);
        const bool knowsMotion = track.updateCount > 2;
        const Vec3 scale = knowsMotion ? scaled(pool.scale[unit], parentScaleOf(pool, unit, parentScale)) : Vec3::ZERO;
        pool.worldTransform[unit] = movedTo(frame * scaling(scale) * pool.rotationMatrix[unit], place);
    }
}

void OrientUnitsUpright(CEffectUnitPool& pool, const Mat4& parent, const Vec3& camera, const Vec3& size) {
    constexpr Vec3 up(0, 1, 0);
    const Vec3 parentScale = evenScaleOf(parent);
    for (const EffectUnit unit : pool.active) {
        const Vec3 place = transformedPoint(parentOf(pool, unit, parent), pool.position[unit]);
        const Vec3 away = Vec3(place.x - camera.x, 0, place.z - camera.z).getNormalized();
        Mat4 frame = withAxes(cross(up, away), away, up);
        if (!pool.spin.empty()) frame.rotateY(pool.spin[unit]);
        frame.scale(scaled(scaled(pool.scale[unit], size), parentScaleOf(pool, unit, parentScale)));
        pool.worldTransform[unit] = movedTo(frame, place);
    }
}

void OrientModelUnits(CEffectUnitPool& pool, const Mat4& parent, bool zReversed) {
    for (const EffectUnit unit : pool.active) {
        Mat4 local = pool.rotationMatrix[unit];
        if (!pool.rotation.empty()) local.multiply(rotationByAngles(pool.rotation[unit], zReversed));
        local.scale(pool.scale[unit]);
        pool.worldTransform[unit] = parentOf(pool, unit, parent) * movedTo(local, pool.position[unit]);
    }
}

Mat4 rotationByAngles(const Vec3& angles, bool zReversed) {
    Mat4 aboutX, aboutY;
    Mat4::createRotationX(angles.x, &aboutX);
    Mat4::createRotationY(angles.y, &aboutY);
    Mat4 rotation = zReversed ? aboutY * aboutX : aboutX * aboutY;
    rotation.rotateZ(angles.z);
    return rotation;
}

Vec3 turnedAbout(const Vec3& axis, float angle, const Vec3& vector) {
    const Vec3 sideways = cross(axis, vector);
    return vector + sideways * std::sin(angle) + cross(axis, sideways) * (1 - std::cos(angle));
}

Mat4 mirroredInZ(Mat4 transform) {
    for (const int element : {2, 6, 8, 9, 11, 14}) transform.m[element] = -transform.m[element];
    return transform;
}

}  // namespace engine
