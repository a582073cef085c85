#include "script/ScriptType.h"

namespace engine {

extern ScriptType cGlobalEffectManager;
ScriptType cGlobalEffectManager{.name = "CGlobalEffectManager"};

}  // namespace engine
