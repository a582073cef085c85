#pragma once

#include <span>
#include <string_view>

namespace engine {

class CServerCommand;

/// What the game link was handling, for a crash report: "GetNetworkDump" when nothing. Writes as much as fits, with a
/// closing zero, and returns the length. It neither allocates nor locks, so a signal handler may call it.
size_t GetNetworkDump(std::span<char> buffer);

/// For its scope, the dump tells of this command or, while there is none, of these bytes.
class HandledTraffic {
public:
    HandledTraffic(const CServerCommand& command, const std::string_view& rawBody);
    ~HandledTraffic();
    HandledTraffic(const HandledTraffic&) = delete;
    HandledTraffic& operator=(const HandledTraffic&) = delete;

    const CServerCommand& command;
    const std::string_view& rawBody;

private:
    const HandledTraffic* const _outer;
};

}  // namespace engine
