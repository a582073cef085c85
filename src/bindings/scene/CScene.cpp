#include "base/mainThread.h"
#include "scene/Camera.h"
#include "scene/Scene.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cNode;

static constexpr ScriptMethod sceneMethods[] = {
    method<"Scene", "GetDefaultCamera", [](Scene& scene) { return scene.getDefaultCamera(); }>("GetDefaultCamera"),
    method<"Scene", "Visit",
           [](Scene& scene) {
               requireMainThread();
               scene.queueRender();
           }>("Visit"),
};

extern ScriptType cScene;
ScriptType cScene{
    .name = "CScene",
    .wraps = &scriptTypeOf<Scene>,
    .methods = sceneMethods,
    .ancestor = &cNode,
    .creator = creator<[](AnyArguments) { return Scene::create(); }>(),
};

}  // namespace engine
