#pragma once

#include <string_view>

#include "armature/files/LoadContext.h"

namespace engine::armature {

// Each is false for bytes that aren't a sound file of its format. The context then holds nothing, but for what a
// compact stream had whole before its end.

bool parseJson(std::string_view text, LoadContext& context);
bool parseXml(std::string_view text, LoadContext& context);
bool parseCsb(std::string_view bytes, LoadContext& context);
bool parseC2b(std::string_view bytes, LoadContext& context);

}  // namespace engine::armature
