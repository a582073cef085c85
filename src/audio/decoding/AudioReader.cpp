#include "audio/decoding/AudioReader.h"

#include <algorithm>

#include "audio/decoding/OggReader.h"
#include "audio/decoding/SoundFileReader.h"

namespace engine {

static constexpr int highestRate = 768000;
static constexpr size_t largestSound = 512 << 20;
/// Beyond this ratio to the file's size a stated length isn't believed before the samples have come.
static constexpr size_t likelyCompression = 64;
static constexpr size_t framesPerStep = 16384;

std::unique_ptr<AudioReader> AudioReader::open(std::string_view bytes) {
    std::unique_ptr<AudioReader> reader;
    if (bytes.starts_with("OggS")) {
        reader = std::make_unique<OggReader>(bytes);
    } else {
        reader = std::make_unique<SoundFileReader>(bytes);
    }
    const bool isPlayable =
        reader->channels() >= 1 && reader->channels() <= 2 && reader->rate() >= 1 && reader->rate() <= highestRate;
    return isPlayable ? std::move(reader) : nullptr;
}

PcmData AudioReader::readAll() {
    PcmData pcm{_channels, 16, _rate, {}};
    const size_t frameSize = _channels * sizeof(int16_t);
    const size_t believable = std::min(_fileSize * likelyCompression, largestSound) / frameSize;
    pcm.bytes.reserve((std::min(static_cast<size_t>(_statedFrames), believable) + framesPerStep) * frameSize);

    for (size_t frames = framesPerStep; frames == framesPerStep;) {
        const size_t size = pcm.bytes.size();
        if (size > largestSound) return {};
        pcm.bytes.resize(size + framesPerStep * frameSize);
        frames = read(reinterpret_cast<int16_t*>(pcm.bytes.data() + size), framesPerStep);
        pcm.bytes.resize(size + frames * frameSize);
    }
    return pcm;
}

}  // namespace engine
