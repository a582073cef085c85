#pragma once

namespace engine {

class Console;

void addConsoleCommands(Console& console);

}  // namespace engine
