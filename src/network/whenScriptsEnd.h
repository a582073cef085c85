#pragma once

#include <functional>

namespace engine {

/// Runs the step at every restart of the scripts and at the game's end, before anybody waits for a worker.
void whenScriptsEnd(std::function<void()> step);

}  // namespace engine
