#pragma once

#include <span>

namespace engine {

struct ScriptType;

/// The script types of this folder.
std::span<ScriptType* const> sceneTypes();

}  // namespace engine
