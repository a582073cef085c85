#pragma once

#include "platform/NativeTextField.h"

namespace engine {

/// A native text field of several lines.
class UIEditView : public NativeTextField {
public:
    static UIEditView* createInstance() {
        auto* field = new UIEditView;
        field->setBackgroundColor(Color4B::WHITE);
        field->autorelease();
        return field;
    }

private:
    UIEditView() : NativeTextField(true) {}
};

}  // namespace engine
