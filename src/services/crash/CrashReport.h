#pragma once

#include <csignal>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct FatalSignal {
    int number;
    const char* name;
};
inline constexpr FatalSignal fatalSignals[] = {
    {SIGSEGV, "SIGSEGV"}, {SIGBUS, "SIGBUS"}, {SIGILL, "SIGILL"}, {SIGFPE, "SIGFPE"}, {SIGABRT, "SIGABRT"},
};

/// What a dying process left for its next start. Stored are the mark and then the fields in this order: numbers in 64
/// bits, texts behind their length, and frames up to wherever the file ends.
struct CrashReport {
    struct Frame {
        /// From the module's base.
        uint64_t offset = 0;
        std::string module;
        std::string buildId;
    };
    static constexpr std::string_view mark = "crash report 1";

    FatalSignal signal{};
    std::string engineVersion;
    std::string networkNote;
    /// The innermost first.
    std::vector<Frame> frames;

    /// Nothing for bytes that are no report.
    static std::optional<CrashReport> read(std::string_view bytes);
    /// For people. Frames are named where this process has the same build of their module.
    std::string toText() const;
};

}  // namespace engine
