#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

/// The program or one of its libraries, as it lies in this process.
struct CodeModule {
    /// What was added to the addresses in its file.
    uintptr_t base = 0;
    std::string_view path;
    /// Bytes that tell one build from another; empty when it has none.
    std::string_view buildId;
};

/// An empty one for an address outside them all. A signal handler may ask.
CodeModule moduleAt(uintptr_t address);
/// The base of the module of that build, if this process has it.
std::optional<uintptr_t> baseOfBuild(std::string_view buildId);

}  // namespace engine
