#pragma once

#include <map>
#include <string>

#include "sprites/animated/AdvanceSpriteAnimation.h"

namespace engine::extension {

struct AdvanceSpriteConfig;

/// The animations of one configuration, built once for all sprites that play them.
struct AnimationBundle {
    /// From the frames that the SpriteFrameCache has now; what it lacks is logged and left out.
    AnimationBundle(const AdvanceSpriteConfig& config, const std::string& configName);

    std::map<std::string, AdvanceSpriteAnimation> animations;
};

}  // namespace engine::extension
