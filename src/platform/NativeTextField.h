#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <vector>

#include "base/Ref.h"
#include "math/Color.h"
#include "math/Rect.h"
#include "platform/TextEditor.h"
#include "platform/WindowOverlay.h"

namespace engine {

class CCEditDelegate;
class TextLayout;

/// A text field over the game's window, in the machine's fonts. Its owner places it, shows it and hears of the player's
/// edits. The typed text may be a password: it goes to the owner and to nobody else, no log either.
class NativeTextField : public Ref {
public:
    ~NativeTextField() override;
    /// Takes the field out of the window for good.
    void removeFromSuperview();

    bool isMultiline() const { return _multiline; }
    // Hidden at first. Hiding a field ends its editing without a report.
    bool isHidden() const { return _hidden; }
    void setHidden(bool hidden);

    /// In points from the window's bottom-left corner.
    void setFrame(const Rect& frame);
    const Rect& getFrame() const { return _frame; }
    /// A font's name or file; the size is in points.
    void setFont(const std::string& name, float size);
    const std::string& getFont() const { return _fontName; }
    void setTextColor(const Color4B& color);
    void setBackgroundColor(const Color4B& color);
    /// 0 left, 1 centre, 2 right.
    void setAlignment(int alignment);

    void setString(const std::string& text);
    std::string getString() const;
    /// In characters.
    TextEditor::Range getRange() const { return _editor.getSelection(); }
    void setRange(const TextEditor::Range& range);

    /// The longest text, in UTF-16 units; 0 or less for any.
    void setLimit(int limit) { _limit = limit; }
    int getLimit() const { return _limit; }
    /// The owner checks each change itself: the field doesn't cut the text.
    void setRealTimeCheck(bool check) { _realTimeCheck = check; }
    bool getRealTimeCheck() const { return _realTimeCheck; }

    /// Weak; the owner takes itself away again with null.
    void setEditDelegate(CCEditDelegate* owner) { _owner = owner; }
    CCEditDelegate* getEditDelegate() const { return _owner; }
    bool isBoundWith(const CCEditDelegate* owner) const { return _owner == owner; }

    /// The player's keys go here from now on, until another field takes them, the player clicks elsewhere, or
    /// TextFieldOverlay::endEditing().
    void becomeFirstResponder();
    /// Below the caret, in frame points from the window's top left corner.
    Vec2 getCaretFoot();
    bool isFirstResponder() const;

protected:
    explicit NativeTextField(bool multiline);
    /// Dots in place of the letters.
    void setSecure(bool secure);
    bool isSecure() const { return _secure; }

private:
    friend class TextFieldOverlay;
    using Clock = std::chrono::steady_clock;

    /// The field's own area as premultiplied BGRA pixels.
    struct Picture {
        std::vector<unsigned char> pixels;
        int width = 0;
        int height = 0;
    };

    // For the overlay. Points are in the window, from its top-left corner.
    Rect getArea() const;
    void press(Vec2 point);
    void drag(Vec2 point);
    void scroll(float lines);
    /// False for a key that is the game's all the same.
    bool pressKey(const WindowOverlay::Key& key);
    void type(const std::string& text);
    void didBecomeFirstResponder();
    void didEndEditing(bool byReturn);
    const Picture& getPicture(float pixelsPerPoint);

    void pressShortcut(char letter);
    void moveByLine(KeyCode key, bool extend);
    void textDidChange();
    void caretDidMove();
    void redraw();

    TextLayout& layout();
    /// What stands on the screen in place of the text, and where in it a character begins.
    std::string shownText() const;
    int shownOffset(size_t position) const;
    size_t positionAt(Vec2 point);
    Size getTextRoom() const;
    /// The layout's corner in the field.
    Vec2 getTextOrigin();
    bool isCaretLit() const;
    void paint(float pixelsPerPoint);

    TextEditor _editor;
    const bool _multiline;
    bool _secure = false;
    bool _hidden = true;
    bool _realTimeCheck = false;
    int _limit = -1;
    CCEditDelegate* _owner = nullptr;

    Rect _frame{0, 0, 32, 32};
    std::string _fontName;
    float _fontSize = 13;
    Color4B _textColor = Color4B::BLACK;
    Color4B _backgroundColor;
    int _alignment = 0;

    std::unique_ptr<TextLayout> _layout;
    Vec2 _scrolled;
    Clock::time_point _caretMoved;
    Clock::time_point _lastPress;

    Picture _picture;
    float _picturePixelsPerPoint = 0;
    bool _pictureHasCaret = false;
};

}  // namespace engine
