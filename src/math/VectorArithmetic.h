#pragma once

#include <cmath>
#include <type_traits>

#include "math/tolerances.h"

namespace engine {

/// What all vector types do alike, written once. A vector type provides `map(function, vectors...)`, which applies
/// the function to the components in turn, and `sum()`, the sum of its components.
template <typename Vector, typename Number>
class VectorArithmetic {
public:
    friend constexpr Vector operator+(const Vector& a, const Vector& b) {
        return Vector::map([](Number x, Number y) { return x + y; }, a, b);
    }
    friend constexpr Vector operator-(const Vector& a, const Vector& b) {
        return Vector::map([](Number x, Number y) { return x - y; }, a, b);
    }
    friend constexpr Vector operator-(const Vector& v) {
        return Vector::map([](Number x) { return -x; }, v);
    }
    friend constexpr Vector operator*(const Vector& v, Number factor) {
        return Vector::map([factor](Number x) { return x * factor; }, v);
    }
    friend constexpr Vector operator*(Number factor, const Vector& v) { return v * factor; }
    friend constexpr Vector operator/(const Vector& v, Number divisor) {
        return Vector::map([divisor](Number x) { return x / divisor; }, v);
    }
    friend constexpr Vector& operator+=(Vector& a, const Vector& b) { return a = a + b; }
    friend constexpr Vector& operator-=(Vector& a, const Vector& b) { return a = a - b; }
    friend constexpr Vector& operator*=(Vector& v, Number factor) { return v = v * factor; }
    friend constexpr Vector& operator/=(Vector& v, Number divisor) { return v = v / divisor; }

    constexpr void set(const Vector& v) { self() = v; }
    constexpr void add(const Vector& v) { self() += v; }
    constexpr void subtract(const Vector& v) { self() -= v; }
    constexpr void scale(Number factor) { self() *= factor; }
    constexpr void negate() { self() = -self(); }
    static constexpr void add(const Vector& a, const Vector& b, Vector* result) { *result = a + b; }
    static constexpr void subtract(const Vector& a, const Vector& b, Vector* result) { *result = a - b; }

    /// Where `min` is above `max`, `max` wins.
    constexpr void clamp(const Vector& min, const Vector& max) { clamp(self(), min, max, &self()); }
    static constexpr void clamp(const Vector& v, const Vector& min, const Vector& max, Vector* result) {
        const auto limit = [](Number x, Number low, Number high) {
            if (x < low) x = low;
            return x > high ? high : x;
        };
        *result = Vector::map(limit, v, min, max);
    }

    constexpr Number dot(const Vector& v) const { return dot(self(), v); }
    static constexpr Number dot(const Vector& a, const Vector& b) {
        return Vector::map([](Number x, Number y) { return x * y; }, a, b).sum();
    }
    constexpr Number lengthSquared() const { return dot(self()); }
    Number length() const { return std::sqrt(lengthSquared()); }
    constexpr Number distanceSquared(const Vector& v) const { return (v - self()).lengthSquared(); }
    Number distance(const Vector& v) const { return std::sqrt(distanceSquared(v)); }

    /// A vector too short to have a direction stays as it is.
    void normalize() {
        const Number squared = lengthSquared();
        if (squared == 1) return;
        const Number length = std::sqrt(squared);
        if (length < MATH_TOLERANCE) return;
        self() *= 1 / length;
    }
    Vector getNormalized() const {
        Vector copy = self();
        copy.normalize();
        return copy;
    }

private:
    constexpr Vector& self() { return static_cast<Vector&>(*this); }
    constexpr const Vector& self() const { return static_cast<const Vector&>(*this); }
};

}  // namespace engine
