#pragma once

#include "platform/IMEDelegate.h"
#include "text/Label.h"

namespace engine {

/// A label that takes typed text while it is attached to the IMEDispatcher, and asks a script's delegate before each
/// step. With a TrueType file it has a blinking cursor. Positions count characters.
class TextFieldTTF : public Label, public IMEDelegate {
public:
    /// The font is a file, or else the name of one of the machine's.
    static TextFieldTTF* create(const std::string& placeholder, const std::string& font, float fontSize);
    static TextFieldTTF* create(const std::string& placeholder, const Size& dimensions, int alignment,
                                const std::string& font, float fontSize);
    ~TextFieldTTF() override;
    /// Any object, which is kept alive.
    void setDelegate(PyObject* delegate);

    // --- The text ---
    void setString(const std::string& text) override;
    const std::string& getString() const override { return _input; }
    size_t getCharCount() const;
    void setTextColor(const Color4B& color) override;
    /// Shown while there is no text.
    void setPlaceHolder(const std::string& text);
    const std::string& getPlaceHolder() const { return _placeholder; }
    void setColorSpaceHolder(const Color4B& color);
    const Color4B& getColorSpaceHolder() const { return _placeholderColor; }
    void setSecureTextEntry(bool secure);
    bool isSecureTextEntry() const { return _secure; }
    /// Does a typed line end stay in the text? Only for a field with a delegate.
    void setSupportEnterChar(bool support) { _supportsEnter = support; }
    bool getSupportEnterChar() const { return _supportsEnter; }

    // --- The cursor ---
    void setCursorEnabled(bool enabled);
    void setCursorPosition(size_t position);
    void setCursorChar(char letter);
    void update(float dt) override;

    // --- Typing ---
    bool attachWithIME() override;
    bool detachWithIME() override;
    void insertText(const char* text, size_t length) override;
    void deleteBackward() override;
    void controlKey(int keyCode) override;
    void keyPressed(int code) override;
    void textExtra();
    std::string getContentText() override { return _input; }
    Vec2 getCaretFoot() override;

private:
    bool canAttachWithIME() override;
    bool canDetachWithIME() override;
    void didAttachWithIME() override;
    void didDetachWithIME() override;
    void keyboardWillShow(IMEKeyboardNotificationInfo& info) override { tell("OnKeyboardWillShow", info); }
    void keyboardDidShow(IMEKeyboardNotificationInfo& info) override { tell("OnKeyboardDidShow", info); }
    void keyboardWillHide(IMEKeyboardNotificationInfo& info) override { tell("OnKeyboardWillHide", info); }
    void keyboardDidHide(IMEKeyboardNotificationInfo& info) override { tell("OnKeyboardDidHide", info); }

    /// Calls the delegate's method with the field's wrapper and the values. False when there is nobody to ask.
    template <typename... Values>
    bool isRefused(const char* method, const char* format, Values... values);
    void tell(const char* method, const IMEKeyboardNotificationInfo& info);
    void insertLineEnd();
    void eraseCharacter(size_t position);
    void redraw();

    std::string _input;
    std::string _placeholder;
    Color4B _inputColor = Color4B::WHITE;
    Color4B _placeholderColor{127, 127, 127, 255};
    bool _secure = false;
    bool _supportsEnter = false;
    bool _attached = false;
    bool _cursorEnabled = false;
    char _cursorChar = '|';
    size_t _cursor = 0;
    float _cursorTime = 0;  // It shows while this isn't negative.
    PyObject* _delegate = nullptr;
};

}  // namespace engine
