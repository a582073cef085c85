#include "voice/messages/AmrReader.h"

#include <opencore-amrnb/interf_dec.h>

#include <algorithm>

namespace engine {

/// By mode, with the header byte.
static constexpr std::array<size_t, 8> frameLengths = {13, 14, 16, 18, 20, 21, 27, 32};
static constexpr size_t framesInTenMinutes = 10 * 60 * 50;
static constexpr int64_t blockLength = std::tuple_size_v<SpeechBlock>;

int AmrReader::open(std::string_view amr, std::unique_ptr<AmrReader>& reader) {
    if (!amr.starts_with(amrMagic)) return -12;
    amr.remove_prefix(amrMagic.size());
    if (amr.empty()) {
        logAmrError("ReadAMRFrameFirst feof");
        return -14;
    }
    const char header = amr[0];
    const size_t mode = header >> 3 & 0x0F;
    if (mode >= frameLengths.size()) return -14;

    const size_t length = frameLengths[mode];
    std::string frames;
    for (size_t at = 0; at != amr.npos && amr.size() - at >= length; at = amr.find(header, at + length)) {
        frames += amr.substr(at, length);
    }
    if (frames.empty()) {
        logAmrError("ReadAMRFrameFirst feof2");
        return -14;
    }
    if (frames.size() > framesInTenMinutes * length) {
        logAmrError("a voice message of more than ten minutes is refused");
        return -15;
    }
    reader.reset(new AmrReader(std::move(frames), length));
    return 0;
}

AmrReader::AmrReader(std::string frames, size_t frameLength)
    : AudioReader(frames.size()),
      _frames(std::move(frames)),
      _frameLength(frameLength),
      _decoder(Decoder_Interface_init(), Decoder_Interface_exit) {
    _channels = 1;
    _rate = speechRate;
    _statedFrames = static_cast<int64_t>(_frames.size() / frameLength) * blockLength;
}

size_t AmrReader::read(int16_t* samples, size_t count) {
    const int64_t end = std::min(_position + static_cast<int64_t>(count), _statedFrames);
    const int64_t start = _position;
    while (_position < end) {
        decodeBlock(_position / blockLength);
        const int64_t from = _position % blockLength;
        const int64_t piece = std::min(blockLength - from, end - _position);
        samples = std::copy_n(&_block[from], piece, samples);
        _position += piece;
    }
    return _position - start;
}

void AmrReader::decodeBlock(int64_t number) {
    if (number == _decodedBlock) return;
    _decodedBlock = number;
    const char* frame = &_frames[number * _frameLength];
    Decoder_Interface_Decode(_decoder.get(), reinterpret_cast<const unsigned char*>(frame), _block.data(), 0);
}

bool AmrReader::seek(int64_t sample) {
    if (sample < 0 || sample > _statedFrames) return false;
    _position = sample;
    return true;
}

}  // namespace engine
