#pragma once

#include <array>
#include <cstdint>

namespace engine {

/// How a value that scripts see as a row of numbers is split into them: points, sizes, colours.
template <typename T>
struct ScriptValueParts;

template <typename T>
concept HasParts = requires { ScriptValueParts<T>::count; };

}  // namespace engine
