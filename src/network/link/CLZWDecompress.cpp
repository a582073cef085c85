#include "network/link/CLZWDecompress.h"

#include <algorithm>

#include "network/link/CServerCommand.h"

namespace engine {

namespace {

/// Takes codes from bytes, highest bit first.
template <int Width>
struct CodeReader {
    std::string_view bytes;
    uint32_t bits = 0;
    int bitCount = 0;

    /// All ones when too few bits are left.
    int next() {
        constexpr int ones = (1 << Width) - 1;
        for (; bitCount < Width; bitCount += 8) {
            if (bytes.empty()) return ones;
            bits = bits << 8 | static_cast<uint8_t>(bytes.front());
            bytes.remove_prefix(1);
        }
        bitCount -= Width;
        return static_cast<int>(bits >> bitCount & ones);
    }
};

}  // namespace

// With room for one more string, so that the limit is looked at once for each code.
CLZWDecompress::CLZWDecompress() : _output(std::make_unique_for_overwrite<char[]>(longestFrame + endCode + 2)) {}

CLZWDecompress::Outcome CLZWDecompress::Decompress(std::string_view input) {
    CodeReader<codeWidth> codes{input};
    _outputSize = 0;
    int previous = -1;
    char firstByte = 0;
    for (int code; (code = codes.next()) != endCode; previous = code) {
        const size_t start = _outputSize;
        // The server may use an entry one code before we learn it: the string before, and its first byte again.
        const bool isAhead = code >= _nextCode && previous >= 0;
        if (!putString(isAhead ? previous : code)) return Outcome::BROKEN_CHAIN;
        if (isAhead) _output[_outputSize++] = firstByte;
        if (_outputSize > longestFrame) return Outcome::TOO_LONG;
        firstByte = _output[start];
        if (previous >= 0) learn(previous, firstByte);
    }
    return Outcome::EXPANDED;
}

inline bool CLZWDecompress::putString(int code) {
    char* const start = _output.get() + _outputSize;
    char* end = start;
    for (; code >= firstEntry; code = _entries[code].prefix) {
        if (code >= _nextCode || end - start == endCode) return false;  // Unknown, or a circle.
        *end++ = _entries[code].byte;
    }
    *end++ = static_cast<char>(code);
    std::reverse(start, end);
    _outputSize += end - start;
    return true;
}

inline void CLZWDecompress::learn(int prefix, char byte) {
    if (_nextCode < endCode) {
        _entries[_nextCode++] = {static_cast<uint16_t>(prefix), byte};
    } else if (_codesWhileFull++ > resetThreshold) {
        _nextCode = firstEntry;
        _codesWhileFull = 0;
    }
}

}  // namespace engine
