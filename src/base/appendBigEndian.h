#pragma once

#include <cstdint>
#include <string>

namespace engine {

/// Adds the lowest `width` bytes of the number, the highest of them first. ByteReader reads them back.
inline void appendBigEndian(std::string& bytes, uint64_t value, size_t width) {
    while (width-- > 0) bytes += static_cast<char>(value >> 8 * width);
}

}  // namespace engine
