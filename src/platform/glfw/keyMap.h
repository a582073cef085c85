#pragma once

#include "platform/KeyCode.h"

namespace engine {

/// The engine's code for a GLFW key; NONE for keys the engine doesn't know.
KeyCode keyCodeOfGlfwKey(int key);

}  // namespace engine
