#pragma once

#include <optional>
#include <string>
#include <vector>

#include "network/link/CServerCommand.h"

// Files of received commands, to be played again. Their layout is in docs/protocol.md.

namespace engine {

struct Recording {
    uint32_t version = 0;  ///< The scripts' own.
    std::vector<CServerCommand> commands;
};

bool createRecordFile(const std::string& path, uint32_t version);
/// Opens and closes the file, so that a crash loses no earlier command.
void appendToRecordFile(const std::string& path, const CServerCommand& command);
/// Nothing for a file that is damaged anywhere.
std::optional<Recording> readRecording(std::string_view bytes);

}  // namespace engine
