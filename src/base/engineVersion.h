#pragma once

namespace engine {

/// As scripts and crash reports name it.
inline constexpr const char* engineVersion = "3.10.115";

}  // namespace engine
