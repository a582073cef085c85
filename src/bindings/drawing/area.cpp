#include "bindings/ScriptArea.h"

namespace engine {

extern ScriptType cClippingNode;
extern ScriptType cDrawNode;
extern ScriptType cGroupRenderNode;
extern ScriptType cLayer;
extern ScriptType cLayerColor;
extern ScriptType cLayerGradient;
extern ScriptType cMotionStreak3D;
extern ScriptType cParallaxNode;
extern ScriptType cProgressTimer;
extern ScriptType cRenderTexture;
extern ScriptType cScissorNode;

ScriptArea drawingArea() {
    static constexpr ScriptType* types[] = {
        &cClippingNode,   &cDrawNode,     &cGroupRenderNode, &cLayer,         &cLayerColor,  &cLayerGradient,
        &cMotionStreak3D, &cParallaxNode, &cProgressTimer,   &cRenderTexture, &cScissorNode,
    };
    return {.types = types};
}

}  // namespace engine
