#pragma once

#include <cstddef>
#include <string>

#include "math/Rect.h"

namespace engine {

/// Where an on-screen keyboard comes from and goes to, and how long it takes, in seconds.
struct IMEKeyboardNotificationInfo {
    Rect begin;
    Rect end;
    float duration = 0;
};

/// Something that can receive typed text: registered with the IMEDispatcher for life, and given text while attached.
class IMEDelegate {
public:
    IMEDelegate();
    virtual ~IMEDelegate();
    IMEDelegate(const IMEDelegate&) = delete;
    IMEDelegate& operator=(const IMEDelegate&) = delete;

    /// Asks for the typed text; the one who has it may refuse.
    virtual bool attachWithIME();
    virtual bool detachWithIME();
    bool isAttachedWithIME() const;

    virtual bool canAttachWithIME() { return false; }
    virtual void didAttachWithIME() {}
    virtual bool canDetachWithIME() { return false; }
    virtual void didDetachWithIME() {}

    /// UTF-8, `length` in bytes.
    virtual void insertText(const char* /*text*/, size_t /*length*/) {}
    virtual void deleteBackward() {}
    virtual void controlKey(int /*keyCode*/) {}
    /// A virtual-key number: tab 9, enter 13, arrows 37 to 40, F1 to F12 112 to 123; escape is 6.
    virtual void keyPressed(int /*code*/) {}
    virtual std::string getContentText() { return {}; }
    /// Below the next letter, in frame points from the window's top left corner.
    virtual Vec2 getCaretFoot() { return {}; }

    virtual void keyboardWillShow(IMEKeyboardNotificationInfo& /*info*/) {}
    virtual void keyboardDidShow(IMEKeyboardNotificationInfo& /*info*/) {}
    virtual void keyboardWillHide(IMEKeyboardNotificationInfo& /*info*/) {}
    virtual void keyboardDidHide(IMEKeyboardNotificationInfo& /*info*/) {}
};

}  // namespace engine
