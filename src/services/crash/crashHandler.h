#pragma once

#include <string>

namespace engine {

/// A fatal signal stores a `CrashReport` at this path and gives up the shared memory; then the process dies of it.
/// A stack overflow is told of on the calling thread, and on any other that has a `SpareStack`.
void installCrashHandler(const std::string& reportPath);
void uninstallCrashHandler();

}  // namespace engine
