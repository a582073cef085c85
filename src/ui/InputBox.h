#pragma once

#include "base/autoreleased.h"
#include "scene/Node.h"

namespace engine {

/// The bar of editors and buttons above a hand device's keyboard. A desktop has none: this is a node that hears one
/// touch.
class InputBox : public Node {
public:
    static InputBox* create() { return autoreleased(new InputBox); }

    void hideKeyboard() { setTouchEnabled(false); }
    bool onTouchBegan(Touch* touch, Event* event) override {
        const bool claimed = Node::onTouchBegan(touch, event);
        hideKeyboard();
        return claimed;
    }
};

}  // namespace engine
