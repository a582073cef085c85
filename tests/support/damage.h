#pragma once

#include <functional>
#include <string>

/// Reads the bytes whole, which must succeed, then cut off, with wrong bytes, with extreme numbers and with pieces out
/// of place. What that gives doesn't matter, only that it comes back; the sanitizers watch the rest. DAMAGE_ROUNDS in
/// the environment asks for a longer run.
void damage(const std::string& intact, const std::function<bool(const std::string& bytes)>& read);
