#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "math/Color.h"
#include "math/Size.h"
#include "math/Vec2.h"

namespace engine::extension {

/// How a script wants a set loaded.
enum LoadFlag : int {
    LOAD_SHADER_SPRITES = 1,  // So that grey, light and HSL reach them.
    LOAD_NO_ACTIONS = 2,
    LOAD_KEEP_PATHS = 4,  // Frames are named by their whole path.
    LOAD_STENCIL_CLIP = 8,
    LOAD_ASYNC = 16,
};

/// What scripts may do without, for slow machines. It outlasts their restart.
struct AnimationLimits {
    bool noParticle = false;
    bool noBlend = false;
    uint32_t fileCacheLimit = 10;
};
inline AnimationLimits animationLimits;

/// By the numbers of the files.
enum class PartKind : int {
    NODE,
    SPRITE,
    PARTICLES,
    FOLLOWER_PARTICLES,
    FOLLOWER_SPRITE,
    ANI_SPRITE,
    SKELETON,
    ADVANCE_SPRITE,
    NESTED_SET,
    SHADER_SPRITE,
    STRETCHY_SPRITE,
    STRETCHY_SHADER_SPRITE,
};

inline bool isPlainSprite(PartKind kind) {
    return kind == PartKind::SPRITE || kind == PartKind::FOLLOWER_SPRITE || kind == PartKind::ANI_SPRITE;
}
inline bool isParticles(PartKind kind) {
    return kind == PartKind::PARTICLES || kind == PartKind::FOLLOWER_PARTICLES;
}
inline bool isFollower(PartKind kind) {
    return kind == PartKind::FOLLOWER_SPRITE || kind == PartKind::FOLLOWER_PARTICLES;
}

/// All that a block of a set's file says of a part's node.
struct PartDescription {
    int loadFlags = 0;
    PartKind kind = PartKind::NODE;
    std::string name;
    std::vector<std::string> plists;
    std::vector<std::string> files{""};  // Never empty: the first is the main one.
    uint8_t blendMode = 0;

    // How the node begins.
    bool visible = true;
    Vec2 position;
    Vec2 scale{1, 1};
    float rotation = 0;
    uint8_t opacity = 255;
    Size size;
    Vec2 anchorPoint;
    int localZOrder = 0;
    std::optional<Color3B> color;
    std::optional<int> particlePositionType;

    bool has(LoadFlag flag) const { return loadFlags & flag; }
    /// 0 while blending is done without.
    uint8_t allowedBlendMode() const { return animationLimits.noBlend ? 0 : blendMode; }
};

}  // namespace engine::extension
