#pragma once

#include <string>
#include <string_view>

namespace engine {

// Speech is PCM of 8000 Hz, 16 bits, mono. An AMR stream is the magic, then a frame for every 20 milliseconds.

inline constexpr int speechRate = 8000;
inline constexpr std::string_view amrMagic = "#!AMR\n";

/// At 12.2 kbit/s. A last block of less than a frame is dropped.
std::string encodeAmr(std::string_view pcm);
/// Makes the bytes of a WAV file. 0; -12 for what is no AMR stream; -14 without a whole first frame. Only the frames
/// that begin as the first one does count.
int decodeAmr(std::string_view amr, std::string& wav);

void logAmrError(const char* text);
void logAmrError(const char* text, int code);

}  // namespace engine
