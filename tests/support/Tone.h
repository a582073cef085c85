#pragma once

#include <sndfile.h>

#include <string>

/// The file of a sine tone: `Tone{.hertz = 880, .format = Tone::OGG}.file()`.
struct Tone {
    static constexpr int WAV = SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    static constexpr int OGG = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    static constexpr int MP3 = SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III;
    static constexpr int FLAC = SF_FORMAT_FLAC | SF_FORMAT_PCM_16;
    static constexpr double amplitude = 0.25;

    double hertz = 440;
    double seconds = 1;
    int format = WAV;
    int channels = 1;
    int rate = 44100;
    /// That of the second half, when it isn't 0: it tells where a sound stands.
    double laterHertz = 0;

    std::string file() const;
};
