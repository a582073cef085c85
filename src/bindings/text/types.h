#pragma once

#include <span>

namespace engine {

struct ScriptType;

/// The script types of this folder that belong to "C_object".
std::span<ScriptType* const> textTypes();

}  // namespace engine
