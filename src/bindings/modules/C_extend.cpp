#include "bindings/ScriptArea.h"
#include "bindings/modules/modules.h"
#include "script/ScriptModule.h"
#include "script/interpreter.h"
#include "script/waitingFunctions.h"

namespace engine {

static constexpr const char* extensionTypes[] = {
    "CTMXObjectGroup", "CTMXLayer",       "CTMXTiledMap",      "CSprite3D",   "CSprite3DBatchNode", "CBillBoard",
    "CSkybox",         "CMotionStreak3D", "CParticleSystem3D", "CAnimate3D",  "CAmbientLight",      "CDirectionLight",
    "CPointLight",     "CSpotLight",      "CEffect3D",         "CDrawNode3D",
};

void makeExtendModule() {
    if (!GetObjectModule()) return;
    addObjectTypes(extensionTypes);
    // After the first, each call adds to the module.
    for (const auto area : scriptAreas) makeScriptModule("C_extend", area().extendFunctions);
    makeFunctionsWaitForTurn(PyModule_GetDict(PyImport_AddModule("C_extend")));
}

}  // namespace engine
