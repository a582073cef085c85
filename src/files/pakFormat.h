#pragma once

#include <cstdint>

namespace engine {

// A "PACK" archive: the header, the elements' stored bytes, and the index, sorted by id. Little-endian throughout.

struct PakHeader {
    char magic[4];  // "PACK"
    uint32_t count;
    uint32_t indexOffset;
    uint32_t dataOffset;
    uint32_t indexCrc;
    uint32_t saveTime;  // seconds since 1970
    uint32_t reserved[2];
};
static_assert(sizeof(PakHeader) == 32);

struct PakIndexEntry {
    static constexpr uint32_t PLAIN = 0;
    static constexpr uint32_t POSITION_CODED = 0x10000000;
    static constexpr uint32_t COMPRESSED = 0x20000000;

    uint32_t id;  // hashFileName of the element's path, never 0
    uint32_t offset;
    uint32_t size;    // decoded
    uint32_t stored;  // the stored size, and in the upper four bits how it is stored

    uint32_t storedSize() const { return stored & 0x07FFFFFF; }
    uint32_t kind() const { return stored & 0xF0000000; }
};
static_assert(sizeof(PakIndexEntry) == 16);

}  // namespace engine
