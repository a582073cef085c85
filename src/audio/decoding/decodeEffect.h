#pragma once

#include <string>

#include "audio/decoding/PcmData.h"

// How the file of an effect becomes its samples, wherever the game keeps it. What fails is empty, and a log line says
// why. Any thread may decode.

namespace engine {

/// By the decoder that the name calls for: ".ogg" anywhere in it means Ogg Vorbis.
PcmData decodeEffect(const std::string& path);

PcmData OggDecoder_decode(const std::string& path);
/// A name with ".wav" or without extension must hold samples of 8 or 16 bits, which stay as they are. All else is
/// converted to 16 bits.
PcmData MyGetOpenALAudioData(const std::string& path);

}  // namespace engine
