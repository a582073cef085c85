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
                    }>("SetColor3BSpaceHolder"),
    textFieldMethod<"setColorSpaceHolder",
                    [](TextFieldTTF& field, Color4B color) { field.setColorSpaceHolder(color); }>(
        "SetColor4BSpaceHolder"),
    textFieldMethod<"setTextColor", [](TextFieldTTF& field, Color4B color) { field.setTextColor(color); }>(
        "SetTextColor"),
    textFieldMethod<"setPlaceHolder", [](TextFieldTTF& field, const std::string& text) { field.setPlaceHolder(text); }>(
        "SetPlaceHolder"),
    textFieldMethod<"getPlaceHolder", [](TextFieldTTF& field) { return field.getPlaceHolder(); }>("GetPlaceHolder"),
    textFieldMethod<"setSecureTextEntry", [](TextFieldTTF& field, bool secure) { field.setSecureTextEntry(secure); }>(
        "SetSecureTextEntry"),
    textFieldMethod<"isSecureTextEntry", [](TextFieldTTF& field) { return field.isSecureTextEntry(); }>(
        "IsSecureTextEntry"),
    textFieldMethod<"setDelegate", [](TextFieldTTF& field, PyObject* delegate) { field.setDelegate(delegate); }>(
        "SetDelegate"),
    textFieldMethod<"setSupportEnterChar",
                    [](TextFieldTTF& field, bool support) { field.setSupportEnterChar(support); }>(
        "SetSupportEnterChar"),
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
    }>(),
    .creationError = "TextFieldTTF",
};

}  // namespace engine
