#include "audio/effects/CDBufferTable.h"

#include <utility>

#include "audio/consoleLog.h"
#include "audio/decoding/decodeEffect.h"

namespace engine {

static constexpr int firstBuffers = 64;
static constexpr int bufferIncrement = 16;
static constexpr int mostBuffers = 1 << 20;

CDBufferTable::CDBufferTable(AudioContext context) : _context(std::move(context)), _buffers(firstBuffers) {}

CDBufferTable::~CDBufferTable() {
    if (!_context) return;
    const AudioDevice::Scope scope(_context);
    for (const Buffer& buffer : _buffers) alDeleteBuffers(1, &buffer.name);
}

const CDBufferTable::Buffer* CDBufferTable::find(int soundId) const {
    if (isLoaded(soundId)) return &_buffers[soundId];
    const char* fault = isInTable(soundId) ? "invalide buffer state" : "buffer outside range";
    consoleLog("Audio::CDSoundEngine - validateBufferId %s %i", fault, soundId);
    return nullptr;
}

bool CDBufferTable::makeRoomFor(int soundId) {
    if (isInTable(soundId)) return true;
    if (soundId < 0 || soundId >= mostBuffers) {
        consoleLog("Audio::CDSoundEngine - %s", soundId < 0 ? "soundId is negative" : "buffer resize failed");
        return false;
    }
    const int increment = ((soundId - static_cast<int>(_buffers.size())) / bufferIncrement + 1) * bufferIncrement;
    consoleLog("Audio::CDSoundEngine - attempting to resize buffers by %i for sound %i", increment, soundId);
    _buffers.resize(_buffers.size() + increment);
    return true;
}

ALenum CDBufferTable::load(int soundId, const PcmData& pcm, const std::string& file) {
    if (!makeRoomFor(soundId)) return AL_INVALID_VALUE;
    if (pcm.empty()) {
        consoleLog("Audio::CDSoundEngine Buffer data is null!");
        return AL_INVALID_VALUE;
    }
    const AudioDevice::Scope scope(_context);
    Buffer buffer{.size = pcm.size(), .rate = pcm.rate, .seconds = pcm.seconds(), .file = file};
    alGetError();
    alGenBuffers(1, &buffer.name);
    alBufferData(buffer.name, pcm.format(), pcm.bytes.data(), buffer.size, buffer.rate);
    if (const ALenum error = alGetError(); error != AL_NO_ERROR) {
        consoleLog("Audio::CDSoundEngine -  error attaching audio to buffer: %x", error);
        alDeleteBuffers(1, &buffer.name);
        return error;
    }
    consoleLog("Audio::CDSoundEngine Buffer %i loaded format:%i freq:%i size:%i", soundId, pcm.format(), buffer.rate,
               buffer.size);
    _buffers[soundId] = std::move(buffer);
    return AL_NO_ERROR;
}

ALenum CDBufferTable::unload(int soundId, const char* caller) {
    const AudioDevice::Scope scope(_context);
    alGetError();
    alDeleteBuffers(1, &_buffers[soundId].name);
    _buffers[soundId] = {};
    const ALenum error = alGetError();
    if (error == AL_NO_ERROR) {
        consoleLog("Audio::%s - buffer %i successfully unloaded", caller, soundId);
    } else {
        consoleLog("Audio::%s - error deleting buffer: %x", caller, error);
    }
    return error;
}

CDBufferTable::Sounds CDBufferTable::files() const {
    Sounds files;
    for (const Buffer& buffer : _buffers) {
        if (buffer.name && !buffer.file.empty()) files[buffer.file];
    }
    return files;
}

void CDBufferTable::moveTo(AudioContext context, const Sounds& decoded) {
    _context = std::move(context);
    for (int soundId = 0; soundId < std::ssize(_buffers); ++soundId) {
        if (!_buffers[soundId].name) continue;
        const std::string file = std::exchange(_buffers[soundId], {}).file;
        if (file.empty()) continue;
        const auto sound = decoded.find(file);
        load(soundId, sound != decoded.end() ? sound->second : decodeEffect(file), file);
    }
}

}  // namespace engine
