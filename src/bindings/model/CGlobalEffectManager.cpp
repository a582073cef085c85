#include "renderer/GlobalEffectManager.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType screenEffects;

static constexpr ScriptMethod managerMethods[] = {
    function<[] { return GlobalEffectManager::getInstance(); }>("GetInstance"),
};

extern ScriptType cGlobalEffectManager;
ScriptType cGlobalEffectManager{
    .name = "CGlobalEffectManager",
    .wraps = &scriptTypeOf<GlobalEffectManager>,
    .methods = managerMethods,
    .ancestor = &screenEffects,
};

}  // namespace engine
