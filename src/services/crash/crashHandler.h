#pragma once

#include <string>

namespace engine {

/// A fatal signal stores a `CrashReport` at this path and gives up the shared memory; then the process dies of it.
/// Only the calling thread gets the spare stack that it takes to tell of a stack overflow.
void installCrashHandler(const std::string& reportPath);
void uninstallCrashHandler();

}  // namespace engine
