#include "bindings/renderer/types.h"

#include "script/ScriptType.h"

namespace engine {

extern ScriptType cShaderState;
extern ScriptType cTexture2D;
extern ScriptType cTextureCache;
extern ScriptType cTextureCube;
extern ScriptType cTextureGrid;
extern ScriptType cTextureGridCache;

std::span<ScriptType* const> rendererTypes() {
    static constexpr ScriptType* types[] = {&cShaderState, &cTexture2D,   &cTextureCache,
                                            &cTextureCube, &cTextureGrid, &cTextureGridCache};
    return types;
}

}  // namespace engine
