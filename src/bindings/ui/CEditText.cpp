#include "bindings/alignment.h"
#include "renderer/textures/Texture2D.h"
#include "script/ScriptType.h"
#include "ui/EditText.h"

namespace engine {

extern ScriptType cNode;

static std::string mappedFont(const std::string& name) {
    const auto& names = Texture2D::getFontNameMap();
    const auto found = names.find(name);
    return found != names.end() ? found->second : name;
}

static EditText* createField(const std::string& prompt, const std::string& font, float fontSize, Size size,
                             Opt<int, 16> alignment, Opt<bool> multiline, Opt<bool> /*deleteButton*/,
                             Opt<bool, true> labelMode) {
    return EditText::create(prompt, horizontalOf(alignment), verticalOf(alignment), mappedFont(font), multiline, size,
                            fontSize, labelMode);
}

static std::vector<Node*> childrenOf(EditText& field) {
    field.sortAllChildren();
    std::vector<Node*> children(field.getChildren().begin(), field.getChildren().end());
    std::erase(children, field.getLabel());
    return children;
}

static PyObject* getEditTextChildren(EditText& field) {
    return makeTupleOf(childrenOf(field));
}

static PyObject* setEditTextDelegate(EditText& field, PyObject* delegate) {
    if (delegate != Py_None && !PyType_SUPPORTS_WEAKREFS(Py_TYPE(delegate))) {
        return PyErr_Format(PyExc_TypeError, "cannot create weak reference to '%s' object", Py_TYPE(delegate)->tp_name);
    }
    field.setDelegate(delegate == Py_None ? nullptr : delegate);
    Py_RETURN_NONE;
}

template <FixedText Name, auto Function>
static constexpr ScriptMethod editMethod = method<"EditText", Name, Function>(Name.text);

static constexpr ScriptMethod editTextMethods[] = {
    method<"EditText", "getChildrenCount", [](EditText& e) { return childrenOf(e).size(); }>("GetChildrenCount"),
    editMethod<"GetChildren", getEditTextChildren>,
    editMethod<"SetDelegate(delegate)", setEditTextDelegate>,

    // The text.
    editMethod<"SetString(text)", [](EditText& e, const std::string& text) { e.setString(text); }>,
    method<"EditText", "getString", [](EditText& e) { return e.getString(); }>("GetString"),
    editMethod<"SetPrompt(text)", [](EditText& e, const std::string& text) { e.setPrompt(text); }>,
    method<"EditText", "getPrompt", [](EditText& e) { return e.getPrompt(); }>("GetPrompt"),
    editMethod<"SetCursorPos(position)", [](EditText& e, int position) { e.setCursorPos(position); }>,
    method<"EditText", "getCursorPos", [](EditText& e) { return e.getCursorPos(); }>("GetCursorPos"),
    method<"EditText", "getTextSize", [](EditText& e) { return e.getTextSize(); }>("GetTextHeight"),

    // Its look.
    editMethod<"SetFont(font, size)",
               [](EditText& e, const std::string& font, float size) { e.setFont(mappedFont(font), size); }>,
    method<"EditText", "getFontName", [](EditText& e) { return e.getFontName(); }>("GetFontName"),
    method<"EditText", "getFontSize", [](EditText& e) { return e.getFontSize(); }>("GetFontSize"),
    method<"EditText", "getIsMultiLine", [](EditText& e) { return e.getIsMultiLine(); }>("IsMultiLine"),
    editMethod<"SetColor(red, green, blue)", [](EditText& e, Color3B color) { e.setColor(color); }>,
    editMethod<"SetOpacity(opacity)", [](EditText& e, uint8_t opacity) { e.setOpacity(opacity); }>,
    editMethod<"SetPassword(enabled)", [](EditText& e, bool password) { e.setPassword(password); }>,
    method<"EditText", "getIsPassword", [](EditText& e) { return e.getIsPassword(); }>("IsPassword"),
    editMethod<"SetAlignment(align)",
               [](EditText& e, int both) { e.setAlignment(horizontalOf(both), verticalOf(both)); }>,
    editMethod<"UpdateContentSize(width, height)", [](EditText& e, Size size) { e.updateContentSize(size); }>,

    // Editing.
    editMethod<"SetFocus(focused)", [](EditText& e, bool focus) { e.setFocus(focus); }>,
    editMethod<"GetFocus", [](EditText& e) { return e.isEditing(); }>,
    editMethod<"SetEnable(enabled)", [](EditText& e, bool enabled) { e.setEnable(enabled); }>,
    method<"EditText", "getIsEnable", [](EditText& e) { return e.getIsEnable(); }>("IsEnable"),
    editMethod<"SetLimit(count)", [](EditText& e, int limit) { e.setLimit(limit); }>,
    method<"EditText", "getLimit", [](EditText& e) { return e.getLimit(); }>("GetLimit"),
    editMethod<"SetRealTimeCheck(enabled)", [](EditText& e, bool check) { e.setRealTimeCheck(check); }>,
    method<"EditText", "getRealTimeCheck", [](EditText& e) { return e.getRealTimeCheck(); }>("GetRealTimeCheck"),

    // For other devices.
    editMethod<"SetMenuVisible(visible)", [](EditText& e, bool visible) { e.menuVisible = visible; }>,
    editMethod<"SetKeyboardType(kind)", [](EditText& e, int type) { e.keyboardType = type; }>,
    editMethod<"GetKeyboardType", [](EditText& e) { return e.keyboardType; }>,
    editMethod<"SetReturnType(kind)", [](EditText& e, int type) { e.returnType = type; }>,
    editMethod<"GetReturnType", [](EditText& e) { return e.returnType; }>,
    editMethod<"SetBackgroundColorPC(red, green, blue)", [](EditText&, Color3B) {}>,
    method<"EditText", "SetMarkRange", [](EditText&, Opt<int, -1>, Opt<int, -1>) {}>("SetMarkRange", "start", "end"),
    method<"EditText", "getMarkRange", [](EditText&) { return std::tuple(-1, -1); }>("GetMarkRange"),
};

extern ScriptType cEditText;
ScriptType cEditText{
    .name = "CEditText",
    .wraps = &scriptTypeOf<EditText>,
    .methods = editTextMethods,
    .ancestor = &cNode,
    .creator = creator<createField>("(prompt, font, size, width, height)", "align", "multiline", "deletebtn",
                                    "useLabelSprite"),
    .creationError = "CEditText",
};

}  // namespace engine
