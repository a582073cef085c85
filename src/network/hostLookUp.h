#pragma once

#include <string>

#include "script/ScriptCallback.h"

namespace engine {

/// The host's first address in numbers; empty for an unknown name. It waits for the resolver.
std::string GetIP(const std::string& host);
/// The same on a thread of its own; the callback gets the text on the main thread.
void GetHostByNameThread(const std::string& host, ScriptCallback callback);

}  // namespace engine
