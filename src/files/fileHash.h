#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

/// The number that stands for a resource's path in archives and in the names of enciphered files. Case, the kind of
/// slash, repeated slashes and a leading "./" or "/" make no difference.
uint32_t hashFileName(const std::string& path);
/// Where an enciphered resource lies below a search path: "398/9646898.qze" for "abc".
std::string hashedFileName(const std::string& path);

// The same hash over a text or bytes as they are.
uint32_t hashString(std::string_view text);
uint32_t hashStringNoCase(std::string_view text);
uint32_t hashBuffer(const void* bytes, int length);

}  // namespace engine
