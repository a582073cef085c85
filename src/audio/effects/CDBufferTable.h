#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "audio/AudioDevice.h"
#include "audio/decoding/PcmData.h"

namespace engine {

/// The effects that lie decoded in the device's memory, each known by its place: the sound id. What fails says why on
/// standard output, and gives OpenAL's error.
class CDBufferTable {
public:
    struct Buffer {
        ALuint name = 0;  // 0 while nothing is loaded.
        int size = 0;
        int rate = 0;
        float seconds = 0;
        std::string file;  // Empty for a sound that came from none.
    };
    using Sounds = std::unordered_map<std::string, PcmData>;

    explicit CDBufferTable(AudioContext context);
    ~CDBufferTable();

    bool isInTable(int soundId) const { return soundId >= 0 && soundId < std::ssize(_buffers); }
    bool isLoaded(int soundId) const { return isInTable(soundId) && _buffers[soundId].name; }
    ALuint nameOf(int soundId) const { return _buffers[soundId].name; }
    /// Null, and a line, when nothing is loaded there.
    const Buffer* find(int soundId) const;

    /// Into an empty place; the table grows to hold it.
    ALenum load(int soundId, const PcmData& pcm, const std::string& file);
    /// No source may hold the buffer any more. The caller is named in the line.
    ALenum unload(int soundId, const char* caller);

    /// The files to be decoded again for another device.
    Sounds files() const;
    /// Every place keeps its sound. What came from no file is lost.
    void moveTo(AudioContext context, const Sounds& decoded);

private:
    bool makeRoomFor(int soundId);

    AudioContext _context;
    std::vector<Buffer> _buffers;
};

}  // namespace engine
