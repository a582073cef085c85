#include "bindings/text/types.h"

#include "script/ScriptType.h"

namespace engine {

extern ScriptType cLabelAtlas;
extern ScriptType cLabelTTF;

std::span<ScriptType* const> textTypes() {
    static constexpr ScriptType* types[] = {
        &cLabelAtlas,
        &cLabelTTF,
    };
    return types;
}

}  // namespace engine
