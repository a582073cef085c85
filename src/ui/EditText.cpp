#include "ui/EditText.h"

#include <algorithm>
#include <climits>
#include <filesystem>
#include <set>

#include "base/UTF8String.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "base/once.h"
#include "platform/Device.h"
#include "platform/GLView.h"
#include "platform/UIEdit.h"
#include "platform/UIEditView.h"
#include "scene/Director.h"

namespace engine {

static constexpr float lineHeight = 1.2f;  // in font sizes
static std::set<EditText*> fields;

static int lengthOf(const std::string& text) {
    return static_cast<int>(UTF8String(text).getLength());
}

static void logResign() {
    log("EditText::onReturn");
}

EditText::EditText(bool multiline) {
    _view = multiline ? static_cast<NativeTextField*>(UIEditView::createInstance()) : UIEdit::createInstance();
    _view->setRealTimeCheck(true);
    _realColor = Color3B::BLACK;
    setTouchMode(TOUCHES_ONE_BY_ONE);
    setSwallowsTouches(true);
    setTouchEnabled(true);

    // The old scripts' fields may live on in a cycle of references.
    once(
        [] { Director::addResetStep(ResetStep::SCRIPTS, [] { std::ranges::for_each(fields, &EditText::hideView); }); });
    fields.insert(this);
}

EditText::~EditText() {
    fields.erase(this);
    _view->setEditDelegate(nullptr);
    _view->removeFromSuperview();
}

EditText* EditText::create(const std::string& prompt, int horizontal, int vertical, const std::string& font,
                           bool multiline, const Size& size, float fontSize, bool labelMode) {
    auto* field = autoreleased(new EditText(multiline));
    field->setContentSize(size);
    field->_prompt = prompt;
    field->_horizontal = horizontal;
    field->_vertical = vertical;
    if (labelMode) {
        field->_label = LabelTTF::create();
    } else {
        field->_view->setBackgroundColor(Color4B::WHITE);
        field->_view->setEditDelegate(field);
        field->_view->setHidden(false);
    }
    field->setFont(font, fontSize);
    return field;
}

void EditText::setDelegate(PyObject* delegate) {
    const auto methodNamed = [delegate](const char* name) {
        return delegate ? ScriptCallback(delegate, name) : ScriptCallback();
    };
    _onReturn = methodNamed("OnEditReturn");
    _onAttach = methodNamed("OnEditAttach");
    _onDetach = methodNamed("OnEditDetach");
    _onChanged = methodNamed("OnEditChanged");
}

// --- The text ---

void EditText::setString(const std::string& text) {
    const int cursor = isEditing() ? getCursorPos() : _cursor;
    _text = text;
    if (isEditing()) _view->setString(text);
    if (cursor >= 0) setCursorPos(cursor);
    refresh();
}

void EditText::setPrompt(const std::string& prompt) {
    _prompt = prompt;
    refresh();
}

void EditText::setCursorPos(int position) {
    const int length = lengthOf(getString());
    _cursor = position < 0 ? length : std::min(position, length);
    if (isEditing()) _view->setRange({static_cast<size_t>(_cursor), _view->getRange().length});
}

int EditText::getCursorPos() {
    if (isEditing()) _cursor = static_cast<int>(_view->getRange().location);
    if (_cursor < 0) _cursor = lengthOf(_text);
    return _cursor;
}

float EditText::getTextSize() const {
    const std::string text = getString();
    if (getIsMultiLine() || text.empty()) return 0;
    return Device::getTextSize(text.c_str(), _fontName, static_cast<int>(_fontSize)).height;
}

// --- Its look ---

void EditText::setFont(const std::string& font, float size) {
    constexpr float largest = 4096;
    _fontName = std::filesystem::path(font).stem();
    _fontSize = size > 0 ? std::min(size, largest) : 0;
    refresh();
}

void EditText::setAlignment(int horizontal, int vertical) {
    _horizontal = horizontal;
    _vertical = vertical;
    refresh();
}

void EditText::setPassword(bool password) {
    _password = password;
    if (auto* line = dynamic_cast<UIEdit*>(_view.get())) line->setUseSecret(password);
    refresh();
}

void EditText::setColor(const Color3B& color) {
    _realColor = color;
    refresh();
}

void EditText::setOpacity(uint8_t opacity) {
    _realOpacity = opacity;
    refresh();
}

void EditText::updateContentSize(const Size& size) {
    setContentSize(size);
    refresh();
}

/// Brings the label and the native view up to the settings.
void EditText::refresh() {
    if (_label) updateLabel();
    if (!isEditing()) return;
    _view->setTextColor({_realColor.r, _realColor.g, _realColor.b, _realOpacity});
    _view->setAlignment(_horizontal);
    updateNativeFrame();
}

/// It is drawn at the window's resolution, and scaled back to points.
void EditText::updateLabel() {
    const GLView* window = _director->getOpenGLView();
    const float scale = window ? window->getScaleX() : 1;
    const float height = getIsMultiLine() ? _contentSize.height + _fontSize * 0.2f : _fontSize * lineHeight;
    std::string shown = _password ? "" : _text;
    for (int dots = _password ? lengthOf(_text) : 0; dots > 0; --dots) shown += "●";

    // Under a transparent view the old text would show through the new.
    _label->setVisible(!isEditing());
    _label->setString(_text.empty() ? _prompt : shown);
    _label->setFontName(_fontName);
    _label->setFontSize(_fontSize * scale);
    _label->setDimensions({_contentSize.width * scale, height * scale});
    _label->setAlignment(_horizontal, _vertical);
    _label->setTextColor(_realColor);
    _label->setOpacity(_text.empty() ? _realOpacity / 2 : _realOpacity);
    _label->setScale(1 / scale);
    _label->setAnchorPoint({0, 0});
    const float room = _contentSize.height - height;
    _label->setPosition(0, _vertical == 0 ? room : _vertical == 1 ? room / 2 : 0);
    if (!_label->getParent()) addChild(_label, INT_MIN);
}

void EditText::updateNativeFrame() {
    const GLView* window = _director->getOpenGLView();
    if (!window) return;
    const auto inWindow = [&](const Vec2& point) {
        const Vec2 world = convertToWorldSpace(point);
        return window->getViewPortRect().origin + Vec2(world.x * window->getScaleX(), world.y * window->getScaleY());
    };
    const Size label = _label ? _label->getDimensions() * _label->getScaleX() : _contentSize;
    const Vec2 corner = _label ? _label->getPosition() : Vec2();
    const Vec2 low = inWindow(corner), high = inWindow(corner + Vec2(label.width, label.height));
    const float width = high.x - low.x + 1, height = high.y - low.y;
    const float fontSize = _fontSize * (high.x - low.x) / _contentSize.width;
    // Nothing that a window could show: turned over, without a size, or vast.
    constexpr float largest = 16384;
    if (!(fontSize > 0 && fontSize < largest && height > 0 && height < largest && width < largest)) return;

    _view->setFrame(getIsMultiLine()
                        ? Rect(low.x, low.y, width + 0.66f * fontSize, std::max(height, 1.8f * fontSize))
                        : Rect(low.x - 2, low.y - 2, width + 2, std::max(height, lineHeight * fontSize) + 2));
    _view->setFont(_fontName, fontSize);
}

void EditText::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    // Also while the node stands still: the window may change its size or its resolution.
    if (isEditing()) updateNativeFrame();
    Node::visit(renderer, parentTransform, parentFlags);
}

// --- Editing ---

void EditText::setFocus(bool focus) {
    if (!focus) {
        if (isEditing()) logResign();
        return;
    }
    if (!getScene()) {
        logError("EditText: a field can't be edited before it is in a scene");
        return;
    }
    if (!isEditing()) {
        _view->setString(_text);
        _view->setEditDelegate(this);
        setCursorPos(_cursor);
        refresh();
    }
    _view->setHidden(false);
    const RefPtr<EditText> kept = this;  // The field that had the keys tells its script.
    _view->becomeFirstResponder();
}

void EditText::setEnable(bool enabled) {
    _enabled = enabled;
    setTouchEnabled(enabled);
    if (!enabled) setFocus(false);
}

bool EditText::isVisibleInTree() const {
    const Node* node = this;
    while (node && node->isVisible()) node = node->getParent();
    return !node;
}

bool EditText::onTouchBegan(Touch* touch, Event* event) {
    const RefPtr<EditText> kept = this;
    const bool scriptClaims = Node::onTouchBegan(touch, event);
    if (!isRunning() || !isVisibleInTree()) return false;
    const Vec2 point = convertTouchToNodeSpace(touch);
    const bool inside = point.x > 0 && point.x < _contentSize.width && point.y > 0 && point.y < _contentSize.height;
    if (!_label) {
        if (!inside) setFocus(false);
        return false;
    }
    if (isEditing()) {
        setFocus(false);
        return scriptClaims;
    }
    if (inside) setFocus(true);
    return inside;
}

void EditText::tell(ScriptCallback callback, const char* format, int reason) {
    if (isPendingDelete() || !getPythonObject()) return;
    callback.call(format, getPythonObject(), reason);
}

void EditText::onEditReturn() {
    logResign();
    tell(_onReturn, "(O)");
}

void EditText::onEditAttach() {
    tell(_onAttach, "(O)");
}

void EditText::onEditDetach(int reason) {
    logResign();
    takeText();
    if (_label) hideView();
    tell(_onDetach, "(Oi)", reason);
}

void EditText::takeText() {
    _text = _view->getString();
    if (getLimit() <= 0 || lengthOf(_text) <= getLimit()) return;
    _text = UTF8String(_text).getSubString(0, getLimit());
    _view->setString(_text);
}

/// The keys are the game's again, and no script is told.
void EditText::hideView() {
    _view->setHidden(true);
    if (!_label || !isEditing()) return;
    takeText();
    _cursor = getCursorPos();  // The next editing goes on from there.
    _view->setEditDelegate(nullptr);
    refresh();
}

void EditText::onEnter() {
    Node::onEnter();
    if (!_label) _view->setHidden(false);
}

void EditText::onLeave() {
    Node::onLeave();
    hideView();
}

}  // namespace engine
