#include "bindings/scene/types.h"

#include "script/ScriptType.h"

namespace engine {

extern ScriptType cClippingNode;
extern ScriptType cDisplayLinkDirector;
extern ScriptType cDrawNode;
extern ScriptType cEventListener;
extern ScriptType cEventTouch;
extern ScriptType cGLView;
extern ScriptType cGroupRenderNode;
extern ScriptType cLayer;
extern ScriptType cLayerColor;
extern ScriptType cLayerGradient;
extern ScriptType cNode;
extern ScriptType cParallaxNode;
extern ScriptType cParticleSystem;
extern ScriptType cParticleSystemQuad;
extern ScriptType cProgressTimer;
extern ScriptType cRenderTexture;
extern ScriptType cScene;
extern ScriptType cScheduler;
extern ScriptType cScissorNode;
extern ScriptType cSprite;
extern ScriptType cSpriteBatchNode;
extern ScriptType cSpriteFrame;
extern ScriptType cSpriteFrameCache;
extern ScriptType cTimerScriptHandler;
extern ScriptType cTouch;

std::span<ScriptType* const> sceneTypes() {
    static constexpr ScriptType* types[] = {
        &cClippingNode,
        &cDisplayLinkDirector,
        &cDrawNode,
        &cEventListener,
        &cEventTouch,
        &cGLView,
        &cGroupRenderNode,
        &cLayer,
        &cLayerColor,
        &cLayerGradient,
        &cNode,
        &cParallaxNode,
        &cParticleSystem,
        &cParticleSystemQuad,
        &cProgressTimer,
        &cRenderTexture,
        &cScene,
        &cScheduler,
        &cScissorNode,
        &cSprite,
        &cSpriteBatchNode,
        &cSpriteFrame,
        &cSpriteFrameCache,
        &cTimerScriptHandler,
        &cTouch,
    };
    return types;
}

}  // namespace engine
