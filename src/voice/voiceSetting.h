#pragma once

#include <string>

namespace engine {

/// A key of the section "Default" of the game's loose file "ini/voice.ini", as it is now; empty when it is missing.
std::string voiceSetting(const char* key);

}  // namespace engine
