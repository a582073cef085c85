#include "math/Vec2.h"

#include <algorithm>

namespace engine {

namespace {

/// Where the lines AB and CD stand to each other.
struct LinePair {
    float denominator;
    float s;
    float t;
    bool defined;

    LinePair(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D)
        : denominator((D.y - C.y) * (B.x - A.x) - (D.x - C.x) * (B.y - A.y)),
          s((A.y - C.y) * (D.x - C.x) - (A.x - C.x) * (D.y - C.y)),
          t((A.y - C.y) * (B.x - A.x) - (A.x - C.x) * (B.y - A.y)),
          defined(!(A == B) && !(C == D)) {}

    bool sameDirection() const { return defined && denominator == 0; }
};

/// What [a, b] and [c, d] share, whichever of their ends comes first.
bool isStretchOverlap(float a, float b, float c, float d, float* start, float* end) {
    const float low = std::max(std::min(a, b), std::min(c, d));
    const float high = std::min(std::max(a, b), std::max(c, d));
    if (low > high) return false;
    *start = low;
    *end = high;
    return true;
}

/// `Number` is the precision of the reckoning.
template <typename Number>
Vec2 rotated(const Vec2& v, const Vec2& pivot, Number sine, Number cosine) {
    const Vec2 offset = v - pivot;
    return {static_cast<float>(pivot.x + offset.x * cosine - offset.y * sine),
            static_cast<float>(pivot.y + offset.x * sine + offset.y * cosine)};
}

}  // namespace

bool Vec2::equals(const Vec2& v) const {
    return std::abs(x - v.x) < FLOAT_EPSILON && std::abs(y - v.y) < FLOAT_EPSILON;
}

bool Vec2::fuzzyEquals(const Vec2& v, float variance) const {
    return x - variance <= v.x && v.x <= x + variance && y - variance <= v.y && v.y <= y + variance;
}

float Vec2::angle(const Vec2& a, const Vec2& b) {
    return std::atan2(std::abs(a.cross(b)) + MATH_SMALL, a.dot(b));
}

float Vec2::getAngle(const Vec2& other) const {
    const Vec2 a = getNormalized(), b = other.getNormalized();
    const float angle = std::atan2(a.cross(b), a.dot(b));
    return std::abs(angle) < FLOAT_EPSILON ? 0 : angle;
}

void Vec2::rotate(const Vec2& point, float angle) {
    const double wideAngle = angle;
    *this = rotated(*this, point, std::sin(wideAngle), std::cos(wideAngle));
}

Vec2 Vec2::rotateByAngle(const Vec2& pivot, float angle) const {
    return rotated(*this, pivot, std::sin(angle), std::cos(angle));
}

bool Vec2::isLineIntersect(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D, float* S, float* T) {
    const LinePair lines(A, B, C, D);
    if (!lines.defined || lines.denominator == 0) return false;
    if (S) *S = lines.s / lines.denominator;
    if (T) *T = lines.t / lines.denominator;
    return true;
}

bool Vec2::isLineParallel(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D) {
    const LinePair lines(A, B, C, D);
    return lines.sameDirection() && lines.s != 0 && lines.t != 0;
}

bool Vec2::isLineOverlap(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D) {
    const LinePair lines(A, B, C, D);
    return lines.sameDirection() && (lines.s == 0 || lines.t == 0);
}

bool Vec2::isSegmentOverlap(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D, Vec2* S, Vec2* E) {
    if (!isLineOverlap(A, B, C, D)) return false;
    Vec2 unwanted;
    if (!S) S = &unwanted;
    if (!E) E = &unwanted;
    return isStretchOverlap(A.x, B.x, C.x, D.x, &S->x, &E->x) && isStretchOverlap(A.y, B.y, C.y, D.y, &S->y, &E->y);
}

bool Vec2::isSegmentIntersect(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D) {
    float S, T;
    return isLineIntersect(A, B, C, D, &S, &T) && 0 <= S && S <= 1 && 0 <= T && T <= 1;
}

Vec2 Vec2::getIntersectPoint(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D) {
    float S;
    return isLineIntersect(A, B, C, D, &S) ? A + (B - A) * S : ZERO;
}

}  // namespace engine
