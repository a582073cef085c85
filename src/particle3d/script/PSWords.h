#pragma once

#include <array>
#include <string_view>

namespace engine {

/// What scripts call the values of an enumeration, in their order. An enumeration that scripts can set has a function
/// `wordsOf` beside it.
using PSWords = std::array<std::string_view, 9>;

}  // namespace engine
