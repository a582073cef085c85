#pragma once

#include "math/Vec2.h"
#include "platform/KeyCode.h"

namespace engine {

/// Something that lies over the game and is offered the player's input before it, such as a text field of the
/// machine's own. Points are frame points from the window's top-left corner.
class WindowOverlay {
public:
    struct Key {
        KeyCode code = KeyCode::NONE;
        bool repeated = false;
        bool shift = false;
        bool control = false;
        bool alt = false;
        /// A capital from A to Z, as on the player's own keyboard, or 0.
        char letter = 0;
    };

    virtual ~WindowOverlay() = default;

    /// The player's own cursor shows here, whatever the game does with it elsewhere.
    virtual bool contains(Vec2 point) const = 0;

    /// Each answers whether the input was its own; the game doesn't see it then.
    virtual bool onMouseButton(int button, bool pressed, Vec2 point) = 0;
    virtual bool onMouseMove(Vec2 point) = 0;
    virtual bool onMouseScroll(Vec2 offset, Vec2 point) = 0;
    virtual bool onKeyPressed(const Key& key) = 0;
    virtual bool onCharacter(char32_t character) = 0;

    /// Called just before the buffers swap, over the finished frame. Leaves the GL state as it found it.
    virtual void draw() = 0;
};

}  // namespace engine
