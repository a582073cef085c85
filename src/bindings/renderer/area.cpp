#include "bindings/ScriptArea.h"

namespace engine {

extern ScriptType cRectsPak;
extern ScriptType cShaderState;
extern ScriptType cTexture2D;
extern ScriptType cTextureCache;
extern ScriptType cTextureCube;

ScriptArea rendererArea() {
    static constexpr ScriptType* types[] = {
        &cRectsPak, &cShaderState, &cTexture2D, &cTextureCache, &cTextureCube,
    };
    return {.types = types};
}

}  // namespace engine
