#include "audio/effects/CDSoundEngine.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "audio/AudioDevice.h"
#include "audio/NotificationCenter.h"
#include "audio/consoleLog.h"
#include "audio/decoding/decodeEffect.h"
#include "audio/effects/CDSoundSource.h"
#include "base/AsyncTaskPool.h"

namespace engine {

static constexpr size_t mostSources = 32;
static constexpr float lowestSoundVolume = 0.0001f;

static float mixerSampleRate = 44100;

void CDSoundEngine::setMixerSampleRate(float rate) {
    mixerSampleRate = rate;
}

CDSoundEngine::CDSoundEngine() : _context(AudioDevice::context(AudioDevice::User::EFFECTS)), _buffers(_context) {
    consoleLog("Audio::CDSoundEngine - mixer output rate set to %0.2f", mixerSampleRate);
    NotificationCenter::getInstance().addObserver(this, audioDeviceOpened, [this] { followDevice(); });
    if (!functioning()) return;
    alcMakeContextCurrent(_context.get());
    generateSources();
    setMasterGain(1);
}

CDSoundEngine::~CDSoundEngine() {
    consoleLog("Audio::CDSoundEngine - Deallocing sound engine.");
    NotificationCenter::getInstance().removeObserver(this);
    if (!functioning()) return;
    {
        const AudioDevice::Scope scope(_context);  // An interruption may have taken it away.
        consoleLog("Audio::CDSoundEngine - deleting sources.");
        for (const Source& source : _sources) alDeleteSources(1, &source.name);
    }
    if (alcGetCurrentContext() == _context.get()) alcMakeContextCurrent(nullptr);
}

void CDSoundEngine::generateSources() {
    alGetError();
    while (_sources.size() < mostSources) {
        Source source;
        alGenSources(1, &source.name);
        if (alGetError() != AL_NO_ERROR) break;
        _sources.push_back(source);
    }
    if (_groups.empty()) _groups.push_back({.count = sourceTotal()});
    if (!_sources.empty()) probeGain();
}

void CDSoundEngine::probeGain() {
    constexpr float probe = 0.7f;
    float gain = 0;
    alSourcef(_sources[0].name, AL_GAIN, probe);
    alGetSourcef(_sources[0].name, AL_GAIN, &gain);
    _getGainWorks = gain == probe;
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

// --- Another device ---

template <typename Step>
std::function<void()> CDSoundEngine::ifAlive(Step step) {
    return [weak = weak_from_this(), step] {
        if (const auto engine = weak.lock()) step(*engine);
    };
}

/// The buffers' sounds are decoded again on a worker. Until then all goes on in the old context, unheard.
void CDSoundEngine::followDevice() {
    const AudioContext context = AudioDevice::context(AudioDevice::User::EFFECTS);
    if (!context || context == _context) return;
    const auto sounds = std::make_shared<CDBufferTable::Sounds>(_buffers.files());
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::IO,
        [sounds] {
            for (auto& [file, pcm] : *sounds) pcm = decodeEffect(file);
        },
        ifAlive([context, sounds](CDSoundEngine& engine) { engine.moveTo(context, *sounds); }));
}

/// Makes one source like another of an earlier device, and starts it if that was playing a loop.
static void takeAfter(ALuint source, const AudioContext& earlier, ALuint model) {
    float pitch = 1, gain = 1, place[3] = {};
    ALint looping = 0, state = 0;
    {
        const AudioDevice::Scope scope(earlier);
        alGetSourcef(model, AL_PITCH, &pitch);
        alGetSourcef(model, AL_GAIN, &gain);
        alGetSourcefv(model, AL_POSITION, place);
        looping = sourceInteger(model, AL_LOOPING);
        state = sourceState(model);
    }
    alSourcef(source, AL_PITCH, pitch);
    alSourcef(source, AL_GAIN, gain);
    alSourcefv(source, AL_POSITION, place);
    alSourcei(source, AL_LOOPING, looping);
    // We only ever rewind sources. A loop that stands at its end was cut off with its device.
    if (!looping || state == AL_INITIAL) return;
    alSourcePlay(source);
    if (state == AL_PAUSED) alSourcePause(source);
}

void CDSoundEngine::moveTo(const AudioContext& context, const CDBufferTable::Sounds& sounds) {
    const bool isInterrupted = _context && !alcGetCurrentContext();
    if (!isInterrupted) alcMakeContextCurrent(context.get());
    const AudioDevice::Scope scope(context);
    const AudioContext earlier = std::exchange(_context, context);
    const std::vector<Source> models = std::exchange(_sources, {});
    _buffers.moveTo(context, sounds);
    generateSources();
    setMasterGain(_masterGain);
    _sources.resize(std::max(_sources.size(), models.size()));  // The groups count on them.
    for (size_t index = 0; index < models.size(); ++index) {
        _sources[index].reserved = models[index].reserved;
        if (attach(static_cast<int>(index), models[index].soundId)) {
            takeAfter(_sources[index].name, earlier, models[index].name);
        }
    }
}

// --- Buffers ---

static PcmData decodeFor(int soundId, const std::string& path) {
    consoleLog("Audio::CDSoundEngine - Loading openAL buffer xx %i %s", soundId, path.c_str());
    return decodeEffect(path);
}

bool CDSoundEngine::loadBuffer(int soundId, const std::string& path) {
    // Without a device every play of an effect comes here, and must not cost its decoding.
    return loadBufferFromData(soundId, functioning() ? decodeFor(soundId, path) : PcmData(), path);
}

bool CDSoundEngine::loadBufferFromData(int soundId, const PcmData& pcm, const std::string& file) {
    if (!functioning()) {
        consoleLog("Audio::CDSoundEngine - Loading buffer failed because sound engine state != functioning");
        return false;
    }
    if (_buffers.isLoaded(soundId) && !pcm.empty()) {
        consoleLog("Audio::CDSoundEngine - non empty buffer, regenerating");
        if (!unloadBuffer(soundId)) return false;
    }
    _lastErrorCode = _buffers.load(soundId, pcm, file);
    return _lastErrorCode == AL_NO_ERROR;
}

void CDSoundEngine::loadBuffersAsynchronously(const std::vector<CDBufferLoadRequest>& requests) {
    consoleLog("Audio::CDAsynchBufferLoader - loading buffers");
    _asynchLoadProgress = 0;
    AsyncTaskPool::ThreadTasks& worker = AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO);
    const float share = 1 / static_cast<float>(std::max<size_t>(requests.size(), 1));
    for (const CDBufferLoadRequest& request : requests) {
        // The tables belong to the main thread, which plays from them meanwhile.
        const auto pcm = std::make_shared<PcmData>();
        worker.enqueue([request, pcm] { *pcm = decodeFor(request.soundId, request.filePath); },
                       ifAlive([request, pcm, share](CDSoundEngine& engine) {
                           engine.loadBufferFromData(request.soundId, *pcm, request.filePath);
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
    if (!_buffers.isInTable(soundId)) {
        consoleLog("Audio::%s - soundId is outside array bounds, maybe you need to increase CD_MAX_BUFFERS", caller);
        return false;
    }
    if (!_buffers.isLoaded(soundId)) return true;
    if (!detach(soundId, caller, sparePlaying)) return false;
    _lastErrorCode = _buffers.unload(soundId, caller);
    return _lastErrorCode == AL_NO_ERROR;
}

/// True when no source holds the buffer any more.
bool CDSoundEngine::detach(int soundId, const char* caller, bool sparePlaying) {
    const AudioDevice::Scope scope(_context);
    bool isFree = true;
    for (int index = 0; index < sourceTotal(); ++index) {
        Source& source = _sources[index];
        if (source.soundId != soundId) continue;
        consoleLog("Audio::%s - Found attached source %i %i %i", caller, index, _buffers.nameOf(soundId), source.name);
        if (sparePlaying && sourceState(source.name) == AL_PLAYING) {
            isFree = false;
            continue;
        }
        alSourceRewind(source.name);
        alSourcei(source.name, AL_BUFFER, 0);
        source.soundId = -1;
    }
    return isFree;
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
    for (int place = 0; place < _groups[group].count; ++place) stopSound(_groups[group].first + place + 1);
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
    if (!_buffers.isLoaded(soundId)) return false;
    Source& source = _sources[sourceIndex];
    alGetError();
    // A paused one too: it would refuse the new buffer, and go on with its old sound.
    alSourceRewind(source.name);
    alSourcei(source.name, AL_BUFFER, static_cast<ALint>(_buffers.nameOf(soundId)));
    if (hasFailed()) return false;
    source.soundId = soundId;
    return true;
}

ALuint CDSoundEngine::playSound(int soundId, int group, float pitch, float pan, float gain, bool loop) {
    if (!enabled() || !_buffers.isLoaded(soundId) || (isGroup(group) && !_groups[group].enabled))
        return CD_PLAY_REFUSED;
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
        if (!hasFailed()) return *index + 1;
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
    if (functioning()) alSourceRewind(nameOf(source));
}

void CDSoundEngine::pauseSound(ALuint source) {
    if (functioning()) alSourcePause(nameOf(source));
}

void CDSoundEngine::resumeSound(ALuint source) {
    if (functioning() && sourceState(nameOf(source)) == AL_PAUSED) alSourcePlay(nameOf(source));
}

void CDSoundEngine::setSoundVolume(float volume, ALuint source) {
    if (functioning()) alSourcef(nameOf(source), AL_GAIN, std::max(lowestSoundVolume, volume));
}

void CDSoundEngine::stopAllSounds() {
    for (int source = 1; source <= sourceTotal(); ++source) stopSound(source);
}

void CDSoundEngine::pauseAllSounds() {
    for (int source = 1; source <= sourceTotal(); ++source) pauseSound(source);
}

void CDSoundEngine::resumeAllSounds() {
    for (int source = 1; source <= sourceTotal(); ++source) resumeSound(source);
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
