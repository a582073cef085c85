#include "ui/TextFieldTTF.h"

#include <algorithm>

#include "base/autoreleased.h"
#include "files/FileUtils.h"
#include "platform/GLView.h"
#include "platform/KeyCode.h"
#include "scene/Director.h"
#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/scriptCalls.h"
#include "sprites/Sprite.h"

namespace engine {

static constexpr float halfBlink = 0.5f;

static bool beginsCharacter(char byte) {
    return (byte & 0xC0) != 0x80;
}

static size_t countCharacters(std::string_view text) {
    return std::ranges::count_if(text, beginsCharacter);
}

/// The text's length for a position beyond it.
static size_t offsetOf(std::string_view text, size_t position) {
    const auto isIt = [&position](char byte) { return beginsCharacter(byte) && position-- == 0; };
    return std::ranges::find_if(text, isIt) - text.begin();
}

TextFieldTTF* TextFieldTTF::create(const std::string& placeholder, const std::string& font, float fontSize) {
    auto* field = autoreleased(new TextFieldTTF);
    TrueTypeConfig config;
    config.fontFilePath = font;
    config.fontSize = fontSize;
    if (!FileUtils::getInstance()->isFileExist(font) || !field->setTrueTypeConfig(config)) {
        field->setSystemFontName(font);
        field->setSystemFontSize(fontSize);
    }
    field->setCursorEnabled(true);
    field->setPlaceHolder(placeholder);
    return field;
}

TextFieldTTF* TextFieldTTF::create(const std::string& placeholder, const Size& dimensions, int alignment,
                                   const std::string& font, float fontSize) {
    TextFieldTTF* field = create(placeholder, font, fontSize);
    field->setDimensions(dimensions.width, dimensions.height);
    field->setAlignment(alignment, 1);
    return field;
}

TextFieldTTF::~TextFieldTTF() {
    if (_delegate) setDelegate(nullptr);
}

// --- The script's delegate ---

void TextFieldTTF::setDelegate(PyObject* delegate) {
    const PythonHold hold;
    Py_XINCREF(delegate);
    const PyOwned former(std::exchange(_delegate, delegate));
}

template <typename... Values>
bool TextFieldTTF::isRefused(const char* method, const char* format, Values... values) {
    if (!_delegate || !getPythonObject()) return false;
    const PythonHold hold;
    const PyOwned delegate = PyOwned::share(_delegate);
    unsigned char refused = 0;
    CallPyObjectMethod(delegate.get(), method, "B", &refused, format, getPythonObject(), values...);
    return refused;
}

void TextFieldTTF::textExtra() {
    isRefused("OnTextExtra", "(O)");
}
bool TextFieldTTF::canAttachWithIME() {
    return !isRefused("OnAttachWithIME", "(O)");
}
bool TextFieldTTF::canDetachWithIME() {
    return !isRefused("OnDetachWithIME", "(O)");
}

void TextFieldTTF::tell(const char* method, const IMEKeyboardNotificationInfo& info) {
    const Rect &from = info.begin, &to = info.end;
    isRefused(method, "(O((ffff)(ffff)f))", from.origin.x, from.origin.y, from.size.width, from.size.height,
              to.origin.x, to.origin.y, to.size.width, to.size.height, info.duration);
}

void TextFieldTTF::keyPressed(int code) {
    if (!_delegate) return;
    const PythonHold hold;
    CallPyObjectMethod(PyOwned::share(_delegate).get(), "OnKeyPressed", "", nullptr, "(i)", code);
}

// --- The text ---

size_t TextFieldTTF::getCharCount() const {
    return countCharacters(_input);
}

void TextFieldTTF::setString(const std::string& text) {
    if (countCharacters(text) != getCharCount()) _cursor = countCharacters(text);
    _input = text;
    redraw();
}

void TextFieldTTF::setTextColor(const Color4B& color) {
    _inputColor = color;
    redraw();
}

void TextFieldTTF::setPlaceHolder(const std::string& text) {
    _placeholder = text;
    redraw();
}

void TextFieldTTF::setColorSpaceHolder(const Color4B& color) {
    _placeholderColor = color;
    redraw();
}

void TextFieldTTF::setSecureTextEntry(bool secure) {
    _secure = secure;
    redraw();
}

void TextFieldTTF::redraw() {
    // The sprite of the cursor's letter would go on blinking for whatever stands there next.
    if (_cursorEnabled) removeAllChildrenWithCleanup(false);
    std::string shown = _secure ? "" : _input;
    for (size_t dots = _secure ? getCharCount() : 0; dots > 0; --dots) shown += "•";
    // The letter behind a backspace takes no room.
    if (_cursorEnabled && _attached) shown.insert(offsetOf(shown, _cursor), {'\b', _cursorChar});
    Label::setTextColor(shown.empty() ? _placeholderColor : _inputColor);
    Label::setString(shown.empty() ? _placeholder : shown);
}

Vec2 TextFieldTTF::getCaretFoot() {
    const GLView* window = _director->getOpenGLView();
    return window ? window->toFrame(convertToWorldSpace({_contentSize.width, 0})) : Vec2();
}

// --- The cursor ---

void TextFieldTTF::setCursorEnabled(bool enabled) {
    if (getKind() != Kind::TrueType || _cursorEnabled == enabled) return;
    _cursorEnabled = enabled;
    _cursor = getCharCount();
    enabled ? scheduleUpdate() : unscheduleUpdate();
    removeAllChildrenWithCleanup(false);
    redraw();
}

void TextFieldTTF::setCursorPosition(size_t position) {
    if (position > getCharCount()) return;
    _cursor = position;
    _cursorTime = 2 * halfBlink;
    redraw();
}

void TextFieldTTF::setCursorChar(char letter) {
    _cursorChar = letter;
    redraw();
}

void TextFieldTTF::update(float dt) {
    if (!_cursorEnabled || !_attached) return;
    _cursorTime -= dt;
    if (_cursorTime < -halfBlink) _cursorTime = halfBlink;
    if (Sprite* cursor = getLetter(static_cast<int>(_cursor) + 1)) cursor->setOpacity(_cursorTime >= 0 ? 255 : 0);
}

// --- Typing ---

bool TextFieldTTF::attachWithIME() {
    const RefPtr<TextFieldTTF> kept = this;
    return IMEDelegate::attachWithIME();
}

bool TextFieldTTF::detachWithIME() {
    const RefPtr<TextFieldTTF> kept = this;
    return IMEDelegate::detachWithIME();
}

void TextFieldTTF::didAttachWithIME() {
    if (!std::exchange(_attached, true)) setCursorPosition(getCharCount());
}

void TextFieldTTF::didDetachWithIME() {
    _attached = false;
    redraw();
}

void TextFieldTTF::insertText(const char* text, size_t length) {
    if (isPendingDelete()) return;
    const RefPtr<TextFieldTTF> kept = this;
    const std::string typed(text, length);
    const std::string line = typed.substr(0, typed.find('\n'));
    if (!line.empty()) {
        if (isRefused("OnInsertText", "(Osi)", typed.c_str(), static_cast<int>(line.size()))) return;
        if (!_cursorEnabled) _cursor = getCharCount();
        _input.insert(offsetOf(_input, _cursor), line);
        setCursorPosition(_cursor + countCharacters(line));
    }
    if (line.size() < typed.size()) insertLineEnd();
}

void TextFieldTTF::insertLineEnd() {
    const bool isHeard = _delegate && getPythonObject();
    const bool staysAttached = isRefused("OnInsertText", "(Osi)", "\n", 1);
    if (isHeard && _supportsEnter) {
        _input += '\n';
        setCursorPosition(_cursor + (_cursor + 1 == getCharCount()));
    }
    if (!staysAttached) detachWithIME();
}

void TextFieldTTF::eraseCharacter(size_t position) {
    const size_t offset = offsetOf(_input, position);
    _input.erase(offset, offsetOf(_input, position + 1) - offset);
    setCursorPosition(std::min(position, getCharCount()));
}

void TextFieldTTF::deleteBackward() {
    if (isPendingDelete()) return;
    const RefPtr<TextFieldTTF> kept = this;
    if (getCharCount() == 0) {
        isRefused("OnDeleteBackwardNotify", "(O)");
        return;
    }
    const std::string last = _input.substr(offsetOf(_input, getCharCount() - 1));
    if (isRefused("OnDeleteBackward", "(Osi)", last.c_str(), static_cast<int>(last.size()))) return;
    // A lone character goes wherever the cursor is.
    const size_t behind = _cursorEnabled && getCharCount() > 1 ? _cursor : getCharCount();
    if (behind > 0) eraseCharacter(behind - 1);
}

void TextFieldTTF::controlKey(int keyCode) {
    if (!_cursorEnabled) return;
    constexpr int keypadHome = 36, keypadDelete = 46;
    const auto is = [keyCode](KeyCode key) { return keyCode == static_cast<int>(key); };
    if (is(KeyCode::ESCAPE)) detachWithIME();
    if (is(KeyCode::HOME) || keyCode == keypadHome) setCursorPosition(0);
    if (is(KeyCode::END)) setCursorPosition(getCharCount());
    if (is(KeyCode::LEFT_ARROW) && _cursor > 0) setCursorPosition(_cursor - 1);
    if (is(KeyCode::RIGHT_ARROW)) setCursorPosition(_cursor + 1);
    if (is(KeyCode::DELETE) || keyCode == keypadDelete) eraseCharacter(_cursor);
}

}  // namespace engine
