#pragma once

#include <string>

#include "audio/decoding/AudioReader.h"
#include "voice/messages/amrFormat.h"

namespace engine {

/// Decodes the sound of an AMR stream piece by piece. It keeps the frames that count: those that begin as the first one
/// does.
class AmrReader : public AudioReader {
public:
    /// 0; -12 for what is no AMR stream; -14 without a whole first frame; -15 for more than ten minutes.
    static int open(std::string_view amr, std::unique_ptr<AmrReader>& reader);

    size_t read(int16_t* samples, size_t count) override;
    bool seek(int64_t sample) override;

private:
    AmrReader(std::string frames, size_t frameLength);
    void decodeBlock(int64_t number);

    const std::string _frames;  // One behind the other.
    const size_t _frameLength;
    const AmrCodecState _decoder;
    SpeechBlock _block{};
    int64_t _decodedBlock = -1;
    int64_t _position = 0;
};

}  // namespace engine
