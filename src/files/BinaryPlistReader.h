#pragma once

#include <string_view>

#include "base/ByteReader.h"
#include "base/Value.h"

namespace engine {

/// Reads binary property lists: numbered objects that refer to each other, a table of their places, and a trailer.
///
/// Objects may be shared, so a few bytes can describe a list without end, or one that fills the memory. Reading stops
/// where it nests too deep or has grown out of proportion to the file.
class BinaryPlistReader {
public:
    static bool accepts(std::string_view bytes) { return bytes.substr(0, 6) == "bplist"; }

    explicit BinaryPlistReader(std::string_view bytes) : _bytes(bytes), _budget(1 << 20 | bytes.size() * 256) {}
    /// NONE when the list is damaged.
    Value read();

private:
    Value readObject(uint64_t number, int depth);
    Value readArray(ByteReader& reader, uint64_t count, int depth);
    Value readMap(ByteReader& reader, uint64_t count, int depth);
    std::string readText(ByteReader& reader, uint64_t length, bool utf16);
    Value fail();

    std::string_view _bytes;
    std::string_view _places;
    size_t _placeSize = 0;
    size_t _referenceSize = 0;
    uint64_t _budget;
    bool _failed = false;
};

}  // namespace engine
