#pragma once

#include <string>

#include "support/Picture.h"

/// What a game shows on a display that no other program uses. The game's window lies alone on it.
class VirtualDisplay {
public:
    explicit VirtualDisplay(const std::string& name) : _name(name) {}

    Picture capture() const;
    /// What a window manager does when the player clicks the window's closing button.
    void pressCloseButton() const;

private:
    std::string _name;
};
