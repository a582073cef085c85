#pragma once

namespace engine {

/// From here on a crash leaves a report in the caches folder, and a peer that hangs up doesn't end the game. What an
/// earlier run left becomes "EngineLog.crash" in the resource folder.
void installCrashReporter();
/// SIGPIPE stays ignored: the scripts may still say goodbye to a server that is gone.
void uninstallCrashReporter();

}  // namespace engine
