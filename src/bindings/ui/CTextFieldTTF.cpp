#include "script/ScriptType.h"
#include "ui/TextFieldTTF.h"

namespace engine {

extern ScriptType cLabel;

template <FixedText Operation, auto Function>
static constexpr ScriptMethod textFieldMethod(const char* name) {
    return method<"TextFieldTTF", Operation, Function>(name);
}

static constexpr ScriptMethod textFieldMethods[] = {
    textFieldMethod<"attachWithIME", [](TextFieldTTF& field) { return field.attachWithIME(); }>("AttachWithIME"),
    textFieldMethod<"detachWithIME", [](TextFieldTTF& field) { return field.detachWithIME(); }>("DetachWithIME"),
    textFieldMethod<"getCharCount", [](TextFieldTTF& field) { return field.getCharCount(); }>("GetCharCount"),
    textFieldMethod<"setColorSpaceHolder",
                    [](TextFieldTTF& field, Color3B color) {
                        field.setColorSpaceHolder({color.r, color.g, color.b, 255});
                    }>("SetColor3BSpaceHolder(red, green, blue)"),
    textFieldMethod<"setColorSpaceHolder",
                    [](TextFieldTTF& field, Color4B color) { field.setColorSpaceHolder(color); }>(
        "SetColor4BSpaceHolder(red, green, blue, alpha)"),
    textFieldMethod<"setTextColor", [](TextFieldTTF& field, Color4B color) { field.setTextColor(color); }>(
        "SetTextColor(red, green, blue, alpha)"),
    textFieldMethod<"setPlaceHolder", [](TextFieldTTF& field, const std::string& text) { field.setPlaceHolder(text); }>(
        "SetPlaceHolder(text)"),
    textFieldMethod<"getPlaceHolder", [](TextFieldTTF& field) { return field.getPlaceHolder(); }>("GetPlaceHolder"),
    textFieldMethod<"setSecureTextEntry", [](TextFieldTTF& field, bool secure) { field.setSecureTextEntry(secure); }>(
        "SetSecureTextEntry(enabled)"),
    textFieldMethod<"isSecureTextEntry", [](TextFieldTTF& field) { return field.isSecureTextEntry(); }>(
        "IsSecureTextEntry"),
    textFieldMethod<"setDelegate", [](TextFieldTTF& field, PyObject* delegate) { field.setDelegate(delegate); }>(
        "SetDelegate(delegate)"),
    textFieldMethod<"setSupportEnterChar",
                    [](TextFieldTTF& field, bool support) { field.setSupportEnterChar(support); }>(
        "SetSupportEnterChar(enabled)"),
    textFieldMethod<"getSupportEnterChar", [](TextFieldTTF& field) { return field.getSupportEnterChar(); }>(
        "GetSupportEnterChar"),
};

extern ScriptType cTextFieldTTF;
ScriptType cTextFieldTTF{
    .name = "CTextFieldTTF",
    .wraps = &scriptTypeOf<TextFieldTTF>,
    .methods = textFieldMethods,
    .ancestor = &cLabel,
    .creator = creator<[](const std::string& placeholder, const std::string& font, float size) {
        return TextFieldTTF::create(placeholder, font, size);
    }>("(placeholder, font, size)"),
    .creationError = "TextFieldTTF",
};

}  // namespace engine
