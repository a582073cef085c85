#include "bindings/ScriptArea.h"
#include "script/ScriptModule.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cMapObject;
extern ScriptType cMapSceneManager;
extern ScriptType cTMXLayer;
extern ScriptType cTMXObjectGroup;
extern ScriptType cTMXTiledMap;

static void makeMapModule() {
    PyObject* module = makeScriptModule("C_map", {});
    if (module && cMapObject.addTo(module, "CMapObject")) cMapSceneManager.addTo(module, "CMapSceneManager");
}

ScriptArea mapArea() {
    static constexpr ScriptType* types[] = {&cTMXLayer, &cTMXObjectGroup, &cTMXTiledMap};
    return {.types = types, .makeModules = makeMapModule};
}

}  // namespace engine
