#include "services/crash/CrashReport.h"

#include <backtrace.h>
#include <cxxabi.h>

#include <algorithm>
#include <cinttypes>
#include <cstdlib>

#include "base/ByteReader.h"
#include "base/StringUtils.h"
#include "services/crash/codeModules.h"

namespace engine {

std::optional<CrashReport> CrashReport::read(std::string_view bytes) {
    ByteReader reader(bytes);
    const auto text = [&reader] { return std::string(reader.text(reader.read<uint64_t>())); };
    if (text() != mark) return std::nullopt;
    const auto signal = std::ranges::find(fatalSignals, reader.read<int64_t>(), &FatalSignal::number);
    if (signal == std::end(fatalSignals)) return std::nullopt;

    CrashReport report{*signal, text(), text(), {}};
    while (reader.left() > 0) {
        Frame frame{reader.read<uint64_t>(), text(), text()};
        if (reader.ok()) report.frames.push_back(std::move(frame));
    }
    return report;
}

static std::string readable(const char* symbol) {
    char* plain = abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr);
    const std::string name = plain ? plain : symbol;
    std::free(plain);
    return name;
}

/// Empty when the module's symbols don't tell.
static std::string functionAt(uintptr_t address) {
    const auto ignoreError = [](void*, const char*, int) {};
    static backtrace_state* const symbols = backtrace_create_state(nullptr, false, ignoreError, nullptr);
    const auto keep = [](void* name, uintptr_t, const char* symbol, uintptr_t, uintptr_t) {
        if (symbol) *static_cast<std::string*>(name) = readable(symbol);
    };
    std::string name;
    if (symbols) backtrace_syminfo(symbols, address, keep, ignoreError, &name);
    return name;
}

static std::string lineOf(size_t number, const CrashReport::Frame& frame) {
    const std::string module = frame.module.empty() ? "?" : frame.module.substr(frame.module.rfind('/') + 1);
    const std::optional<uintptr_t> base = baseOfBuild(frame.buildId);
    const std::string function = base ? functionAt(*base + frame.offset) : "";
    return StringUtils::format("%-3zu %s + 0x%" PRIx64, number, module.c_str(), frame.offset) +
           (function.empty() ? "" : "  " + function) + "\n";
}

std::string CrashReport::toText() const {
    const auto entry = [](const std::string& key, const std::string& value) {
        return key + ":\t" + (value.empty() ? "unknown" : value) + "\n";
    };
    std::string text = entry("Engine Ver", engineVersion) + signal.name + "\n";
    for (size_t i = 0; i < frames.size(); ++i) text += lineOf(i, frames[i]);
    return text + entry("Net Codes", networkNote);
}

}  // namespace engine
