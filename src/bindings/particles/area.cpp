#include "bindings/ScriptArea.h"

namespace engine {

extern ScriptType cParticleSystem;
extern ScriptType cParticleSystemQuad;

ScriptArea particlesArea() {
    static constexpr ScriptType* types[] = {
        &cParticleSystem,
        &cParticleSystemQuad,
    };
    return {.types = types};
}

}  // namespace engine
