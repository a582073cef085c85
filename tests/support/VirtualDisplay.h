#pragma once

#include <memory>
#include <string>

#include "support/Picture.h"

/// What a game shows on a display that no other program uses. The game's window lies alone on it.
class VirtualDisplay {
public:
    /// Without a name, the test's own.
    explicit VirtualDisplay(const std::string& name) : _name(name) {}

    ::Picture capture() const;  // Some tests also see the one of the engine.
    /// What a window manager does when the player clicks the window's closing button.
    void pressCloseButton() const;
    /// What happens when the player drags its edge, or a window manager wants it so.
    void resizeWindow(int width, int height) const;
    /// Leaves the mark of a window manager that has died.
    void markDeadWindowManager() const;
    /// Whether a program has the selection of this name. An input method has one as long as it runs.
    bool isSelectionOwned(const std::string& selection) const;
    /// Like a program that has the clipboard's text and doesn't answer, until the result goes.
    std::shared_ptr<void> takeClipboardAndHang() const;

private:
    std::string _name;
};
