#pragma once

#include <variant>

#include "particle3d/attributes/PSDynamicAttributeCurved.h"
#include "particle3d/attributes/PSDynamicAttributeOscillate.h"
#include "particle3d/attributes/PSDynamicAttributeRandom.h"

namespace engine {

/// A number of a script that may depend on a time: the system's, or the share of its life that a particle has lived.
class PSDynamicAttribute {
public:
    /// The first is a fixed value.
    using Source = std::variant<float, PSDynamicAttributeRandom, PSDynamicAttributeCurved, PSDynamicAttributeOscillate>;

    PSDynamicAttribute(float fixed = 0) : _source(fixed) {}
    explicit PSDynamicAttribute(Source source) : _source(std::move(source)) {}

    bool isFixed() const { return std::holds_alternative<float>(_source); }
    float getValue(float x) const {
        if (const float* fixed = std::get_if<float>(&_source)) return *fixed;
        if (const auto* curve = std::get_if<PSDynamicAttributeCurved>(&_source)) return curve->getValue(x);
        if (const auto* random = std::get_if<PSDynamicAttributeRandom>(&_source)) return random->getValue(x);
        return std::get<PSDynamicAttributeOscillate>(_source).getValue(x);
    }

private:
    Source _source;
};

}  // namespace engine
