#include "bindings/ScriptArea.h"

namespace engine {

extern ScriptType cDisplayLinkDirector;
extern ScriptType cEventListener;
extern ScriptType cEventTouch;
extern ScriptType cGLView;
extern ScriptType cNode;
extern ScriptType cScene;
extern ScriptType cScheduler;
extern ScriptType cTimerScriptHandler;
extern ScriptType cTouch;

ScriptArea sceneArea() {
    static constexpr ScriptType* types[] = {
        &cDisplayLinkDirector, &cEventListener,      &cEventTouch, &cGLView, &cNode, &cScene,
        &cScheduler,           &cTimerScriptHandler, &cTouch,
    };
    return {.types = types};
}

}  // namespace engine
