#pragma once

#include <string>

namespace engine {

/// Shows a message to the player while the game goes on, after those still open. Before the game has its window there
/// is nothing to go on with: the process ends once the message is read, with a status that tells of the failure.
void MessageBox(const std::string& message, const std::string& title);

}  // namespace engine
