#include "bindings/scene/types.h"

#include "script/ScriptType.h"

namespace engine {

extern ScriptType cDisplayLinkDirector;
extern ScriptType cGLView;
extern ScriptType cNode;

std::span<ScriptType* const> sceneTypes() {
    static constexpr ScriptType* types[] = {&cDisplayLinkDirector, &cGLView, &cNode};
    return types;
}

}  // namespace engine
