#include "bindings/ScriptArea.h"

namespace engine {

extern ScriptType cArmature;
extern ScriptType cArmatureDataManager;
extern ScriptType cBone;

ScriptArea armatureArea() {
    static constexpr ScriptType* types[] = {&cArmature, &cArmatureDataManager, &cBone};
    return {.types = types};
}

}  // namespace engine
