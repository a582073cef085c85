#include "bindings/ScriptArea.h"

namespace engine {

extern ScriptType cSprite3D, cSprite3DBatchNode, cAnimate3D;
extern ScriptType cCamera, cViewportCamera, cFrameBuffer;
extern ScriptType cAmbientLight, cDirectionLight, cPointLight, cSpotLight, cGlobalEffectManager;
extern ScriptType cBillBoard, cSkybox, cDrawNode3D;
std::span<const ScriptMethod> modelExtendFunctions();

ScriptArea modelArea() {
    static constexpr ScriptType* types[] = {
        &cSprite3D,     &cSprite3DBatchNode, &cAnimate3D,  &cCamera,    &cViewportCamera,      &cFrameBuffer,
        &cAmbientLight, &cDirectionLight,    &cPointLight, &cSpotLight, &cGlobalEffectManager, &cBillBoard,
        &cSkybox,       &cDrawNode3D,
    };
    return {.types = types, .extendFunctions = modelExtendFunctions()};
}

}  // namespace engine
