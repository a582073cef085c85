#include "math/Quaternion.h"

#include <cmath>

#include "math/Mat4.h"

namespace engine {

namespace {

/// a * q1 + b * q2
Quaternion mix(const Quaternion& q1, float a, const Quaternion& q2, float b) {
    return {a * q1.x + b * q2.x, a * q1.y + b * q2.y, a * q1.z + b * q2.z, a * q1.w + b * q2.w};
}

/// The exact way along the arc, also when it is the longer one.
Quaternion alongArc(const Quaternion& q1, const Quaternion& q2, float t) {
    const float cosine = q1.dot(q2);
    if (std::abs(cosine) >= 1) return q1;
    const float omega = std::acos(cosine);
    const float sine = std::sqrt(1 - cosine * cosine);
    if (std::abs(sine) <= 1e-5f) return q1;
    const auto weight = [&](float part) {
        return static_cast<float>(std::sin(static_cast<double>(part * omega)) / sine);
    };
    return mix(q1, weight(1 - t), q2, weight(t));
}

}  // namespace

const Quaternion& Quaternion::identity() {
    static const Quaternion value(0, 0, 0, 1);
    return value;
}

const Quaternion& Quaternion::zero() {
    static const Quaternion value(0, 0, 0, 0);
    return value;
}

void Quaternion::createFromRotationMatrix(const Mat4& matrix, Quaternion* result) {
    matrix.getRotation(result);
}

void Quaternion::createFromAxisAngle(const Vec3& axis, float angle, Quaternion* result) {
    const float half = angle * 0.5f;
    const Vec3 vector = axis.getNormalized() * std::sin(half);
    *result = {vector.x, vector.y, vector.z, std::cos(half)};
}

bool Quaternion::inverse() {
    const float squared = dot(*this);
    if (squared == 1) {
        conjugate();
        return true;
    }
    if (squared < MATH_EPSILON) return false;
    const float factor = 1 / squared;
    *this = {-x * factor, -y * factor, -z * factor, w * factor};
    return true;
}

Quaternion Quaternion::getInversed() const {
    Quaternion result = *this;
    result.inverse();
    return result;
}

void Quaternion::multiply(const Quaternion& q1, const Quaternion& q2, Quaternion* result) {
    *result = {
        q1.w * q2.x + q1.x * q2.w + q1.y * q2.z - q1.z * q2.y, q1.w * q2.y - q1.x * q2.z + q1.y * q2.w + q1.z * q2.x,
        q1.w * q2.z + q1.x * q2.y - q1.y * q2.x + q1.z * q2.w, q1.w * q2.w - q1.x * q2.x - q1.y * q2.y - q1.z * q2.z};
}

void Quaternion::normalize() {
    const float squared = dot(*this);
    if (squared == 1) return;
    const float length = std::sqrt(squared);
    if (length < MATH_EPSILON) return;
    const float factor = 1 / length;
    *this = {x * factor, y * factor, z * factor, w * factor};
}

Quaternion Quaternion::getNormalized() const {
    Quaternion result = *this;
    result.normalize();
    return result;
}

float Quaternion::toAxisAngle(Vec3* axis) const {
    const Quaternion q = getNormalized();
    *axis = Vec3(q.x, q.y, q.z).getNormalized();
    return static_cast<float>(2 * std::acos(static_cast<double>(q.w)));
}

void Quaternion::lerp(const Quaternion& q1, const Quaternion& q2, float t, Quaternion* result) {
    if (t == 0) {
        *result = q1;
    } else if (t == 1) {
        *result = q2;
    } else {
        *result = mix(q1, 1 - t, q2, t);
    }
}

// The sines of the exact formula are replaced by polynomials in the versine of half the angle, and the division by
// a step of Newton's method: this runs for every bone in every frame.
void Quaternion::slerp(const Quaternion& q1, const Quaternion& q2, float t, Quaternion* result) {
    if (t == 0 || q1 == q2) {
        *result = q1;
        return;
    }
    if (t == 1) {
        *result = q2;
        return;
    }

    const float cosTheta = q1.w * q2.w + q1.x * q2.x + q1.y * q2.y + q1.z * q2.z;
    // -1 takes the shorter way round.
    const float alpha = cosTheta >= 0 ? 1 : -1;
    const float halfY = 1 + alpha * cosTheta;

    float f2b = t - 0.5f;
    float u = std::abs(f2b);
    const float f2a = u - f2b;
    f2b += u;
    u += u;
    float f1 = 1 - u;

    float halfSecant = 1.09f - (0.476537f - 0.0903321f * halfY) * halfY;
    halfSecant *= 1.5f - halfY * halfSecant * halfSecant;
    const float versine = 1 - halfY * halfSecant;
    const auto ratio = [versine](float k) {
        return 1 + (k - 1) * versine *
                       (-0.33333334f +
                        (k - 4) * versine *
                            (0.033333335f + (k - 9) * versine * (-0.0015873016f + (k - 16) * 4.409171e-5f * versine)));
    };
    const float ratio1 = ratio(f1 * f1), ratio2 = ratio(u * u);

    f1 *= ratio1 * halfSecant;
    const Quaternion r = mix(q1, alpha * (f1 + f2a * ratio2), q2, f1 + f2b * ratio2);
    const float toUnitLength = 1.5f - 0.5f * r.dot(r);
    *result = {r.x * toUnitLength, r.y * toUnitLength, r.z * toUnitLength, r.w * toUnitLength};
}

void Quaternion::squad(const Quaternion& q1, const Quaternion& q2, const Quaternion& s1, const Quaternion& s2, float t,
                       Quaternion* result) {
    *result = alongArc(alongArc(q1, q2, t), alongArc(s1, s2, t), 2 * t * (1 - t));
}

}  // namespace engine
