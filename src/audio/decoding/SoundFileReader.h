#pragma once

#include <sndfile.h>

#include "audio/decoding/AudioReader.h"
#include "audio/decoding/MemoryFile.h"

namespace engine {

/// Reads WAV, MP3, FLAC and what else libsndfile knows.
class SoundFileReader : public AudioReader {
public:
    explicit SoundFileReader(std::string_view bytes);
    ~SoundFileReader() override;

    size_t read(int16_t* samples, size_t frames) override;
    bool seek(int64_t frame) override;

    /// Why the file couldn't be opened; 0 when it could.
    long error() const { return _error; }
    /// Those of the file's own samples, when they are uncompressed and little-endian; else 0.
    int storedBits() const;
    /// Such samples, unchanged.
    PcmData readStored();

private:
    MemoryFile _file;
    SNDFILE* _sound = nullptr;
    int _format = 0;
    int _error = 0;
};

}  // namespace engine
