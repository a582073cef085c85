#include "bindings/scene/types.h"

#include "script/ScriptType.h"

namespace engine {

extern ScriptType cDisplayLinkDirector;

std::span<ScriptType* const> sceneTypes() {
    static constexpr ScriptType* types[] = {&cDisplayLinkDirector};
    return types;
}

}  // namespace engine
