#include "bindings/scene/types.h"

#include "script/ScriptType.h"

namespace engine {

extern ScriptType cDisplayLinkDirector;
extern ScriptType cGLView;
extern ScriptType cLayer;
extern ScriptType cLayerColor;
extern ScriptType cLayerGradient;
extern ScriptType cNode;
extern ScriptType cScene;
extern ScriptType cSprite;

std::span<ScriptType* const> sceneTypes() {
    static constexpr ScriptType* types[] = {
        &cDisplayLinkDirector, &cGLView, &cLayer, &cLayerColor, &cLayerGradient, &cNode, &cScene, &cSprite,
    };
    return types;
}

}  // namespace engine
