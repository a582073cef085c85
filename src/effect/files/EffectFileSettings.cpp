#include "effect/files/EffectFileSettings.h"

#include "effect/drawing/EffectShaderCache.h"
#include "renderer/textures/defaultTextures.h"
#include "scene/Director.h"

namespace engine {

EffectFileSettings EffectFileSettings::current() {
    return {EffectShaderCache::getInstance()->getEffectResPath(), GetDefaultTextureExt(),
            Director::getInstance()->getAnimationInterval()};
}

}  // namespace engine
