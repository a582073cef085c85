#include "bindings/ScriptArea.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cAnimSet;
extern ScriptType cMultiAnimSet;
extern ScriptType cAniSprite;

/// These types belong to "C_publicEx".
static void PyInit_Ani3() {
    const PyOwned module(PyImport_ImportModule("C_publicEx"));
    if (!module) return;
    cAnimSet.addTo(module.get());
    cMultiAnimSet.addTo(module.get(), "CMultiAnimSet");
    cAniSprite.addTo(module.get(), "CAniSprite");
}

ScriptArea animationArea() {
    static constexpr ScriptType* types[] = {
        &cAnimSet,
        &cMultiAnimSet,
        &cAniSprite,
    };
    return {.types = types, .makeModules = PyInit_Ani3};
}

}  // namespace engine
