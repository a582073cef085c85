#pragma once

#include <memory>

namespace engine {

/// A window manager that dies leaves its mark on the display, and GLFW 3.3.8 aborts the program over it. This takes the
/// mark away if nobody stands behind it. Keep the connection that it returns until GLFW has its own: an X server may
/// start anew when its last program leaves, and let nobody in meanwhile.
std::shared_ptr<void> forgetDeadWindowManager();

}  // namespace engine
