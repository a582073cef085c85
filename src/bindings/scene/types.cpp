#include "bindings/scene/types.h"

#include "script/ScriptType.h"

namespace engine {

extern ScriptType cDisplayLinkDirector;
extern ScriptType cEventListener;
extern ScriptType cEventTouch;
extern ScriptType cGLView;
extern ScriptType cLayer;
extern ScriptType cLayerColor;
extern ScriptType cLayerGradient;
extern ScriptType cNode;
extern ScriptType cParticleSystem;
extern ScriptType cParticleSystemQuad;
extern ScriptType cScene;
extern ScriptType cScheduler;
extern ScriptType cSprite;
extern ScriptType cSpriteBatchNode;
extern ScriptType cSpriteFrame;
extern ScriptType cSpriteFrameCache;
extern ScriptType cTimerScriptHandler;
extern ScriptType cTouch;

std::span<ScriptType* const> sceneTypes() {
    static constexpr ScriptType* types[] = {
        &cDisplayLinkDirector,
        &cEventListener,
        &cEventTouch,
        &cGLView,
        &cLayer,
        &cLayerColor,
        &cLayerGradient,
        &cNode,
        &cParticleSystem,
        &cParticleSystemQuad,
        &cScene,
        &cScheduler,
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
