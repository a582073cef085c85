#pragma once

#include <cstring>

#include "math/MathUtil.h"

namespace engine {

class Quaternion;

/// A transform of space: four columns, the translation in m[12] to m[14]. A vector is a column, so the right factor
/// of a product acts first. Angles are in radians, except a field of view.
class Mat4 {
public:
    alignas(16) float m[16];

    static const Mat4 IDENTITY;

    constexpr Mat4() : m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1} {}
    /// The values come row by row.
    constexpr Mat4(float m11, float m12, float m13, float m14, float m21, float m22, float m23, float m24, float m31,
                   float m32, float m33, float m34, float m41, float m42, float m43, float m44)
        : m{m11, m21, m31, m41, m12, m22, m32, m42, m13, m23, m33, m43, m14, m24, m34, m44} {}
    /// The values come column by column.
    explicit Mat4(const float* columns) { set(columns); }

    static void createLookAt(const Vec3& eye, const Vec3& target, const Vec3& up, Mat4* result);
    static void createLookAt(float eyeX, float eyeY, float eyeZ, float targetX, float targetY, float targetZ, float upX,
                             float upY, float upZ, Mat4* result);
    /// The field of view is in degrees. One without a tangent leaves the result as it is.
    static void createPerspective(float fieldOfView, float aspectRatio, float zNearPlane, float zFarPlane,
                                  Mat4* result);
    static void createOrthographic(float width, float height, float zNearPlane, float zFarPlane, Mat4* result);
    static void createOrthographicOffCenter(float left, float right, float bottom, float top, float zNearPlane,
                                            float zFarPlane, Mat4* result);
    /// Turns an object to the camera. The forward vector serves when both are in the same place.
    static void createBillboard(const Vec3& objectPosition, const Vec3& cameraPosition, const Vec3& cameraUpVector,
                                Mat4* result);
    static void createBillboard(const Vec3& objectPosition, const Vec3& cameraPosition, const Vec3& cameraUpVector,
                                const Vec3& cameraForwardVector, Mat4* result);
    static void createScale(const Vec3& scale, Mat4* result);
    static void createScale(float xScale, float yScale, float zScale, Mat4* result);
    static void createTranslation(const Vec3& translation, Mat4* result);
    static void createTranslation(float xTranslation, float yTranslation, float zTranslation, Mat4* result);
    static void createRotation(const Quaternion& rotation, Mat4* result);
    static void createRotation(const Vec3& axis, float angle, Mat4* result);
    static void createRotationX(float angle, Mat4* result);
    static void createRotationY(float angle, Mat4* result);
    static void createRotationZ(float angle, Mat4* result);

    void set(float m11, float m12, float m13, float m14, float m21, float m22, float m23, float m24, float m31,
             float m32, float m33, float m34, float m41, float m42, float m43, float m44) {
        *this = Mat4(m11, m12, m13, m14, m21, m22, m23, m24, m31, m32, m33, m34, m41, m42, m43, m44);
    }
    void set(const float* columns) { std::memcpy(m, columns, sizeof m); }
    void set(const Mat4& other) { *this = other; }
    /// Written as a whole: a product right after it needn't wait for the single values.
    void setColumn(int column, float x, float y, float z, float w) {
        _mm_store_ps(m + column * 4, _mm_setr_ps(x, y, z, w));
    }
    void setIdentity() { *this = IDENTITY; }
    void setZero() { std::memset(m, 0, sizeof m); }
    /// Exactly, bit for bit.
    bool isIdentity() const { return std::memcmp(m, IDENTITY.m, sizeof m) == 0; }

    void add(float scalar) { add(scalar, this); }
    void add(float scalar, Mat4* result) const { MathUtil::addMatrix(m, scalar, result->m); }
    void add(const Mat4& other) { add(*this, other, this); }
    static void add(const Mat4& m1, const Mat4& m2, Mat4* result) { MathUtil::addMatrix(m1.m, m2.m, result->m); }
    void subtract(const Mat4& other) { subtract(*this, other, this); }
    static void subtract(const Mat4& m1, const Mat4& m2, Mat4* result) {
        MathUtil::subtractMatrix(m1.m, m2.m, result->m);
    }
    void multiply(float scalar) { multiply(*this, scalar, this); }
    void multiply(float scalar, Mat4* result) const { multiply(*this, scalar, result); }
    static void multiply(const Mat4& matrix, float scalar, Mat4* result) {
        MathUtil::multiplyMatrix(matrix.m, scalar, result->m);
    }
    /// this = this * other
    void multiply(const Mat4& other) { multiply(*this, other, this); }
    static void multiply(const Mat4& m1, const Mat4& m2, Mat4* result) {
        MathUtil::multiplyMatrix(m1.m, m2.m, result->m);
    }
    /// The product with its terms summed in another order, so its last bits may differ from `multiply`.
    static void fastMultiply(const Mat4& m1, const Mat4& m2, Mat4* result) {
        MathUtil::fastMultiplyMatrix(m1.m, m2.m, result->m);
    }
    friend Mat4 operator*(const Mat4& m1, const Mat4& m2) {
        Mat4 result;
        multiply(m1, m2, &result);
        return result;
    }

    void negate() { MathUtil::negateMatrix(m, m); }
    Mat4 getNegated() const {
        Mat4 result;
        MathUtil::negateMatrix(m, result.m);
        return result;
    }
    void transpose() { MathUtil::transposeMatrix(m, m); }
    Mat4 getTransposed() const {
        Mat4 result;
        MathUtil::transposeMatrix(m, result.m);
        return result;
    }
    float determinant() const;
    /// False, and no change, when there is no inverse.
    bool inverse();
    /// The inverse, or a copy when there is none.
    Mat4 getInversed() const;

    /// Takes the matrix apart; any result may be null. False when a rotation is wanted and an axis has no length.
    bool decompose(Vec3* scale, Quaternion* rotation, Vec3* translation) const;
    void getScale(Vec3* scale) const { decompose(scale, nullptr, nullptr); }
    bool getRotation(Quaternion* rotation) const { return decompose(nullptr, rotation, nullptr); }
    void getTranslation(Vec3* translation) const { decompose(nullptr, nullptr, translation); }

    void getUpVector(Vec3* result) const { *result = {m[4], m[5], m[6]}; }
    void getDownVector(Vec3* result) const { *result = {-m[4], -m[5], -m[6]}; }
    void getRightVector(Vec3* result) const { *result = {m[0], m[1], m[2]}; }
    void getLeftVector(Vec3* result) const { *result = {-m[0], -m[1], -m[2]}; }
    void getBackVector(Vec3* result) const { *result = {m[8], m[9], m[10]}; }
    void getForwardVector(Vec3* result) const { *result = {-m[8], -m[9], -m[10]}; }

    // These act in the matrix's own space: this = this * R. With a result they leave the matrix as it is.
    void rotate(const Quaternion& rotation) { rotate(rotation, this); }
    void rotate(const Quaternion& rotation, Mat4* result) const;
    void rotate(const Vec3& axis, float angle) { rotate(axis, angle, this); }
    void rotate(const Vec3& axis, float angle, Mat4* result) const;
    void rotateX(float angle) { rotateX(angle, this); }
    void rotateX(float angle, Mat4* result) const;
    void rotateY(float angle) { rotateY(angle, this); }
    void rotateY(float angle, Mat4* result) const;
    void rotateZ(float angle) { rotateZ(angle, this); }
    void rotateZ(float angle, Mat4* result) const;
    void scale(float factor) { scale(factor, factor, factor, this); }
    void scale(float factor, Mat4* result) const { scale(factor, factor, factor, result); }
    void scale(float xScale, float yScale, float zScale) { scale(xScale, yScale, zScale, this); }
    void scale(float xScale, float yScale, float zScale, Mat4* result) const;
    void scale(const Vec3& factors) { scale(factors.x, factors.y, factors.z, this); }
    void scale(const Vec3& factors, Mat4* result) const { scale(factors.x, factors.y, factors.z, result); }
    void translate(float x, float y, float z) { translate(x, y, z, this); }
    void translate(float x, float y, float z, Mat4* result) const;
    void translate(const Vec3& offset) { translate(offset.x, offset.y, offset.z, this); }
    void translate(const Vec3& offset, Mat4* result) const { translate(offset.x, offset.y, offset.z, result); }

    /// A point is moved by the translation, a vector isn't.
    void transformPoint(Vec3* point) const { transformPoint(*point, point); }
    void transformPoint(const Vec3& point, Vec3* result) const {
        transformVector(point.x, point.y, point.z, 1, result);
    }
    void transformVector(Vec3* vector) const { transformVector(*vector, vector); }
    void transformVector(const Vec3& vector, Vec3* result) const {
        transformVector(vector.x, vector.y, vector.z, 0, result);
    }
    void transformVector(float x, float y, float z, float w, Vec3* result) const {
        MathUtil::transformVec4(m, x, y, z, w, result);
    }
    void transformVector(Vec4* vector) const { transformVector(*vector, vector); }
    void transformVector(const Vec4& vector, Vec4* result) const { MathUtil::transformVec4(m, vector, result); }
};

inline constexpr Mat4 Mat4::IDENTITY;

}  // namespace engine
