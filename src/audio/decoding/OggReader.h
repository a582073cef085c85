#pragma once

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include "audio/decoding/AudioReader.h"
#include "audio/decoding/MemoryFile.h"

namespace engine {

/// Reads Ogg Vorbis. Damaged pages are skipped.
class OggReader : public AudioReader {
public:
    explicit OggReader(std::string_view bytes);
    ~OggReader() override;

    size_t read(int16_t* samples, size_t frames) override;
    bool seek(int64_t frame) override;

private:
    bool hasFormatOfFirst(int link);

    MemoryFile _file;
    OggVorbis_File _stream{};
    bool _isOpen = false;
    bool _hasEnded = false;
};

}  // namespace engine
