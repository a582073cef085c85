#include "drawing/RenderTexture.h"
#include "script/ScriptType.h"
#include "ui/InputBox.h"

namespace engine {

extern ScriptType cNode;

/// Scripts for hand devices call these; here they only check their arguments.
template <FixedText Name, typename... Parameters>
static constexpr ScriptMethod withoutEffect(auto... keywords) {
    return method<"InputBox", Name, [](InputBox&, Parameters...) {}>(Name.text, keywords...);
}

using Slot = uint8_t;
using Text = const char*;

static constexpr ScriptMethod boxMethods[] = {
    method<"InputBox", "HideKeyboard", [](InputBox& box) { box.hideKeyboard(); }>("HideKeyboard"),
    method<"InputBox", "getString", [](InputBox&) { return ""; }>("GetString"),
    method<"InputBox", "getCursorPos", [](InputBox&) { return 0; }>("GetCursorPos"),
    withoutEffect<"SetBackgroundColor", Color3B>(),
    withoutEffect<"AddEditor", Slot, Text, Opt<float, 30.0f>, Opt<float, 16.0f>, Opt<bool>, Opt<uint8_t>, Opt<uint8_t>>(
        "height", "fontSize", "multiline", "keyboardType", "returnType"),
    withoutEffect<"ChangeEditorBackground", Text>(),
    withoutEffect<"AddBtn", Slot, float, Text>(),
    withoutEffect<"AddBtnWithRenderTexture", Slot, float, RenderTexture&>(),
    withoutEffect<"ReplaceBtnImage", Slot, Text>(),
    withoutEffect<"RemoveButtonBySlot", Slot>(),
    withoutEffect<"DoneLayout">(),
    withoutEffect<"SetDelegate", PyObject*>(),
    withoutEffect<"ShowKeyboard">(),
    withoutEffect<"SetString", Text>(),
    withoutEffect<"SetCursorPos", int>(),
    withoutEffect<"SetPrompt", Text>(),
    withoutEffect<"SetLimit", int>(),
};

extern ScriptType cInputBox;
ScriptType cInputBox{
    .name = "CInputBox",
    .wraps = &scriptTypeOf<InputBox>,
    .methods = boxMethods,
    .ancestor = &cNode,
    .creator = creator<[](Opt<float, 50.0f>, Opt<float, 5.0f>) { return InputBox::create(); }>("height", "viewSpace"),
    .creationError = "CInputBox",
};

}  // namespace engine
