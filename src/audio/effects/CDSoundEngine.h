#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "audio/CDAudioInterruptProtocol.h"
#include "audio/effects/CDBufferTable.h"

namespace engine {

class CDSoundSource;

// What playSound answers in place of a source.
inline constexpr ALuint CD_PLAY_REFUSED = 0xFEEDBAB;
inline constexpr ALuint CD_PLAY_NO_SOURCE = 0xFEEDFAC;

struct CDBufferLoadRequest {
    int soundId;
    std::string filePath;
};

/// Plays the effects of its table of buffers on up to 32 sources, which stand in groups and are taken in turn. Its
/// context is the one that the whole process has as current. On another device it goes on: the loops play again there.
/// Main thread only, and held by a shared_ptr: reserved sources and background loads may outlive it.
class CDSoundEngine : public CDAudioInterruptProtocol, public std::enable_shared_from_this<CDSoundEngine> {
public:
    /// For engines made later. Only logged: the device chooses its rate itself.
    static void setMixerSampleRate(float rate);

    CDSoundEngine();
    ~CDSoundEngine() override;

    /// False on a machine without sound: then nothing loads or plays.
    bool functioning() const { return _context != nullptr; }
    ALCcontext* openALContext() const { return _context.get(); }
    ALenum lastErrorCode() const { return _lastErrorCode; }
    bool getGainWorks() const { return _getGainWorks; }

    // Buffers. The table grows to hold the id.
    bool loadBuffer(int soundId, const std::string& path);
    /// For another device the sound is decoded again from its file.
    bool loadBufferFromData(int soundId, const PcmData& pcm, const std::string& file = {});
    /// Decodes on a worker, and posts kCDN_AsynchLoadComplete after the last.
    void loadBuffersAsynchronously(const std::vector<CDBufferLoadRequest>& requests);
    float asynchLoadProgress() const { return _asynchLoadProgress; }
    void setAsynchLoadProgress(float progress) { _asynchLoadProgress = progress; }
    /// Cuts off what plays it.
    bool unloadBuffer(int soundId);
    /// Unloads it unless it plays.
    bool removeUnusedSounds(int soundId);
    bool validateBufferId(int soundId) const { return _buffers.find(soundId); }
    // -1 for what isn't loaded.
    float bufferDurationInSeconds(int soundId) const { return ofBuffer(soundId, &CDBufferTable::Buffer::seconds); }
    int bufferSizeInBytes(int soundId) const { return ofBuffer(soundId, &CDBufferTable::Buffer::size); }
    int bufferFrequencyInHertz(int soundId) const { return ofBuffer(soundId, &CDBufferTable::Buffer::rate); }

    // Groups. At first there is one, of all sources.
    int sourceTotal() const { return static_cast<int>(_sources.size()); }
    size_t sourceGroupTotal() const { return _groups.size(); }
    /// Stops all sounds. False, and no change, when the sizes add up to more sources than there are.
    bool defineSourceGroups(std::span<const int> sizes);
    /// Such a group refuses a sound rather than cutting one off.
    void setSourceGroupNonInterruptible(int group, bool nonInterruptible);
    void setSourceGroupEnabled(int group, bool enabled);
    bool sourceGroupEnabled(int group) const { return isGroup(group) && _groups[group].enabled; }
    void stopSourceGroup(int group);

    /// Gives the number of the source that plays it, or one of the two codes. The pan is the x coordinate of a mono
    /// sound.
    ALuint playSound(int soundId, int group, float pitch, float pan, float gain, bool loop);
    /// Reserves a source for as long as the result lives; null when none is free.
    std::shared_ptr<CDSoundSource> soundSourceForSound(int soundId, int group);
    void stopSound(ALuint source);
    void pauseSound(ALuint source);
    void resumeSound(ALuint source);
    void setSoundVolume(float volume, ALuint source);
    void stopAllSounds();
    void pauseAllSounds();
    void resumeAllSounds();

    float masterGain() const { return _masterGain; }
    void setMasterGain(float gain);

private:
    friend class CDSoundSource;

    /// Scripts know it by its place, counted from 1: its name may be another on the next device.
    struct Source {
        ALuint name = 0;
        int soundId = -1;
        bool reserved = false;
    };
    /// A slice of the sources.
    struct Group {
        int first = 0;
        int count = 0;
        int next = 0;
        bool enabled = true;
        bool nonInterruptible = false;
    };

    void onMuteChanged() override { setMasterGain(_masterGain); }
    void onEnabledChanged() override;

    void generateSources();
    void probeGain();
    void followDevice();
    void moveTo(const AudioContext& context, const CDBufferTable::Sounds& sounds);
    template <typename Step>
    std::function<void()> ifAlive(Step step);

    template <typename Value>
    Value ofBuffer(int soundId, Value CDBufferTable::Buffer::*attribute) const {
        const CDBufferTable::Buffer* buffer = _buffers.find(soundId);
        return buffer ? buffer->*attribute : -1;
    }
    bool unload(int soundId, const char* caller, bool sparePlaying);
    bool detach(int soundId, const char* caller, bool sparePlaying);
    ALuint nameOf(ALuint source) const { return source - 1 < _sources.size() ? _sources[source - 1].name : 0; }
    bool isGroup(int group) const { return group >= 0 && group < std::ssize(_groups); }
    Group* findGroup(int group, const char* operation);
    std::optional<int> takeSource(int group);
    bool attach(int sourceIndex, int soundId);
    /// Did OpenAL report an error since it was last asked?
    bool hasFailed();
    static void reportLostContext(const char* caller);

    AudioContext _context;
    CDBufferTable _buffers;
    std::vector<Source> _sources;
    std::vector<Group> _groups;
    float _masterGain = 1;
    float _asynchLoadProgress = 0;
    ALenum _lastErrorCode = AL_NO_ERROR;
    bool _getGainWorks = false;
};

}  // namespace engine
