#include "audio/decoding/SoundFileReader.h"

#include <cmath>
#include <iterator>
#include <mutex>

namespace engine {

static SF_VIRTUAL_IO soundFileCallbacks{
    .get_filelen = [](void* file) { return MemoryFile::of(file).size(); },
    .seek = [](sf_count_t offset, int origin, void* file) -> sf_count_t {
        MemoryFile& bytes = MemoryFile::of(file);
        // The library skips a chunk by its stated length, and must then find the end of a file that was cut off.
        if (!bytes.seek(offset, origin) && !(offset > 0 && bytes.seek(0, SEEK_END))) return -1;
        return bytes.position();
    },
    .read = [](void* to, sf_count_t count, void* file) -> sf_count_t {
        return count > 0 ? MemoryFile::of(file).read(to, 1, count) : 0;
    },
    .write = nullptr,
    .tell = [](void* file) { return MemoryFile::of(file).position(); },
};

SoundFileReader::SoundFileReader(std::string_view bytes) : AudioReader(bytes.size()), _file(bytes) {
    static std::mutex opening;  // The library keeps the outcome in global variables.
    const std::lock_guard lock(opening);
    SF_INFO info{};
    _sound = sf_open_virtual(&soundFileCallbacks, SFM_READ, &info, &_file);
    if (!_sound) {
        _error = std::max(sf_error(nullptr), 1);
        return;
    }
    _channels = info.channels;
    _rate = info.samplerate;
    _statedFrames = info.frames == SF_COUNT_MAX ? 0 : std::max<int64_t>(info.frames, 0);
    _format = info.format;
}

SoundFileReader::~SoundFileReader() {
    if (_sound) sf_close(_sound);
}

static int16_t toSample(float value) {
    const float scaled = value * 32768;
    return static_cast<int16_t>(scaled > -32768 ? std::min(scaled, 32767.0f) : -32768);
}

/// By way of floats: left to itself the library wraps a loud MP3 around, and makes silence of a file of floats.
size_t SoundFileReader::read(int16_t* samples, size_t frames) {
    float values[4096];
    size_t filled = 0;
    while (filled < frames) {
        const size_t wanted = std::min(frames - filled, std::size(values) / _channels);
        const sf_count_t got = sf_readf_float(_sound, values, static_cast<sf_count_t>(wanted));
        if (got <= 0) break;
        std::transform(values, values + got * _channels, samples + filled * _channels, toSample);
        filled += got;
    }
    return filled;
}

bool SoundFileReader::seek(int64_t frame) {
    return sf_seek(_sound, frame, SEEK_SET) >= 0;
}

int SoundFileReader::storedBits() const {
    const int container = _format & SF_FORMAT_TYPEMASK;
    const bool isWave = container == SF_FORMAT_WAV || container == SF_FORMAT_WAVEX;
    if (!isWave || (_format & SF_FORMAT_ENDMASK) == SF_ENDIAN_BIG) return 0;
    switch (_format & SF_FORMAT_SUBMASK) {
        case SF_FORMAT_PCM_U8:
            return 8;
        case SF_FORMAT_PCM_16:
            return 16;
        case SF_FORMAT_PCM_24:
            return 24;
        case SF_FORMAT_PCM_32:
        case SF_FORMAT_FLOAT:
            return 32;
        case SF_FORMAT_DOUBLE:
            return 64;
        default:
            return 0;
    }
}

PcmData SoundFileReader::readStored() {
    PcmData pcm{_channels, storedBits(), _rate, {}};
    const int64_t frameSize = pcm.channels * pcm.bits / 8;
    pcm.bytes.resize(std::min(_statedFrames, _file.size() / frameSize) * frameSize);
    const sf_count_t got = sf_read_raw(_sound, pcm.bytes.data(), pcm.size());
    pcm.bytes.resize(std::max<int64_t>(got, 0) / frameSize * frameSize);
    return pcm;
}

}  // namespace engine
