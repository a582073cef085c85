#pragma once

#include <array>
#include <cstdint>

#include "base/ByteReader.h"

namespace engine {

/// Unpacks the LZW data of one GIF image, as far as it is asked for.
class GifPixelReader {
public:
    explicit GifPixelReader(ByteReader& reader);

    /// Reads the next colour indices, and zeros once the data has ended.
    void read(uint8_t* indices, size_t count);
    bool hasEnded() const { return _ended && _stringLeft == 0; }
    /// Leaves the file's reader behind the image, whatever the image still holds.
    void finish();

private:
    static constexpr int mostCodes = 4096;

    /// Makes the next string ready to be read out; false at the end of the data.
    bool unpackString();
    void clearTable();
    void addString(uint8_t lastIndex);
    /// Negative at the end of the data.
    int nextCode();
    bool openBlock();

    ByteReader& _reader;
    size_t _blockLeft = 0;
    bool _lastBlockSeen = false;
    bool _ended = false;

    int _clearCode;
    int _codeSize;
    uint32_t _bits = 0;
    int _bitCount = 0;

    // A code above the clear code stands for the string of another code and one more index.
    std::array<uint16_t, mostCodes> _prefixes;
    std::array<uint8_t, mostCodes> _lastIndices;
    int _nextFreeCode;
    int _previousCode;

    /// The string being read out lies at the end.
    std::array<uint8_t, mostCodes> _string;
    size_t _stringLeft = 0;
};

}  // namespace engine
