#include "audio/decoding/OggReader.h"

namespace engine {

static constexpr int mostErrorsInARow = 64;

static constexpr ov_callbacks oggCallbacks{
    .read_func = [](void* to, size_t size, size_t count,
                    void* file) { return MemoryFile::of(file).read(to, size, count); },
    .seek_func = [](void* file, ogg_int64_t offset,
                    int origin) { return MemoryFile::of(file).seek(offset, origin) ? 0 : -1; },
    .close_func = nullptr,
    .tell_func = [](void* file) { return MemoryFile::of(file).position(); },
};

OggReader::OggReader(std::string_view bytes) : AudioReader(bytes.size()), _file(bytes) {
    _isOpen = ov_open_callbacks(&_file, &_stream, nullptr, 0, oggCallbacks) == 0;
    const vorbis_info* info = _isOpen ? ov_info(&_stream, 0) : nullptr;
    if (!info) return;
    _channels = info->channels;
    _rate = static_cast<int>(info->rate);
    _statedFrames = std::max<int64_t>(ov_pcm_total(&_stream, -1), 0);
    // Opening a chain leaves the library behind its first stream when that is a short one.
    if (ov_streams(&_stream) > 1) ov_pcm_seek(&_stream, 0);
}

OggReader::~OggReader() {
    if (_isOpen) ov_clear(&_stream);
}

size_t OggReader::read(int16_t* samples, size_t frames) {
    const size_t frameSize = _channels * sizeof(int16_t);
    const size_t wanted = frames * frameSize;
    size_t filled = 0;
    for (int errors = 0; filled < wanted && !_hasEnded;) {
        int link = 0;
        char* const place = reinterpret_cast<char*>(samples) + filled;
        const long got = ov_read(&_stream, place, static_cast<int>(wanted - filled), 0, sizeof(int16_t), 1, &link);
        errors = got < 0 ? errors + 1 : 0;
        _hasEnded = got == 0 || errors == mostErrorsInARow || (got > 0 && !hasFormatOfFirst(link));
        if (got > 0 && !_hasEnded) filled += got;
    }
    return filled / frameSize;
}

/// A file may chain several streams. One with other channels or another rate would play as noise.
bool OggReader::hasFormatOfFirst(int link) {
    const vorbis_info* info = ov_info(&_stream, link);
    return info && info->channels == _channels && info->rate == _rate;
}

bool OggReader::seek(int64_t frame) {
    _hasEnded = ov_pcm_seek(&_stream, frame) != 0;
    return !_hasEnded;
}

}  // namespace engine
