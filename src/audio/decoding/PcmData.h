#pragma once

#include <cstdint>
#include <vector>

#include "audio/al.h"

namespace engine {

/// A whole sound, decoded. One that couldn't be is empty.
struct PcmData {
    int channels = 1;
    int bits = 16;
    int rate = 8000;
    /// The channels take turns. Samples of 8 bits are unsigned, those of 16 bits signed.
    std::vector<uint8_t> bytes;

    static constexpr ALenum formatOf(int channels, int bits) {
        return AL_FORMAT_MONO8 + (channels > 1 ? 2 : 0) + (bits == 16 ? 1 : 0);
    }
    ALenum format() const { return formatOf(channels, bits); }
    bool empty() const { return bytes.empty(); }
    ALsizei size() const { return static_cast<ALsizei>(bytes.size()); }
    float seconds() const { return static_cast<float>(size() / (channels * bits / 8)) / static_cast<float>(rate); }
};

}  // namespace engine
