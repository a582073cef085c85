#pragma once

#include <string>

/// The clipboard, with care for two faults of GLFW 3.3.8: it waits for ever when the program that has the text hangs,
/// and it passes any text on in one piece, for which the X server ends a program if the piece is too large.
namespace engine::clipboard {

/// Empty when there is no text, or when nobody answers for half a second.
std::string read();
/// A text that is too large is refused with a line in the log.
void write(const std::string& text);

}  // namespace engine::clipboard
