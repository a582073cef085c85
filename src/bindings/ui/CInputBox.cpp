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
    withoutEffect<"SetBackgroundColor(red, green, blue)", Color3B>(),
    withoutEffect<"AddEditor(slot, text)", uint8_t, const char*, Opt<float, 30.0f>, Opt<float, 16.0f>, Opt<bool>,
                  Opt<uint8_t>, Opt<uint8_t>>("height", "fontSize", "multiline", "keyboardType", "returnType"),
    withoutEffect<"ChangeEditorBackground(file)", const char*>(),
    withoutEffect<"AddBtn(slot, width, file)", uint8_t, float, const char*>(),
    withoutEffect<"AddBtnWithRenderTexture(slot, width, renderTexture)", uint8_t, float, RenderTexture&>(),
    withoutEffect<"ReplaceBtnImage(slot, file)", uint8_t, const char*>(),
    withoutEffect<"RemoveButtonBySlot(slot)", uint8_t>(),
    withoutEffect<"DoneLayout">(),
    withoutEffect<"SetDelegate(delegate)", PyObject*>(),
    withoutEffect<"ShowKeyboard">(),
    withoutEffect<"SetString(text)", const char*>(),
    withoutEffect<"SetCursorPos(position)", int>(),
    withoutEffect<"SetPrompt(text)", const char*>(),
    withoutEffect<"SetLimit(count)", int>(),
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
