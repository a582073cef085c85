#include "platform/NativeTextField.h"

#include <algorithm>
#include <cmath>

#include "platform/CCEditDelegate.h"
#include "platform/GLView.h"
#include "platform/TextFieldOverlay.h"
#include "platform/pango/TextLayout.h"

namespace engine {

using namespace std::chrono_literals;

static constexpr auto blinkTime = 500ms;
static constexpr auto doubleClickTime = 400ms;
static constexpr Color4B selectionColor(179, 215, 255, 255);
static const std::string dot = "●";

static TextFieldOverlay& overlay() {
    return TextFieldOverlay::getInstance();
}

NativeTextField::NativeTextField(bool multiline) : _editor(multiline), _multiline(multiline) {
    overlay().add(this);
}

NativeTextField::~NativeTextField() {
    removeFromSuperview();
}

void NativeTextField::removeFromSuperview() {
    overlay().remove(this);
}

// Looks

void NativeTextField::redraw() {
    _layout.reset();
    _picture = {};
}

void NativeTextField::setHidden(bool hidden) {
    _hidden = hidden;
    _scrolled = {};
    if (hidden) overlay().forget(this);
}

void NativeTextField::setFrame(const Rect& frame) {
    if (_frame.equals(frame)) return;
    _frame = frame;
    redraw();
}

void NativeTextField::setFont(const std::string& name, float size) {
    if (_fontName == name && _fontSize == size) return;
    _fontName = name;
    _fontSize = size;
    redraw();
}

void NativeTextField::setTextColor(const Color4B& color) {
    _textColor = color;
    redraw();
}

void NativeTextField::setBackgroundColor(const Color4B& color) {
    _backgroundColor = color;
    redraw();
}

void NativeTextField::setAlignment(int alignment) {
    _alignment = alignment;
    redraw();
}

void NativeTextField::setSecure(bool secure) {
    _secure = secure;
    redraw();
}

// Text

void NativeTextField::setString(const std::string& text) {
    _editor.setString(text);
    _scrolled = {};
    caretDidMove();
}

std::string NativeTextField::getString() const {
    // Input methods put these thin spaces between syllables that aren't settled yet.
    static const std::string separator = "\u2006";
    std::string text = _editor.getString();
    for (size_t at = 0; (at = text.find(separator, at)) != text.npos;) text.erase(at, separator.size());
    return text;
}

void NativeTextField::setRange(const TextEditor::Range& range) {
    _editor.select(range.location, range.location + range.length);
    caretDidMove();
}

void NativeTextField::textDidChange() {
    if (_limit > 0 && !_realTimeCheck) _editor.limitTo(_limit);
    caretDidMove();
    if (_owner) _owner->onEditChanged();
}

void NativeTextField::caretDidMove() {
    redraw();
    _caretMoved = Clock::now();
    if (!isFirstResponder()) return;
    const Rect caret = layout().getCaret(shownOffset(_editor.getCaret()));
    const Size room = getTextRoom();
    const Size text = layout().getSize();
    const auto follow = [](float scrolled, float begin, float end, float room, float whole) {
        scrolled = std::clamp(scrolled, end - room, std::max(begin, end - room));
        return std::clamp(scrolled, 0.0f, std::max(whole - room, 0.0f));
    };
    _scrolled.x =
        _multiline ? 0 : follow(_scrolled.x, caret.getMinX(), caret.getMinX() + 1, room.width, text.width + 1);
    _scrolled.y = _multiline ? follow(_scrolled.y, caret.getMinY(), caret.getMaxY(), room.height, text.height) : 0;
}

// Focus

void NativeTextField::becomeFirstResponder() {
    overlay().focus(this);
}

bool NativeTextField::isFirstResponder() const {
    return overlay().getFocused() == this;
}

void NativeTextField::didBecomeFirstResponder() {
    redraw();
    // Until now the end of a long line was shown: it stays where it is, so that a click meets the letter it aims at.
    if (!_multiline) _scrolled.x = std::max(layout().getSize().width + 1 - getTextRoom().width, 0.0f);
}

void NativeTextField::didEndEditing(bool byReturn) {
    redraw();
    if (!_multiline) _scrolled = {};
    // The owner may go in the first call.
    if (byReturn && _owner) _owner->onEditReturn();
    if (_owner) _owner->onEditDetach(1);
}

// Mouse and keys

Rect NativeTextField::getArea() const {
    const GLView* view = overlay().getView();
    const float height = view ? view->getFrameSize().height : 0;
    return {_frame.origin.x, height - _frame.getMaxY(), _frame.size.width, _frame.size.height};
}

Vec2 NativeTextField::getCaretFoot() {
    const Rect caret = layout().getCaret(shownOffset(_editor.getCaret()));
    return getArea().origin + getTextOrigin() + Vec2(caret.getMinX(), caret.getMaxY());
}

size_t NativeTextField::positionAt(Vec2 point) {
    const int offset = layout().getIndex(point - getArea().origin - getTextOrigin());
    return _secure ? offset / dot.size() : _editor.getPosition(offset);
}

void NativeTextField::press(Vec2 point) {
    const Clock::time_point now = Clock::now();
    const bool twice = now - _lastPress < doubleClickTime;
    _lastPress = now;
    if (!twice) {
        _editor.moveTo(positionAt(point), false);
    } else if (_secure) {
        _editor.select(0, _editor.getLength());
    } else {
        _editor.selectWord(positionAt(point));
    }
    caretDidMove();
}

void NativeTextField::drag(Vec2 point) {
    _editor.moveTo(positionAt(point), true);
    caretDidMove();
}

void NativeTextField::scroll(float lines) {
    const float hidden = std::max(layout().getSize().height - getTextRoom().height, 0.0f);
    _scrolled.y = std::clamp(_scrolled.y + lines * _fontSize * 2, 0.0f, _multiline ? hidden : 0);
    _picture = {};
}

void NativeTextField::type(const std::string& text) {
    _editor.insert(text);
    textDidChange();
}

bool NativeTextField::pressKey(const WindowOverlay::Key& key) {
    using Direction = TextEditor::Direction;
    const auto step = key.control ? TextEditor::Step::Word : TextEditor::Step::Character;
    switch (key.code) {
        case KeyCode::ESCAPE:
            return false;
        case KeyCode::LEFT_ARROW:
        case KeyCode::RIGHT_ARROW:
            _editor.move(key.code == KeyCode::LEFT_ARROW ? Direction::Back : Direction::Forward, step, key.shift);
            caretDidMove();
            return true;
        case KeyCode::HOME:
        case KeyCode::END:
        case KeyCode::UP_ARROW:
        case KeyCode::DOWN_ARROW:
            moveByLine(key.code, key.shift);
            return true;
        case KeyCode::BACKSPACE:
        case KeyCode::DELETE:
            if (_editor.erase(key.code == KeyCode::BACKSPACE ? Direction::Back : Direction::Forward, step)) {
                textDidChange();
            }
            return true;
        case KeyCode::ENTER:
        case KeyCode::KP_ENTER:
            if (_multiline) {
                type("\n");
            } else {
                overlay().endEditing(true);
            }
            return true;
        case KeyCode::TAB:
            if (_multiline) {
                type("\t");
            } else {
                overlay().endEditing();
            }
            return true;
        default:
            if (key.control) pressShortcut(key.letter);
            return key.code < KeyCode::F1 || key.code > KeyCode::F12;
    }
}

void NativeTextField::pressShortcut(char letter) {
    GLView* view = overlay().getView();
    if (letter == 'A') {
        _editor.select(0, _editor.getLength());
        caretDidMove();
    } else if (letter == 'V') {
        type(view->getClipboardText());
    } else if ((letter == 'C' || letter == 'X') && !_secure && _editor.getSelection().length > 0) {
        // A password never leaves its field this way.
        view->setClipboardText(_editor.getSelectedText());
        if (letter == 'X') type("");
    }
}

void NativeTextField::moveByLine(KeyCode key, bool extend) {
    const Rect caret = layout().getCaret(shownOffset(_editor.getCaret()));
    const bool back = key == KeyCode::UP_ARROW || key == KeyCode::HOME;
    const bool sameLine = key == KeyCode::HOME || key == KeyCode::END;
    const float x = !sameLine ? caret.getMinX() : back ? -1e5f : 1e5f;
    const float y = caret.getMidY() + (sameLine ? 0 : back ? -caret.size.height : caret.size.height);

    size_t position = back ? 0 : _editor.getLength();
    // Past the first or last line, the text's own end is meant.
    if (y > 0 && y < layout().getSize().height) position = positionAt(Vec2(x, y) + getArea().origin + getTextOrigin());
    // The end of a wrapped line is also the start of the next, where the caret would stand.
    if (key == KeyCode::END && layout().getCaret(shownOffset(position)).getMinY() > caret.getMinY()) --position;
    _editor.moveTo(position, extend);
    caretDidMove();
}

// Drawing

std::string NativeTextField::shownText() const {
    if (!_secure) return _editor.getString();
    std::string dots;
    for (size_t i = 0; i < _editor.getLength(); ++i) dots += dot;
    return dots;
}

int NativeTextField::shownOffset(size_t position) const {
    return static_cast<int>(_secure ? position * dot.size() : _editor.getOffset(position));
}

/// A single line keeps a little distance from the sides.
static float sideSpace(bool multiline) {
    return multiline ? 0 : 2;
}

Size NativeTextField::getTextRoom() const {
    return {std::max(_frame.size.width - 2 * sideSpace(_multiline), 1.0f), _frame.size.height};
}

TextLayout& NativeTextField::layout() {
    if (_layout) return *_layout;
    _layout = std::make_unique<TextLayout>(shownText(), _fontName, _fontSize);
    const float width = getTextRoom().width;
    if (_multiline) {
        _layout->setWidth(width);
        _layout->setAlignment(_alignment == 1   ? PANGO_ALIGN_CENTER
                              : _alignment == 2 ? PANGO_ALIGN_RIGHT
                                                : PANGO_ALIGN_LEFT);
    } else if (!isFirstResponder() && _layout->getSize().width > width) {
        _layout->truncateHead(width);
    }
    const TextEditor::Range selection = _editor.getSelection();
    if (isFirstResponder() && selection.length > 0) {
        _layout->mark(shownOffset(selection.location), shownOffset(selection.location + selection.length),
                      selectionColor);
    }
    return *_layout;
}

Vec2 NativeTextField::getTextOrigin() {
    const float free = getTextRoom().width - layout().getSize().width;
    if (_multiline || free <= 0) return Vec2(sideSpace(_multiline), 0) - _scrolled;
    return {sideSpace(_multiline) + (_alignment == 1 ? free / 2 : _alignment == 2 ? free : 0), 0};
}

bool NativeTextField::isCaretLit() const {
    return isFirstResponder() && (Clock::now() - _caretMoved) / blinkTime % 2 == 0;
}

const NativeTextField::Picture& NativeTextField::getPicture(float pixelsPerPoint) {
    if (_picture.pixels.empty() || _picturePixelsPerPoint != pixelsPerPoint || _pictureHasCaret != isCaretLit()) {
        paint(pixelsPerPoint);
    }
    return _picture;
}

void NativeTextField::paint(float pixelsPerPoint) {
    _picturePixelsPerPoint = pixelsPerPoint;
    _pictureHasCaret = isCaretLit();
    const auto pixels = [pixelsPerPoint](float points) {
        return std::clamp(static_cast<int>(std::lround(points * pixelsPerPoint)), 1, 16384);
    };
    _picture.width = pixels(_frame.size.width);
    _picture.height = pixels(_frame.size.height);
    _picture.pixels.assign(static_cast<size_t>(_picture.width) * _picture.height * 4, 0);

    cairo_surface_t* surface = cairo_image_surface_create_for_data(_picture.pixels.data(), CAIRO_FORMAT_ARGB32,
                                                                   _picture.width, _picture.height, _picture.width * 4);
    cairo_t* target = cairo_create(surface);
    cairo_scale(target, pixelsPerPoint, pixelsPerPoint);
    const auto fill = [target](const Rect& area, const Color4B& color) {
        cairo_set_source_rgba(target, color.r / 255.0, color.g / 255.0, color.b / 255.0, color.a / 255.0);
        cairo_rectangle(target, area.origin.x, area.origin.y, area.size.width, area.size.height);
        cairo_fill(target);
    };
    fill({{}, _frame.size}, _backgroundColor);
    const Vec2 origin = getTextOrigin();
    layout().fill(target, origin, _textColor);
    if (_pictureHasCaret) {
        const Rect caret = layout().getCaret(shownOffset(_editor.getCaret()));
        fill({std::floor(origin.x + caret.origin.x), origin.y + caret.origin.y, 1, caret.size.height}, _textColor);
    }
    const float room = getTextRoom().height;
    const float whole = layout().getSize().height;
    if (_multiline && whole > room) {
        // A bar at the side shows which part of the text this is.
        const Color4B shade(_textColor.r, _textColor.g, _textColor.b, 96);
        fill({_frame.size.width - 5, _scrolled.y / whole * room, 4, room / whole * room}, shade);
    }
    cairo_destroy(target);
    cairo_surface_destroy(surface);
}

}  // namespace engine
