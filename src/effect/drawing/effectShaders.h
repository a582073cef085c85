#pragma once

#include <span>

namespace engine {

struct EffectShader {
    const char* vertex;
    const char* fragment;
    /// In the order of their locations.
    std::span<const char* const> attributes;
};

extern const EffectShader quadShader;
extern const EffectShader ribbonShader;

}  // namespace engine
