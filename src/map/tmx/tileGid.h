#pragma once

#include <cstdint>

/// A tile's GID: which picture of the tilesets it shows, 0 for none, and in the top three bits how that is mirrored.
namespace engine::TileGid {

inline constexpr uint32_t FLIPPED_HORIZONTALLY = 0x80000000;
inline constexpr uint32_t FLIPPED_VERTICALLY = 0x40000000;
inline constexpr uint32_t FLIPPED_DIAGONALLY = 0x20000000;
inline constexpr uint32_t ID_BITS = 0x1FFFFFFF;

}  // namespace engine::TileGid
