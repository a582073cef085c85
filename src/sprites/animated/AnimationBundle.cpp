#include "sprites/animated/AnimationBundle.h"

#include "base/log.h"
#include "sprites/SpriteFrameCache.h"
#include "sprites/animated/AdvanceSpriteConfig.h"

namespace engine::extension {

static AdvanceSpriteAnimation build(const AdvanceSpriteAnimConfig& config, const char* configName) {
    AdvanceSpriteAnimation animation;
    animation.framesPerSecond = config.framesPerSecond;
    animation.flipX = config.flipX;
    animation.flipY = config.flipY;
    for (const AdvanceSpriteFrameConfig& frame : config.frames) {
        SpriteFrame* picture = SpriteFrameCache::getInstance()->getSpriteFrameByName(frame.id);
        if (!picture) {
            logError("[asic error]4 %s,%s", configName, frame.id.c_str());
        } else if (!animation.addFrame({picture, frame.offset, frame.isKeyFrame, frame.isVisible, frame.description},
                                       frame.circleCount)) {
            logError("An animation of %s is cut off after %d steps", configName, AdvanceSpriteAnimation::maxSteps);
            break;
        }
    }
    if (animation.getFrameCount() == 0) logError("[asic error]6 %s", configName);
    return animation;
}

AnimationBundle::AnimationBundle(const AdvanceSpriteConfig& config, const std::string& configName) {
    for (const auto& [name, animation] : config.anims) animations[name] = build(animation, configName.c_str());
}

}  // namespace engine::extension
