#include "base/DeleteQueue.h"
#include "bindings/ScriptArea.h"
#include "effect/drawing/EffectShaderCache.h"
#include "effect/effectCaches.h"
#include "renderer/textures/TextureCache.h"
#include "sprites/SpriteFrameCache.h"

namespace engine {

extern ScriptType cEffect3D;

static void setEffectResPath(const std::string& path) {
    EffectShaderCache::getInstance()->setEffectResPath(path);
}

static void remove2DCacheData(Opt<bool, true> spriteFrames, Opt<bool, true> textures) {
    const DeleteQueue::ImmediateSection section;
    if (spriteFrames) SpriteFrameCache::getInstance()->clearAll();
    if (textures) TextureCache::getInstance()->removeAllTextures();
}

static constexpr ScriptMethod effectFunctions[] = {
    function<RemoveEffect3DCacheData>("RemoveEffect3DCacheData"),
    function<setEffectResPath>("SetEffect3DResPath(folder)"),
    function<remove2DCacheData>("Remove2DCacheDataForEditor", "rmSpriteFrameCache", "rmTextureCache"),
};

ScriptArea effectArea() {
    static constexpr ScriptType* types[] = {&cEffect3D};
    return {.types = types, .extendFunctions = effectFunctions};
}

}  // namespace engine
