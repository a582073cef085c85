#include "bindings/alignment.h"
#include "renderer/textures/Texture2D.h"
#include "script/ScriptType.h"
#include "text/LabelTTF.h"

namespace engine {

extern ScriptType cNode;

static LabelTTF* createLabel(const std::string& text, const std::string& font, float size, const Size& dimensions,
                             int align) {
    LabelTTF* label = LabelTTF::create();
    label->setString(text);
    label->setFontName(font);
    label->setFontSize(size);
    label->setDimensions(dimensions);
    label->setAlignment(horizontalOf(align), verticalOf(align));
    return label;
}

static constexpr ScriptMethod labelTTFMethods[] = {
    method<"LabelTTF", "SetString", [](LabelTTF& label, const std::string& text) { label.setString(text); }>(
        "SetString(text)"),
    method<"LabelTTF", "getString", [](LabelTTF& label) { return label.getString(); }>("GetString"),
    method<"LabelTTF", "SetFontName", [](LabelTTF& label, const std::string& name) { label.setFontName(name); }>(
        "SetFontName(font)"),
    method<"LabelTTF", "getFontName", [](LabelTTF& label) { return label.getFontName(); }>("GetFontName"),
    method<"LabelTTF", "SetFontSize", [](LabelTTF& label, float size) { label.setFontSize(size); }>(
        "SetFontSize(size)"),
    method<"LabelTTF", "getFontSize", [](LabelTTF& label) { return label.getFontSize(); }>("GetFontSize"),
    method<"LabelTTF", "SetDimensions", [](LabelTTF& label, Size dimensions) { label.setDimensions(dimensions); }>(
        "SetDimensions(width, height)"),
    method<"LabelTTF", "getDimensions", [](LabelTTF& label) { return label.getDimensions(); }>("GetDimensions"),
    method<"LabelTTF", "SetColor", [](LabelTTF& label, Color3B color) { label.setTextColor(color); }>(
        "SetColor(red, green, blue)"),
    method<"LabelTTF", "getColor", [](LabelTTF& label) { return label.getTextColor(); }>("GetColor"),
    method<"LabelTTF", "SetStroke",
           [](LabelTTF& label, float size, Color3B color) { label.enableStroke(color, size); }>(
        "SetStroke(size, red, green, blue)"),
    method<"LabelTTF", "disableStroke", [](LabelTTF& label) { label.disableStroke(); }>("DisableStroke"),
    method<"LabelTTF", "setEnableUnderline",
           [](LabelTTF& label, PyObject* enabled) { label.setEnableUnderline(enabled == Py_True); }>(
        "EnableUnderline(enabled)"),

    method<"LabelTTF", "EnableShadow",
           [](LabelTTF& label, Size offset, uint8_t opacity, Opt<uint8_t> red, Opt<uint8_t> green, Opt<uint8_t> blue) {
               label.enableShadow(offset, {red, green, blue, opacity});
           }>("EnableShadow(offsetX, offsetY, opacity)", "colorR", "colorG", "colorB"),
    method<"LabelTTF", "DisableShadow", [](LabelTTF& label, AnyArguments) { label.disableShadow(); }>("DisableShadow"),
    method<"LabelTTF", "SetFlippedX", [](LabelTTF& label, bool flipped) { label.setFlippedX(flipped); }>(
        "SetFlippedX(flipped)"),
    method<"LabelTTF", "SetFlippedY", [](LabelTTF& label, bool flipped) { label.setFlippedY(flipped); }>(
        "SetFlippedY(flipped)"),
    method<"LabelTTF", "SetBlendFunc", [](LabelTTF& label, BlendFunc blend) { label.setBlendFunc(blend); }>(
        "SetBlendFunc(source, destination)"),
    method<"LabelTTF", "getBlendFunc", [](LabelTTF& label) { return label.getBlendFunc(); }>("GetBlendFunc"),
    method<"LabelTTF", "getTexture", [](LabelTTF& label) { return label.getTexture(); }>("GetTexture"),
};

extern ScriptType cLabelTTF;
ScriptType cLabelTTF{
    .name = "CLabelTTF",
    .wraps = &scriptTypeOf<LabelTTF>,
    .methods = labelTTFMethods,
    .ancestor = &cNode,
    .creator = creator<[](const std::string& text, const std::string& font, float size, Opt<float> width,
                          Opt<float> height, Opt<int, 16> align) {
        return createLabel(text, font, size, {width, height}, align);
    }>("(text, font, size)", "w", "h", "align"),
    .creationError = "CLabelTTF",
};

}  // namespace engine
