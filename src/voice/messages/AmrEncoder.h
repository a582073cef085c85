#pragma once

#include <string>

#include "voice/messages/amrFormat.h"

namespace engine {

/// An AMR stream of 12.2 kbit/s that grows as the sound comes, so that a long recording is ready when it ends.
class AmrEncoder {
public:
    AmrEncoder();
    explicit AmrEncoder(std::string_view pcm) : AmrEncoder() { add(pcm); }

    /// Of each piece, what is left behind its last whole frame is dropped.
    void add(std::string_view pcm);
    const std::string& stream() const { return _stream; }
    /// The bytes of all that came.
    size_t pcmSize() const { return _pcmSize; }

private:
    AmrCodecState _encoder;
    std::string _stream{amrMagic};
    size_t _pcmSize = 0;
};

}  // namespace engine
