#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string_view>

namespace engine {

/// Expands the frames of the game link's secure mode: LZW codes of 11 bits, with one dictionary for all frames.
class CLZWDecompress {
public:
    enum class Outcome { EXPANDED, BROKEN_CHAIN, TOO_LONG };

    CLZWDecompress();
    Outcome Decompress(std::string_view input);
    /// Until the next frame is expanded.
    std::string_view output() const { return {_output.get(), _outputSize}; }

private:
    static constexpr int codeWidth = 11, endCode = (1 << codeWidth) - 1, firstEntry = 256;
    /// A full dictionary serves this many codes, and two more, before it is cleared.
    static constexpr int resetThreshold = 5000;

    bool putString(int code);
    void learn(int prefix, char byte);

    struct Entry {
        uint16_t prefix;
        char byte;
    };
    std::array<Entry, endCode> _entries{};
    int _nextCode = firstEntry;
    int _codesWhileFull = 0;

    std::unique_ptr<char[]> _output;
    size_t _outputSize = 0;
};

}  // namespace engine
