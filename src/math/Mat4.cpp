#include "math/Mat4.h"

#include <cmath>

#include "base/log.h"
#include "math/Quaternion.h"

namespace engine {

namespace {

/// The 2x2 minors of the upper and the lower two rows, from which determinant and inverse are built.
struct Minors {
    float a0, a1, a2, a3, a4, a5;
    float b0, b1, b2, b3, b4, b5;

    explicit Minors(const float* m)
        : a0(m[0] * m[5] - m[1] * m[4]),
          a1(m[0] * m[6] - m[2] * m[4]),
          a2(m[0] * m[7] - m[3] * m[4]),
          a3(m[1] * m[6] - m[2] * m[5]),
          a4(m[1] * m[7] - m[3] * m[5]),
          a5(m[2] * m[7] - m[3] * m[6]),
          b0(m[8] * m[13] - m[9] * m[12]),
          b1(m[8] * m[14] - m[10] * m[12]),
          b2(m[8] * m[15] - m[11] * m[12]),
          b3(m[9] * m[14] - m[10] * m[13]),
          b4(m[9] * m[15] - m[11] * m[13]),
          b5(m[10] * m[15] - m[11] * m[14]) {}

    float determinant() const { return a0 * b5 - a1 * b4 + a2 * b3 + a3 * b2 - a4 * b1 + a5 * b0; }
};

/// The rotation of three unit axes.
Quaternion rotationOf(const Vec3& x, const Vec3& y, const Vec3& z) {
    const auto halfOverRoot = [](float square) {
        return static_cast<float>(0.5 / std::sqrt(static_cast<double>(square)));
    };

    const float trace = x.x + y.y + z.z + 1;
    if (trace > MATH_EPSILON) {
        const float s = halfOverRoot(trace);
        return {(y.z - z.y) * s, (z.x - x.z) * s, (x.y - y.x) * s, 0.25f / s};
    }
    // Near half a turn: start from the largest component, to keep the precision.
    if (x.x > y.y && x.x > z.z) {
        const float s = halfOverRoot(1 + x.x - y.y - z.z);
        return {0.25f / s, (y.x + x.y) * s, (z.x + x.z) * s, (y.z - z.y) * s};
    }
    if (y.y > z.z) {
        const float s = halfOverRoot(1 + y.y - x.x - z.z);
        return {(y.x + x.y) * s, 0.25f / s, (z.y + y.z) * s, (z.x - x.z) * s};
    }
    const float s = halfOverRoot(1 + z.z - x.x - y.y);
    return {(z.x + x.z) * s, (z.y + y.z) * s, 0.25f / s, (x.y - y.x) * s};
}

}  // namespace

void Mat4::createLookAt(const Vec3& eye, const Vec3& target, const Vec3& up, Mat4* result) {
    const Vec3 z = (eye - target).getNormalized();
    Vec3 x, y;
    Vec3::cross(up.getNormalized(), z, &x);
    x.normalize();
    Vec3::cross(z, x, &y);
    y.normalize();
    *result = {x.x, x.y, x.z, -x.dot(eye),  //
               y.x, y.y, y.z, -y.dot(eye),  //
               z.x, z.y, z.z, -z.dot(eye),  //
               0,   0,   0,   1};
}

void Mat4::createLookAt(float eyeX, float eyeY, float eyeZ, float targetX, float targetY, float targetZ, float upX,
                        float upY, float upZ, Mat4* result) {
    createLookAt({eyeX, eyeY, eyeZ}, {targetX, targetY, targetZ}, {upX, upY, upZ}, result);
}

void Mat4::createPerspective(float fieldOfView, float aspectRatio, float zNearPlane, float zFarPlane, Mat4* result) {
    const double theta = fieldOfView * 0.017453292f * 0.5f;
    if (std::abs(std::fmod(theta, static_cast<double>(1.5707964f))) < MATH_EPSILON) {
        logDebugError("Invalid field of view value (%f) causes attempted calculation tan(%f), which is undefined.",
                      fieldOfView, theta);
        return;
    }

    const float f = 1 / (zFarPlane - zNearPlane);
    const auto factor = static_cast<float>(std::tan(theta));
    result->setZero();
    result->m[0] = (1 / aspectRatio) * (1 / factor);
    result->m[5] = 1 / factor;
    result->m[10] = -((zNearPlane + zFarPlane) * f);
    result->m[11] = -1;
    result->m[14] = zFarPlane * -2 * zNearPlane * f;
}

void Mat4::createOrthographic(float width, float height, float zNearPlane, float zFarPlane, Mat4* result) {
    const float halfWidth = width / 2, halfHeight = height / 2;
    createOrthographicOffCenter(-halfWidth, halfWidth, -halfHeight, halfHeight, zNearPlane, zFarPlane, result);
}

void Mat4::createOrthographicOffCenter(float left, float right, float bottom, float top, float zNearPlane,
                                       float zFarPlane, Mat4* result) {
    result->setZero();
    result->m[0] = 2 / (right - left);
    result->m[5] = 2 / (top - bottom);
    result->m[10] = 2 / (zNearPlane - zFarPlane);
    result->m[12] = (left + right) / (left - right);
    result->m[13] = (top + bottom) / (bottom - top);
    result->m[14] = (zNearPlane + zFarPlane) / (zNearPlane - zFarPlane);
    result->m[15] = 1;
}

/// Points the negative z axis at the target: the view's rotation, undone.
static void faceTarget(const Vec3& position, const Vec3& target, const Vec3& up, Mat4* result) {
    Mat4 view;
    Mat4::createLookAt(position, target, up, &view);
    for (int column = 0; column < 3; ++column) {
        for (int row = 0; row < 3; ++row) result->m[4 * column + row] = view.m[4 * row + column];
    }
}

static bool farEnoughToFace(const Vec3& objectPosition, const Vec3& cameraPosition) {
    return cameraPosition.distanceSquared(objectPosition) > MATH_EPSILON;
}

void Mat4::createBillboard(const Vec3& objectPosition, const Vec3& cameraPosition, const Vec3& cameraUpVector,
                           Mat4* result) {
    createTranslation(objectPosition, result);
    if (farEnoughToFace(objectPosition, cameraPosition)) {
        faceTarget(objectPosition, cameraPosition, cameraUpVector, result);
    }
}

void Mat4::createBillboard(const Vec3& objectPosition, const Vec3& cameraPosition, const Vec3& cameraUpVector,
                           const Vec3& cameraForwardVector, Mat4* result) {
    createTranslation(objectPosition, result);
    const bool farEnough = farEnoughToFace(objectPosition, cameraPosition);
    faceTarget(objectPosition, farEnough ? cameraPosition : objectPosition - cameraForwardVector, cameraUpVector,
               result);
}

void Mat4::createScale(const Vec3& scale, Mat4* result) {
    createScale(scale.x, scale.y, scale.z, result);
}

void Mat4::createScale(float xScale, float yScale, float zScale, Mat4* result) {
    result->setIdentity();
    result->m[0] = xScale;
    result->m[5] = yScale;
    result->m[10] = zScale;
}

void Mat4::createTranslation(const Vec3& translation, Mat4* result) {
    createTranslation(translation.x, translation.y, translation.z, result);
}

void Mat4::createTranslation(float xTranslation, float yTranslation, float zTranslation, Mat4* result) {
    result->setIdentity();
    result->m[12] = xTranslation;
    result->m[13] = yTranslation;
    result->m[14] = zTranslation;
}

void Mat4::createRotation(const Quaternion& q, Mat4* result) {
    const float x2 = q.x + q.x, y2 = q.y + q.y, z2 = q.z + q.z;
    const float xx = q.x * x2, yy = q.y * y2, zz = q.z * z2;
    const float xy = q.x * y2, xz = q.x * z2, yz = q.y * z2;
    const float wx = q.w * x2, wy = q.w * y2, wz = q.w * z2;
    *result = {1 - yy - zz, xy - wz,     xz + wy,     0,  //
               xy + wz,     1 - xx - zz, yz - wx,     0,  //
               xz - wy,     yz + wx,     1 - xx - yy, 0,  //
               0,           0,           0,           1};
}

void Mat4::createRotation(const Vec3& axis, float angle, Mat4* result) {
    // An axis this short keeps its length; an exact unit axis keeps its bits.
    Vec3 a = axis;
    if (a.length() > MATH_EPSILON) a.normalize();

    const auto c = static_cast<float>(std::cos(static_cast<double>(angle)));
    const auto s = static_cast<float>(std::sin(static_cast<double>(angle)));
    const float t = 1 - c;
    const float tx = t * a.x, ty = t * a.y, tz = t * a.z;
    const float xx = tx * a.x + c, yy = ty * a.y + c, zz = tz * a.z + c;
    const float xy = tx * a.y, xz = tx * a.z, yz = ty * a.z;
    const float sx = s * a.x, sy = s * a.y, sz = s * a.z;
    *result = {xx,      xy - sz, xz + sy, 0,  //
               xy + sz, yy,      yz - sx, 0,  //
               xz - sy, yz + sx, zz,      0,  //
               0,       0,       0,       1};
}

void Mat4::createRotationX(float angle, Mat4* result) {
    const float c = std::cos(angle), s = std::sin(angle);
    *result = {1, 0, 0,  0,  //
               0, c, -s, 0,  //
               0, s, c,  0,  //
               0, 0, 0,  1};
}

void Mat4::createRotationY(float angle, Mat4* result) {
    const float c = std::cos(angle), s = std::sin(angle);
    *result = {c,  0, s, 0,  //
               0,  1, 0, 0,  //
               -s, 0, c, 0,  //
               0,  0, 0, 1};
}

void Mat4::createRotationZ(float angle, Mat4* result) {
    const float c = std::cos(angle), s = std::sin(angle);
    *result = {c, -s, 0, 0,  //
               s, c,  0, 0,  //
               0, 0,  1, 0,  //
               0, 0,  0, 1};
}

float Mat4::determinant() const {
    return Minors(m).determinant();
}

bool Mat4::inverse() {
    const Minors k(m);
    const float determinant = k.determinant();
    if (std::abs(determinant) <= MATH_TOLERANCE) return false;

    Mat4 adjugate;
    adjugate.m[0] = m[5] * k.b5 - m[6] * k.b4 + m[7] * k.b3;
    adjugate.m[1] = -m[1] * k.b5 + m[2] * k.b4 - m[3] * k.b3;
    adjugate.m[2] = m[13] * k.a5 - m[14] * k.a4 + m[15] * k.a3;
    adjugate.m[3] = -m[9] * k.a5 + m[10] * k.a4 - m[11] * k.a3;
    adjugate.m[4] = -m[4] * k.b5 + m[6] * k.b2 - m[7] * k.b1;
    adjugate.m[5] = m[0] * k.b5 - m[2] * k.b2 + m[3] * k.b1;
    adjugate.m[6] = -m[12] * k.a5 + m[14] * k.a2 - m[15] * k.a1;
    adjugate.m[7] = m[8] * k.a5 - m[10] * k.a2 + m[11] * k.a1;
    adjugate.m[8] = m[4] * k.b4 - m[5] * k.b2 + m[7] * k.b0;
    adjugate.m[9] = -m[0] * k.b4 + m[1] * k.b2 - m[3] * k.b0;
    adjugate.m[10] = m[12] * k.a4 - m[13] * k.a2 + m[15] * k.a0;
    adjugate.m[11] = -m[8] * k.a4 + m[9] * k.a2 - m[11] * k.a0;
    adjugate.m[12] = -m[4] * k.b3 + m[5] * k.b1 - m[6] * k.b0;
    adjugate.m[13] = m[0] * k.b3 - m[1] * k.b1 + m[2] * k.b0;
    adjugate.m[14] = -m[12] * k.a3 + m[13] * k.a1 - m[14] * k.a0;
    adjugate.m[15] = m[8] * k.a3 - m[9] * k.a1 + m[10] * k.a0;
    multiply(adjugate, 1 / determinant, this);
    return true;
}

Mat4 Mat4::getInversed() const {
    Mat4 result = *this;
    result.inverse();
    return result;
}

bool Mat4::decompose(Vec3* scale, Quaternion* rotation, Vec3* translation) const {
    if (translation) *translation = {m[12], m[13], m[14]};
    if (!scale && !rotation) return true;

    Vec3 x(m), y(m + 4), z(m + 8);
    const float sx = x.length(), sy = y.length();
    // A mirrored matrix is one whose z axis is turned round.
    const float sz = determinant() < 0 ? -z.length() : z.length();
    if (scale) *scale = {sx, sy, sz};
    if (!rotation) return true;
    if (sx < MATH_TOLERANCE || sy < MATH_TOLERANCE || std::abs(sz) < MATH_TOLERANCE) return false;

    *rotation = rotationOf(x / sx, y / sy, z / sz);
    return true;
}

/// result = matrix * the one that `create` makes
template <typename Create>
static void actBefore(const Mat4& matrix, Mat4* result, Create create) {
    Mat4 first;
    create(&first);
    Mat4::multiply(matrix, first, result);
}

void Mat4::rotate(const Quaternion& rotation, Mat4* result) const {
    actBefore(*this, result, [&](Mat4* first) { createRotation(rotation, first); });
}

void Mat4::rotate(const Vec3& axis, float angle, Mat4* result) const {
    actBefore(*this, result, [&](Mat4* first) { createRotation(axis, angle, first); });
}

void Mat4::rotateX(float angle, Mat4* result) const {
    actBefore(*this, result, [&](Mat4* first) { createRotationX(angle, first); });
}

void Mat4::rotateY(float angle, Mat4* result) const {
    actBefore(*this, result, [&](Mat4* first) { createRotationY(angle, first); });
}

void Mat4::rotateZ(float angle, Mat4* result) const {
    actBefore(*this, result, [&](Mat4* first) { createRotationZ(angle, first); });
}

void Mat4::scale(float xScale, float yScale, float zScale, Mat4* result) const {
    actBefore(*this, result, [&](Mat4* first) { createScale(xScale, yScale, zScale, first); });
}

void Mat4::translate(float x, float y, float z, Mat4* result) const {
    // Only the last column changes, so a whole product would be wasted.
    const Vec4 moved = MathUtil::transformInOrder(m, x, y, z, 1);
    *result = *this;
    std::memcpy(result->m + 12, &moved.x, sizeof moved);
}

}  // namespace engine
