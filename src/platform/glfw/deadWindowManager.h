#pragma once

namespace engine {

/// A window manager that dies leaves its mark on the display, and GLFW 3.3.8 aborts the program over it. This takes the
/// mark away if nobody stands behind it.
void forgetDeadWindowManager();

}  // namespace engine
