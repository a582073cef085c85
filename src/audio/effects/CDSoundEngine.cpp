#include "audio/effects/CDSoundEngine.h"

#include <algorithm>
#include <cmath>

#include "audio/AudioDevice.h"
#include "audio/NotificationCenter.h"
#include "audio/consoleLog.h"
#include "audio/decoding/decodeEffect.h"
#include "audio/effects/CDSoundSource.h"
#include "base/AsyncTaskPool.h"

namespace engine {

static constexpr size_t mostSources = 32;
static constexpr int firstBuffers = 64;
static constexpr int bufferIncrement = 16;
static constexpr int mostBuffers = 1 << 20;
static constexpr float lowestSoundVolume = 0.0001f;

static float mixerSampleRate = 44100;

void CDSoundEngine::setMixerSampleRate(float rate) {
    mixerSampleRate = rate;
}

CDSoundEngine::CDSoundEngine() : _context(AudioDevice::context(AudioDevice::User::EFFECTS)), _buffers(firstBuffers) {
    consoleLog("Audio::CDSoundEngine - mixer output rate set to %0.2f", mixerSampleRate);
    if (!functioning()) {
        setEnabled(false);
        return;
    }
    alcMakeContextCurrent(_context);
    generateSources();
    _groups.push_back({.count = sourceTotal()});
    setMasterGain(1);
    if (_sources.empty()) return;

    constexpr float probe = 0.7f;
    float gain = 0;
    alSourcef(_sources[0].name, AL_GAIN, probe);
    alGetSourcef(_sources[0].name, AL_GAIN, &gain);
    _getGainWorks = gain == probe;
}

CDSoundEngine::~CDSoundEngine() {
    consoleLog("Audio::CDSoundEngine - Deallocing sound engine.");
    if (!functioning()) return;
    const AudioDevice::Scope scope(_context);  // An interruption may have taken it away.
    consoleLog("Audio::CDSoundEngine - deleting sources.");
    for (const Source& source : _sources) alDeleteSources(1, &source.name);
    consoleLog("Audio::CDSoundEngine - deleting buffers.");
    for (const Buffer& buffer : _buffers) alDeleteBuffers(1, &buffer.name);
}

void CDSoundEngine::generateSources() {
    alGetError();
    while (_sources.size() < mostSources) {
        Source source;
        alGenSources(1, &source.name);
        if (alGetError() != AL_NO_ERROR) return;
        _sources.push_back(source);
    }
}

bool CDSoundEngine::hasFailed() {
    _lastErrorCode = alGetError();
    return _lastErrorCode != AL_NO_ERROR;
}

void CDSoundEngine::reportLostContext(const char* caller) {
    if (alcGetCurrentContext()) return;
    consoleLog("Audio::%s - posting bad OpenAL context message", caller);
    NotificationCenter::getInstance().post(kCDN_BadAlContext);
}

// --- Buffers ---

static PcmData decodeFor(int soundId, const std::string& path) {
    consoleLog("Audio::CDSoundEngine - Loading openAL buffer xx %i %s", soundId, path.c_str());
    return decodeEffect(path);
}

bool CDSoundEngine::loadBuffer(int soundId, const std::string& path) {
    // Without a device every play of an effect comes here, and must not cost its decoding.
    return loadBufferFromData(soundId, functioning() ? decodeFor(soundId, path) : PcmData());
}

bool CDSoundEngine::loadBufferFromData(int soundId, const PcmData& pcm) {
    if (!functioning()) {
        consoleLog("Audio::CDSoundEngine - Loading buffer failed because sound engine state != functioning");
        return false;
    }
    if (!makeRoomFor(soundId)) return false;
    if (pcm.empty()) {
        consoleLog("Audio::CDSoundEngine Buffer data is null!");
        return false;
    }
    if (isLoaded(soundId)) {
        consoleLog("Audio::CDSoundEngine - non empty buffer, regenerating");
        if (!unloadBuffer(soundId)) return false;
    }

    const AudioDevice::Scope scope(_context);
    Buffer buffer{.size = pcm.size(), .rate = pcm.rate, .seconds = pcm.seconds()};
    alGetError();
    alGenBuffers(1, &buffer.name);
    alBufferData(buffer.name, pcm.format(), pcm.bytes.data(), buffer.size, buffer.rate);
    if (hasFailed()) {
        consoleLog("Audio::CDSoundEngine -  error attaching audio to buffer: %x", _lastErrorCode);
        alDeleteBuffers(1, &buffer.name);
        return false;
    }
    _buffers[soundId] = buffer;
    consoleLog("Audio::CDSoundEngine Buffer %i loaded format:%i freq:%i size:%i", soundId, pcm.format(), buffer.rate,
               buffer.size);
    return true;
}

bool CDSoundEngine::makeRoomFor(int soundId) {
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

void CDSoundEngine::loadBuffersAsynchronously(const std::vector<CDBufferLoadRequest>& requests) {
    consoleLog("Audio::CDAsynchBufferLoader - loading buffers");
    _asynchLoadProgress = 0;
    AsyncTaskPool::ThreadTasks& worker = AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO);
    const auto ifAlive = [weak = weak_from_this()](auto step) {
        return [weak, step] {
            if (const auto engine = weak.lock()) step(*engine);
        };
    };
    const float share = 1 / static_cast<float>(std::max<size_t>(requests.size(), 1));
    for (const CDBufferLoadRequest& request : requests) {
        // The tables belong to the main thread, which plays from them meanwhile.
        const auto pcm = std::make_shared<PcmData>();
        worker.enqueue([request, pcm] { *pcm = decodeFor(request.soundId, request.filePath); },
                       ifAlive([soundId = request.soundId, pcm, share](CDSoundEngine& engine) {
                           engine.loadBufferFromData(soundId, *pcm);
                           engine._asynchLoadProgress += share;
                       }));
    }
    worker.enqueue([] {}, ifAlive([](CDSoundEngine& engine) {
                       engine._asynchLoadProgress = 1;
                       NotificationCenter::getInstance().post(kCDN_AsynchLoadComplete);
                   }));
}

bool CDSoundEngine::unloadBuffer(int soundId) {
    return unload(soundId, "CDSoundEngine", false);
}

bool CDSoundEngine::removeUnusedSounds(int soundId) {
    return unload(soundId, "removeUnusedSounds", true);
}

bool CDSoundEngine::unload(int soundId, const char* caller, bool sparePlaying) {
    if (!isInTable(soundId)) {
        consoleLog("Audio::%s - soundId is outside array bounds, maybe you need to increase CD_MAX_BUFFERS", caller);
        return false;
    }
    if (!isLoaded(soundId)) return true;

    const AudioDevice::Scope scope(_context);
    if (!detach(_buffers[soundId].name, caller, sparePlaying)) return false;
    alGetError();
    alDeleteBuffers(1, &_buffers[soundId].name);
    _buffers[soundId] = {};
    if (hasFailed()) {
        consoleLog("Audio::%s - error deleting buffer: %x", caller, _lastErrorCode);
        return false;
    }
    consoleLog("Audio::%s - buffer %i successfully unloaded", caller, soundId);
    return true;
}

/// True when no source holds the buffer any more.
bool CDSoundEngine::detach(ALuint buffer, const char* caller, bool sparePlaying) {
    bool isFree = true;
    for (int index = 0; index < sourceTotal(); ++index) {
        Source& source = _sources[index];
        if (source.attachedBuffer != buffer) continue;
        consoleLog("Audio::%s - Found attached source %i %i %i", caller, index, buffer, source.name);
        if (sparePlaying && sourceState(source.name) == AL_PLAYING) {
            isFree = false;
            continue;
        }
        alSourceStop(source.name);
        alSourcei(source.name, AL_BUFFER, 0);
        source.attachedBuffer = 0;
    }
    return isFree;
}

bool CDSoundEngine::validateBufferId(int soundId) const {
    if (isLoaded(soundId)) return true;
    const char* fault = isInTable(soundId) ? "invalide buffer state" : "buffer outside range";
    consoleLog("Audio::CDSoundEngine - validateBufferId %s %i", fault, soundId);
    return false;
}

float CDSoundEngine::bufferDurationInSeconds(int soundId) const {
    return validateBufferId(soundId) ? _buffers[soundId].seconds : -1;
}

int CDSoundEngine::bufferSizeInBytes(int soundId) const {
    return validateBufferId(soundId) ? _buffers[soundId].size : -1;
}

int CDSoundEngine::bufferFrequencyInHertz(int soundId) const {
    return validateBufferId(soundId) ? _buffers[soundId].rate : -1;
}

// --- Groups ---

bool CDSoundEngine::defineSourceGroups(std::span<const int> sizes) {
    std::vector<Group> groups;
    int first = 0;
    for (const int size : sizes) {
        if (size < 0 || size > sourceTotal() - first) {
            consoleLog("Audio::CDSoundEngine - source groups don't fit into %i sources", sourceTotal());
            return false;
        }
        consoleLog("Audio::CDSoundEngine - found definition %i.", size);
        groups.push_back({.first = first, .count = size});
        first += size;
    }
    stopAllSounds();
    consoleLog("Audio::CDSoundEngine freeing source groups");
    _groups = std::move(groups);
    for (Source& source : _sources) source.reserved = false;
    return true;
}

CDSoundEngine::Group* CDSoundEngine::findGroup(int group, const char* operation) {
    if (isGroup(group)) return &_groups[group];
    consoleLog("Audio::CDSoundEngine %sinvalid source group id %i", operation, group);
    return nullptr;
}

void CDSoundEngine::setSourceGroupNonInterruptible(int group, bool nonInterruptible) {
    if (Group* found = findGroup(group, "setSourceGroupNonInterruptible ")) found->nonInterruptible = nonInterruptible;
}

void CDSoundEngine::setSourceGroupEnabled(int group, bool enabled) {
    if (Group* found = findGroup(group, "setSourceGroupEnabled ")) found->enabled = enabled;
    if (!enabled) stopSourceGroup(group);
}

void CDSoundEngine::stopSourceGroup(int group) {
    if (!isGroup(group)) return;
    for (const Source& source : std::span(_sources).subspan(_groups[group].first, _groups[group].count)) {
        stopSound(source.name);
    }
}

std::optional<int> CDSoundEngine::takeSource(int groupId) {
    Group* group = findGroup(groupId, "");
    for (int step = 0; group && step < group->count; ++step) {
        const int place = (group->next + step) % group->count;
        const Source& source = _sources[group->first + place];
        if (source.reserved || (group->nonInterruptible && sourceState(source.name) == AL_PLAYING)) continue;
        group->next = place + 1;
        return group->first + place;
    }
    return std::nullopt;
}

// --- Playing ---

bool CDSoundEngine::attach(int sourceIndex, int soundId) {
    if (!isLoaded(soundId)) return false;
    Source& source = _sources[sourceIndex];
    alGetError();
    // A paused one too: it would refuse the new buffer, and go on with its old sound.
    alSourceStop(source.name);
    alSourcei(source.name, AL_BUFFER, static_cast<ALint>(_buffers[soundId].name));
    if (hasFailed()) return false;
    source.attachedBuffer = _buffers[soundId].name;
    return true;
}

ALuint CDSoundEngine::playSound(int soundId, int group, float pitch, float pan, float gain, bool loop) {
    if (!enabled() || !isLoaded(soundId) || (isGroup(group) && !_groups[group].enabled)) return CD_PLAY_REFUSED;
    const std::optional<int> index = takeSource(group);
    if (!index) return CD_PLAY_NO_SOURCE;

    if (attach(*index, soundId)) {
        const ALuint source = _sources[*index].name;
        // A value that OpenAL refuses would leave that of the source's last sound in force.
        alSourcef(source, AL_PITCH, std::isfinite(pitch) && pitch >= 0 ? pitch : 1);
        alSourcei(source, AL_LOOPING, loop);
        alSourcef(source, AL_GAIN, std::isfinite(gain) && gain >= 0 ? gain : 0);
        alSource3f(source, AL_POSITION, std::isfinite(pan) ? pan : 0, 0, 0);
        alGetError();
        alSourcePlay(source);
        if (!hasFailed()) return source;
    }
    reportLostContext("CDSoundEngine");
    return CD_PLAY_NO_SOURCE;
}

std::shared_ptr<CDSoundSource> CDSoundEngine::soundSourceForSound(int soundId, int group) {
    const std::optional<int> index = functioning() ? takeSource(group) : std::nullopt;
    if (!index) return nullptr;
    auto source = std::make_shared<CDSoundSource>(*this, *index);
    return source->setSoundId(soundId) ? source : nullptr;
}

void CDSoundEngine::stopSound(ALuint source) {
    if (functioning()) alSourceStop(source);
}

void CDSoundEngine::pauseSound(ALuint source) {
    if (functioning()) alSourcePause(source);
}

void CDSoundEngine::resumeSound(ALuint source) {
    if (functioning() && sourceState(source) == AL_PAUSED) alSourcePlay(source);
}

void CDSoundEngine::setSoundVolume(float volume, ALuint source) {
    if (functioning()) alSourcef(source, AL_GAIN, std::max(lowestSoundVolume, volume));
}

void CDSoundEngine::stopAllSounds() {
    for (const Source& source : _sources) stopSound(source.name);
}

void CDSoundEngine::pauseAllSounds() {
    for (const Source& source : _sources) pauseSound(source.name);
}

void CDSoundEngine::resumeAllSounds() {
    for (const Source& source : _sources) resumeSound(source.name);
}

void CDSoundEngine::setMasterGain(float gain) {
    _masterGain = gain;
    if (!functioning()) return;
    const AudioDevice::Scope scope(_context);
    alListenerf(AL_GAIN, mute() ? 0 : gain);
}

void CDSoundEngine::onEnabledChanged() {
    if (!enabled()) stopAllSounds();
}

}  // namespace engine
