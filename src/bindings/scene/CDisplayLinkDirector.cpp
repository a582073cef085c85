#include "platform/GLView.h"
#include "scene/Director.h"
#include "scene/EventDispatcher.h"
#include "scene/Scene.h"
#include "script/ScriptType.h"

namespace engine {

static constexpr ScriptMethod directorMethods[] = {
    function<[] { return Director::getInstance(); }>("GetInstance"),
    method<"DisplayLinkDirector", "startAnimation", [](Director& director) { director.startAnimation(); }>(
        "StartAnimation"),
    method<"DisplayLinkDirector", "runWithScene",
           [](Director& director, Scene& scene) { director.runWithScene(&scene); }>("RunWithScene"),
    method<"DisplayLinkDirector", "GetOpenGLView", [](Director& director) { return director.getOpenGLView(); }>(
        "GetOpenGLView"),
    method<"DisplayLinkDirector", "SetKeyPressedTarget",
           [](Director& director, PyObject* target) { director.getScriptHooks().setKeyPressedTarget(target); }>(
        "SetKeyPressedTarget"),
    method<"DisplayLinkDirector", "AddEventListenerWithFixPriority",
           [](Director& director, EventListener* listener, int priority) {
               if (listener) director.getEventDispatcher()->addEventListenerWithFixedPriority(listener, priority);
           }>("AddEventListenerWithFixPriority"),
};

extern ScriptType cDisplayLinkDirector;
ScriptType cDisplayLinkDirector{
    .name = "CDisplayLinkDirector",
    .wraps = &scriptTypeOf<Director>,
    .methods = directorMethods,
};

}  // namespace engine
