#pragma once

#include <array>
#include <memory>
#include <string_view>

namespace engine {

// Speech is PCM of 8000 Hz, 16 bits, mono. An AMR stream is the magic, then a frame for every 20 milliseconds.

inline constexpr int speechRate = 8000;
inline constexpr std::string_view amrMagic = "#!AMR\n";

/// The samples of a frame.
using SpeechBlock = std::array<short, 160>;
/// Of the encoder or the decoder.
using AmrCodecState = std::unique_ptr<void, void (*)(void*)>;

void logAmrError(const char* text);
void logAmrError(const char* text, int code);

}  // namespace engine
