#include "bindings/ScriptArea.h"

namespace engine {

extern ScriptType cEditText;
extern ScriptType cInputBox;
extern ScriptType cScrollLayer;
extern ScriptType cTextFieldTTF;

ScriptArea uiArea() {
    static constexpr ScriptType* types[] = {&cEditText, &cInputBox, &cScrollLayer, &cTextFieldTTF};
    return {.types = types};
}

}  // namespace engine
