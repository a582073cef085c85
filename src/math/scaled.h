#pragma once

namespace engine {

/// Component by component.
template <typename Vector>
constexpr Vector scaled(const Vector& vector, const Vector& factors) {
    return Vector::map([](auto value, auto factor) { return value * factor; }, vector, factors);
}

}  // namespace engine
