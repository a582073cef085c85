#pragma once

#include <xmmintrin.h>

#include "math/Vec3.h"
#include "math/Vec4.h"

namespace engine {

/// The arithmetic under Mat4. A matrix is four aligned columns of four floats; every kernel reads its inputs before it
/// writes, so the result may be one of them.
class MathUtil {
public:
    static void addMatrix(const float* m, float scalar, float* result) {
        eachColumn(result, [&](int i) { return _mm_add_ps(_mm_load_ps(m + i), _mm_set1_ps(scalar)); });
    }
    static void addMatrix(const float* m1, const float* m2, float* result) {
        eachColumn(result, [&](int i) { return _mm_add_ps(_mm_load_ps(m1 + i), _mm_load_ps(m2 + i)); });
    }
    static void subtractMatrix(const float* m1, const float* m2, float* result) {
        eachColumn(result, [&](int i) { return _mm_sub_ps(_mm_load_ps(m1 + i), _mm_load_ps(m2 + i)); });
    }
    static void multiplyMatrix(const float* m, float scalar, float* result) {
        eachColumn(result, [&](int i) { return _mm_mul_ps(_mm_load_ps(m + i), _mm_set1_ps(scalar)); });
    }
    static void negateMatrix(const float* m, float* result) {
        // Not a flip of the sign: zero must stay zero.
        eachColumn(result, [&](int i) { return _mm_sub_ps(_mm_setzero_ps(), _mm_load_ps(m + i)); });
    }
    static void transposeMatrix(const float* m, float* result) {
        __m128 c0 = _mm_load_ps(m), c1 = _mm_load_ps(m + 4), c2 = _mm_load_ps(m + 8), c3 = _mm_load_ps(m + 12);
        _MM_TRANSPOSE4_PS(c0, c1, c2, c3);
        store(c0, c1, c2, c3, result);
    }

    static void multiplyMatrix(const float* m1, const float* m2, float* result) {
        const Columns left(m1);
        const __m128 c0 = left.pairwise(_mm_load_ps(m2)), c1 = left.pairwise(_mm_load_ps(m2 + 4)),
                     c2 = left.pairwise(_mm_load_ps(m2 + 8)), c3 = left.pairwise(_mm_load_ps(m2 + 12));
        store(c0, c1, c2, c3, result);
    }
    /// The same product with its terms summed one after another. Only the result need be aligned.
    static void fastMultiplyMatrix(const float* m1, const float* m2, float* result) {
        const Columns left(m1);
        const __m128 c0 = left.inOrder(m2[0], m2[1], m2[2], m2[3]), c1 = left.inOrder(m2[4], m2[5], m2[6], m2[7]),
                     c2 = left.inOrder(m2[8], m2[9], m2[10], m2[11]), c3 = left.inOrder(m2[12], m2[13], m2[14], m2[15]);
        store(c0, c1, c2, c3, result);
    }

    static void transformVec4(const float* m, const Vec4& v, Vec4* result) {
        _mm_store_ps(&result->x, Columns(m).pairwise(_mm_load_ps(&v.x)));
    }
    static void transformVec4(const float* m, float x, float y, float z, float w, Vec3* result) {
        const Vec4 all = transformInOrder(m, x, y, z, w);
        *result = {all.x, all.y, all.z};
    }
    /// All four rows, summed one after another.
    static Vec4 transformInOrder(const float* m, float x, float y, float z, float w) {
        Vec4 result;
        _mm_store_ps(&result.x, Columns(m).inOrder(x, y, z, w));
        return result;
    }
    static void crossVec3(const Vec3& a, const Vec3& b, Vec3* result) { Vec3::cross(a, b, result); }

    /// Moves x towards the target, the faster the shorter the response time.
    static void smooth(float* x, float target, float elapsedTime, float responseTime) {
        if (elapsedTime > 0) *x += (target - *x) * elapsedTime / (elapsedTime + responseTime);
    }
    static void smooth(float* x, float target, float elapsedTime, float riseTime, float fallTime) {
        smooth(x, target, elapsedTime, target - *x > 0 ? riseTime : fallTime);
    }
    static float lerp(float from, float to, float alpha) { return from * (1 - alpha) + to * alpha; }

private:
    /// The columns of a left factor. The order of the sums is part of the result: it decides the last bit.
    struct Columns {
        __m128 c0, c1, c2, c3;
        explicit Columns(const float* m)
            : c0(_mm_loadu_ps(m)), c1(_mm_loadu_ps(m + 4)), c2(_mm_loadu_ps(m + 8)), c3(_mm_loadu_ps(m + 12)) {}

        __m128 pairwise(__m128 v) const {
            const __m128 t0 = _mm_mul_ps(c0, _mm_shuffle_ps(v, v, _MM_SHUFFLE(0, 0, 0, 0)));
            const __m128 t1 = _mm_mul_ps(c1, _mm_shuffle_ps(v, v, _MM_SHUFFLE(1, 1, 1, 1)));
            const __m128 t2 = _mm_mul_ps(c2, _mm_shuffle_ps(v, v, _MM_SHUFFLE(2, 2, 2, 2)));
            const __m128 t3 = _mm_mul_ps(c3, _mm_shuffle_ps(v, v, _MM_SHUFFLE(3, 3, 3, 3)));
            return _mm_add_ps(_mm_add_ps(t0, t1), _mm_add_ps(t2, t3));
        }
        __m128 inOrder(float x, float y, float z, float w) const {
            __m128 sum = _mm_mul_ps(c0, _mm_set1_ps(x));
            sum = _mm_add_ps(sum, _mm_mul_ps(c1, _mm_set1_ps(y)));
            sum = _mm_add_ps(sum, _mm_mul_ps(c2, _mm_set1_ps(z)));
            return _mm_add_ps(sum, _mm_mul_ps(c3, _mm_set1_ps(w)));
        }
    };

    template <typename Column>
    static void eachColumn(float* result, Column column) {
        for (int i = 0; i < 16; i += 4) _mm_store_ps(result + i, column(i));
    }
    static void store(__m128 c0, __m128 c1, __m128 c2, __m128 c3, float* result) {
        _mm_store_ps(result, c0);
        _mm_store_ps(result + 4, c1);
        _mm_store_ps(result + 8, c2);
        _mm_store_ps(result + 12, c3);
    }
};

}  // namespace engine
