#include "bindings/ScriptArea.h"

namespace engine {

extern ScriptType cGlobalEffectManager;

ScriptArea modelArea() {
    static constexpr ScriptType* types[] = {
        &cGlobalEffectManager,
    };
    return {.types = types};
}

}  // namespace engine
