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

static constexpr ScriptMethod boxMethods[] = {
    method<"InputBox", "HideKeyboard", [](InputBox& box) { box.hideKeyboard(); }>("HideKeyboard"),
    method<"InputBox", "getString", [](InputBox&) { return ""; }>("GetString"),
    method<"InputBox", "getCursorPos", [](InputBox&) { return 0; }>("GetCursorPos"),
    withoutEffect<"SetBackgroundColor", Color3B>(),
    withoutEffect<"AddEditor", uint8_t, const char*, Opt<float, 30.0f>, Opt<float, 16.0f>, Opt<bool>, Opt<uint8_t>,
                  Opt<uint8_t>>("height", "fontSize", "multiline", "keyboardType", "returnType"),
    withoutEffect<"ChangeEditorBackground", const char*>(),
    withoutEffect<"AddBtn", uint8_t, float, const char*>(),
    withoutEffect<"AddBtnWithRenderTexture", uint8_t, float, RenderTexture&>(),
    withoutEffect<"ReplaceBtnImage", uint8_t, const char*>(),
    withoutEffect<"RemoveButtonBySlot", uint8_t>(),
    withoutEffect<"DoneLayout">(),
    withoutEffect<"SetDelegate", PyObject*>(),
    withoutEffect<"ShowKeyboard">(),
    withoutEffect<"SetString", const char*>(),
    withoutEffect<"SetCursorPos", int>(),
    withoutEffect<"SetPrompt", const char*>(),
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
