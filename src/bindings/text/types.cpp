#include "bindings/text/types.h"

#include "script/ScriptType.h"

namespace engine {

extern ScriptType cLabel;
extern ScriptType cLabelAtlas;
extern ScriptType cLabelBMFont;
extern ScriptType cLabelBatchNode;
extern ScriptType cLabelTTF;

std::span<ScriptType* const> textTypes() {
    static constexpr ScriptType* types[] = {
        &cLabel, &cLabelAtlas, &cLabelBMFont, &cLabelBatchNode, &cLabelTTF,
    };
    return types;
}

}  // namespace engine
