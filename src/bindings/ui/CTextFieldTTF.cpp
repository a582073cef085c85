#include "script/ScriptType.h"
#include "ui/TextFieldTTF.h"

namespace engine {

extern ScriptType cLabel;

template <FixedText Operation, auto Function>
static constexpr ScriptMethod own(const char* name) {
    return method<"TextFieldTTF", Operation, Function>(name);
}

static constexpr ScriptMethod fieldMethods[] = {
    own<"attachWithIME", [](TextFieldTTF& field) { return field.attachWithIME(); }>("AttachWithIME"),
    own<"detachWithIME", [](TextFieldTTF& field) { return field.detachWithIME(); }>("DetachWithIME"),
    own<"getCharCount", [](TextFieldTTF& field) { return field.getCharCount(); }>("GetCharCount"),
    own<"setColorSpaceHolder",
        [](TextFieldTTF& field, Color3B color) {
            field.setColorSpaceHolder({color.r, color.g, color.b, 255});
        }>("SetColor3BSpaceHolder"),
    own<"setColorSpaceHolder", [](TextFieldTTF& field, Color4B color) { field.setColorSpaceHolder(color); }>(
        "SetColor4BSpaceHolder"),
    own<"setTextColor", [](TextFieldTTF& field, Color4B color) { field.setTextColor(color); }>("SetTextColor"),
    own<"setPlaceHolder", [](TextFieldTTF& field, const std::string& text) { field.setPlaceHolder(text); }>(
        "SetPlaceHolder"),
    own<"getPlaceHolder", [](TextFieldTTF& field) { return field.getPlaceHolder(); }>("GetPlaceHolder"),
    own<"setSecureTextEntry", [](TextFieldTTF& field, bool secure) { field.setSecureTextEntry(secure); }>(
        "SetSecureTextEntry"),
    own<"isSecureTextEntry", [](TextFieldTTF& field) { return field.isSecureTextEntry(); }>("IsSecureTextEntry"),
    own<"setDelegate", [](TextFieldTTF& field, PyObject* delegate) { field.setDelegate(delegate); }>("SetDelegate"),
    own<"setSupportEnterChar", [](TextFieldTTF& field, bool support) { field.setSupportEnterChar(support); }>(
        "SetSupportEnterChar"),
    own<"getSupportEnterChar", [](TextFieldTTF& field) { return field.getSupportEnterChar(); }>("GetSupportEnterChar"),
};

extern ScriptType cTextFieldTTF;
ScriptType cTextFieldTTF{
    .name = "CTextFieldTTF",
    .wraps = &scriptTypeOf<TextFieldTTF>,
    .methods = fieldMethods,
    .ancestor = &cLabel,
    .creator = creator<[](const std::string& placeholder, const std::string& font, float size) {
        return TextFieldTTF::create(placeholder, font, size);
    }>(),
    .creationError = "TextFieldTTF",
};

}  // namespace engine
