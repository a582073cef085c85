#include "bindings/alignment.h"
#include "renderer/textures/Texture2D.h"
#include "script/ScriptType.h"
#include "sprites/Sprite.h"
#include "text/LabelBMFont.h"
#include "text/LabelBatchNode.h"

namespace engine {

extern ScriptType cNode;

static void align(Label& label, int alignment) {
    label.setAlignment(horizontalOf(alignment), verticalOf(alignment));
}

static bool initWithBMFont(Label& label, const std::string& file, const std::string& text, int alignment, float width,
                           const Vec2& imageOffset) {
    if (!label.setBMFontFile(file, imageOffset)) return false;
    label.setDimensions(0, 0);
    label.setMaxLineWidth(width);
    label.setString(text);
    align(label, alignment);
    return true;
}

static constexpr ScriptMethod labelMethods[] = {
    method<"Label", "InitWithTextAndFont",
           [](Label& label, const std::string& text, const std::string& font, float size) {
               label.setSystemFontName(font);
               label.setSystemFontSize(size);
               label.setString(text);
               return true;
           }>("InitWithTextAndFont(text, font, size)"),
    method<"Label", "InitWithBMFont",
           [](Label& label, const std::string& file, const std::string& text, Opt<int, 16> alignment, Opt<int> width,
              Opt<float> x, Opt<float> y) {
               return initWithBMFont(label, file, text, alignment, static_cast<float>(width), {x, y});
           }>("InitWithBMFont(font, text)", "align", "width", "x", "y"),
    method<"Label", "InitWithCharMap",
           [](Label& label, const std::string& image, int itemWidth, int itemHeight, int firstCharacter) {
               return label.setCharMap(image, itemWidth, itemHeight, firstCharacter);
           }>("InitWithCharMap(file, itemWidth, itemHeight, firstCharacter)"),
    method<"Label", "InitWithPlistFile",
           [](Label& label, const std::string& plist) { return label.setCharMap(plist); }>("InitWithPlistFile(plist)"),
    method<
        "Label", "InitWithTTF",
        [](Label& label, const std::string& text, const std::string& font, float size, Opt<float> width,
           Opt<float> height, Opt<int, 16> alignment) {
            return label.initWithTTF(text, font, size, {width, height}, horizontalOf(alignment), verticalOf(alignment));
        }>("InitWithTTF(text, font, size)", "w", "h", "align"),
    function<[](const std::string& text, const std::string& font, float size, Opt<float> width, Opt<float> height,
                Opt<int, 16> alignment) {
        return Label::createWithTTF(text, font, size, {width, height}, horizontalOf(alignment), verticalOf(alignment));
    }>("CreateWithTTF(text, font, size)", "w", "h", "align"),

    method<"Label", "SetString", [](Label& label, const std::string& text) { label.setString(text); }>(
        "SetString(text)"),
    method<"Label", "getString", [](Label& label) { return label.getString(); }>("GetString"),
    method<"Label", "EnableShadow",
           [](Label& label, Color4B color, Size offset) { label.enableShadow(color, offset); }>(
        "EnableShadow(red, green, blue, alpha, offsetX, offsetY)"),
    method<"Label", "DisableShadow", [](Label& label) { label.disableShadow(); }>("DisableShadow"),
    method<"Label", "EnableOutline", [](Label& label, Color4B color, float size) { label.enableOutline(color, size); }>(
        "EnableOutline(red, green, blue, alpha, size)"),
    method<"Label", "DisableOutline", [](Label& label) { label.disableOutline(); }>("DisableOutline"),
    method<"Label", "EnableGlow", [](Label& label, Color4B color) { label.enableGlow(color); }>(
        "EnableGlow(red, green, blue, alpha)"),
    method<"Label", "DisableGlow", [](Label& label, AnyArguments) { label.disableGlow(); }>("DisableGlow"),
    method<"Label", "setEnableUnderline",
           [](Label& label, PyObject* enabled) { label.enableUnderline(enabled == Py_True); }>(
        "EnableUnderline(enabled)"),
    method<"SpriteBatchNode", "getTexture", [](Label& label) { return label.getTexture(); }>("GetTexture"),
    method<"SpriteBatchNode", "SetTexture", [](Label& label, Texture2D& texture) { label.setTexture(&texture); }>(
        "SetTexture(texture)"),
};

extern ScriptType cLabel;
ScriptType cLabel{
    .name = "CLabel",
    .wraps = &scriptTypeOf<Label>,
    .methods = labelMethods,
    .ancestor = &cNode,
    .creator = creator<[]() { return Label::create(); }>(),
};

static constexpr ScriptMethod bmFontMethods[] = {
    method<"LabelBMFont", "SetAlignment",
           [](LabelBMFont& label, int alignment) {
               label.setAlignment(horizontalOf(alignment), label.getVerticalAlignment());
           }>("SetAlignment(align)"),
    method<"LabelBMFont", "SetWidth", [](LabelBMFont& label, float width) { label.setMaxLineWidth(width); }>(
        "SetWidth(width)"),
    method<"LabelBMFont", "SetLineBreakWithoutSpace",
           [](LabelBMFont& label, bool breaks) { label.setLineBreakWithoutSpace(breaks); }>(
        "SetLineBreakWithoutSpace(enabled)"),
    method<"LabelBMFont", "isOpacityModifyRGB", [](LabelBMFont& label) { return label.isOpacityModifyRGB(); }>(
        "IsOpacityModifyRGB"),
    method<"LabelBMFont", "SetOpacityModifyRGB",
           [](LabelBMFont& label, bool modify) { label.setOpacityModifyRGB(modify); }>("SetOpacityModifyRGB(enabled)"),
    method<"LabelBMFont", "getString", [](LabelBMFont& label) { return label.getString(); }>("GetString"),
    method<"LabelBMFont", "SetString", [](LabelBMFont& label, const std::string& text) { label.setString(text); }>(
        "SetString(text)"),
    // Its letters, by their place in the text.
    method<"Node", "GetChildByTag", [](LabelBMFont& label, int index) { return label.getLetter(index); }>(
        "GetChildByTag(index)")
        .about("A letter, by its place in the text."),
};

extern ScriptType cLabelBMFont;
ScriptType cLabelBMFont{
    .name = "CLabelBMFont",
    .wraps = &scriptTypeOf<LabelBMFont>,
    .methods = bmFontMethods,
    .ancestor = &cNode,
    .creator = creator<[](const std::string& text, const std::string& fontFile) {
        return LabelBMFont::create(text, fontFile);
    }>("(text, font)"),
    .creationError = "LabelBMFont",
};

/// A label becomes the first child. Older scripts name a texture and a size, which the node has no use for.
static LabelBatchNode* createBatchNode(Opt<PyObject*, nullptr> first, Opt<int, 131> /*capacity*/) {
    Ref* object = nullptr;
    if (first && readObject(first, object) && !object) return nullptr;  // As when a texture failed to load.
    return LabelBatchNode::create(dynamic_cast<Label*>(object));
}

extern ScriptType cLabelBatchNode;
ScriptType cLabelBatchNode{
    .name = "CLabelBatchNode",
    .wraps = &scriptTypeOf<LabelBatchNode>,
    .ancestor = &cNode,
    .creator = creator<createBatchNode>("texture", "capacity"),
};

}  // namespace engine
