#pragma once

#include "base/autoreleased.h"
#include "platform/NativeTextField.h"

namespace engine {

/// A native text field of one line, for plain text or a password. Return ends its editing.
class UIEdit : public NativeTextField {
public:
    static UIEdit* createInstance() { return autoreleased(new UIEdit); }

    void setStringValue(const std::string& text) { setString(text); }
    /// The text, the place and the player's keys stay as they are.
    void setUseSecret(bool secret) { setSecure(secret); }
    bool getUseSecret() const { return isSecure(); }

private:
    UIEdit() : NativeTextField(false) {}
};

}  // namespace engine
