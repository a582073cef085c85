#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "audio/decoding/PcmData.h"

namespace engine {

/// Decodes a sound file in memory piece by piece, to samples of 16 bits. A frame is one sample of each channel.
class AudioReader {
public:
    /// Tells the format by the content. Null for what is no sound, or has more than two channels. The bytes must stay
    /// as long as the reader does.
    static std::unique_ptr<AudioReader> open(std::string_view bytes);

    AudioReader(const AudioReader&) = delete;
    AudioReader& operator=(const AudioReader&) = delete;
    virtual ~AudioReader() = default;

    int channels() const { return _channels; }
    int rate() const { return _rate; }
    /// What the file says of itself; it may hold more frames or fewer.
    int64_t statedFrames() const { return _statedFrames; }

    /// Gives the number of frames read, which is less than asked for only at the end.
    virtual size_t read(int16_t* samples, size_t frames) = 0;
    virtual bool seek(int64_t frame) = 0;
    /// Empty too for a sound of more than 512 MiB.
    PcmData readAll();

protected:
    explicit AudioReader(size_t fileSize) : _fileSize(fileSize) {}

    // All 0 when the file can't be opened.
    int _channels = 0;
    int _rate = 0;
    int64_t _statedFrames = 0;

private:
    size_t _fileSize;
};

}  // namespace engine
