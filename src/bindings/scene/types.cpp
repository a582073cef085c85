#include "bindings/scene/types.h"

#include "script/ScriptType.h"

namespace engine {

extern ScriptType cDisplayLinkDirector;
extern ScriptType cGLView;

std::span<ScriptType* const> sceneTypes() {
    static constexpr ScriptType* types[] = {&cDisplayLinkDirector, &cGLView};
    return types;
}

}  // namespace engine
