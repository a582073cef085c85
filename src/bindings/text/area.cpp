#include "bindings/ScriptArea.h"

namespace engine {

extern ScriptType cLabel;
extern ScriptType cLabelAtlas;
extern ScriptType cLabelBMFont;
extern ScriptType cLabelBatchNode;
extern ScriptType cLabelTTF;

ScriptArea textArea() {
    static constexpr ScriptType* types[] = {
        &cLabel, &cLabelAtlas, &cLabelBMFont, &cLabelBatchNode, &cLabelTTF,
    };
    return {.types = types};
}

}  // namespace engine
