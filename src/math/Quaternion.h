#pragma once

namespace engine {

class Mat4;
class Vec3;

/// A rotation in space: a vector part and the scalar w.
class Quaternion {
public:
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;

    constexpr Quaternion() = default;
    constexpr Quaternion(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
    explicit constexpr Quaternion(const float* array) : x(array[0]), y(array[1]), z(array[2]), w(array[3]) {}
    explicit Quaternion(const Mat4& matrix) { createFromRotationMatrix(matrix, this); }
    /// The angle is in radians.
    Quaternion(const Vec3& axis, float angle) { createFromAxisAngle(axis, angle, this); }

    static const Quaternion& identity();
    static const Quaternion& zero();
    /// Leaves the result as it is when the matrix has an axis without length.
    static void createFromRotationMatrix(const Mat4& matrix, Quaternion* result);
    static void createFromAxisAngle(const Vec3& axis, float angle, Quaternion* result);

    constexpr void set(float newX, float newY, float newZ, float newW) { *this = {newX, newY, newZ, newW}; }
    constexpr void set(const float* array) { *this = Quaternion(array); }
    constexpr void set(const Quaternion& other) { *this = other; }
    void set(const Mat4& matrix) { createFromRotationMatrix(matrix, this); }
    void set(const Vec3& axis, float angle) { createFromAxisAngle(axis, angle, this); }
    constexpr void setIdentity() { *this = Quaternion(); }
    constexpr bool operator==(const Quaternion& q) const { return x == q.x && y == q.y && z == q.z && w == q.w; }

    constexpr bool isIdentity() const { return *this == Quaternion(0, 0, 0, 1); }
    constexpr bool isZero() const { return *this == Quaternion(0, 0, 0, 0); }
    constexpr float dot(const Quaternion& q) const { return x * q.x + y * q.y + z * q.z + w * q.w; }

    constexpr void conjugate() { *this = getConjugated(); }
    constexpr Quaternion getConjugated() const { return {-x, -y, -z, w}; }
    /// False, and no change, when it is too near to zero.
    bool inverse();
    Quaternion getInversed() const;
    void normalize();
    Quaternion getNormalized() const;

    /// this = this * q
    void multiply(const Quaternion& q) { multiply(*this, q, this); }
    static void multiply(const Quaternion& q1, const Quaternion& q2, Quaternion* result);

    /// Writes the axis and returns the angle in radians.
    float toAxisAngle(Vec3* axis) const;

    /// Straight from one to the other; the result is not of unit length.
    static void lerp(const Quaternion& q1, const Quaternion& q2, float t, Quaternion* result);
    /// Along the shorter arc, by a fast approximation.
    static void slerp(const Quaternion& q1, const Quaternion& q2, float t, Quaternion* result);
    /// Along a curve from q1 to q2 with the control points s1 and s2.
    static void squad(const Quaternion& q1, const Quaternion& q2, const Quaternion& s1, const Quaternion& s2, float t,
                      Quaternion* result);
};

}  // namespace engine
