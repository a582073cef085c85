#pragma once

#include <array>
#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "audio/AudioDevice.h"
#include "base/Data.h"

namespace engine {

class AudioReader;

/// Plays a long sound. A thread of its own decodes it two seconds ahead, so that it starts at once however long it is,
/// and no slow frame is heard. When its device is lost it goes on from there on the next one. What isn't a loop waits
/// only some seconds for that, and then ends. For the main thread.
class StreamPlayer {
public:
    /// A resource, loose or packed. Null when it is no sound that can be played, and on a machine without sound.
    static std::unique_ptr<StreamPlayer> open(AudioDevice::User user, const std::string& name);
    /// The same for the bytes of a whole file.
    static std::unique_ptr<StreamPlayer> open(AudioDevice::User user, Data file);
    /// The same for any other sound. The file is what the reader reads, if that isn't the reader's own.
    static std::unique_ptr<StreamPlayer> open(AudioDevice::User user, std::unique_ptr<AudioReader> reader,
                                              Data file = {});
    ~StreamPlayer();

    /// From where it stands: the start, a place sought, or where it was paused.
    void play();
    void pause();
    /// Only what is paused goes on.
    void resume();
    /// Goes back to the start too.
    void stop();
    bool isPlaying() const;
    bool isPaused() const;

    // In seconds.
    void seek(double time);
    double position() const;
    double duration() const;

    void setVolume(float volume);
    void setLooping(bool looping);
    /// Called on the main thread when the sound has reached its end; it may delete the player. Not for a sound that was
    /// stopped, and not when the player was started again or deleted meanwhile.
    void setFinishCallback(std::function<void()> callback);

private:
    enum class State { STOPPED, PLAYING, PAUSED };
    using Lock = std::unique_lock<std::mutex>;

    StreamPlayer(AudioDevice::User user, AudioContext context, Data file, std::unique_ptr<AudioReader> reader);

    void followDevice();

    // With the mutex held.
    void makeSource();
    void deleteSource();
    int64_t currentFrame() const;
    void moveTo(int64_t frame);
    void dropPendingFinish();

    // The decoding thread.
    void run();
    bool hasDevice();
    void reclaimBuffers();
    void queueNextPiece(Lock& lock);
    size_t decodePiece(std::optional<int64_t> from, bool looping);
    void keepSounding();
    void finish();

    const AudioDevice::User _user;
    const Data _file;
    const std::unique_ptr<AudioReader> _reader;  // Only the thread decodes with it.
    const int _rate;
    std::vector<int16_t> _samples;  // The thread's.

    // Guards all below it. Never held while decoding.
    mutable std::mutex _mutex;
    std::condition_variable _changed;
    AudioContext _context;
    ALuint _source = 0;
    std::array<ALuint, 16> _buffers{};
    State _state = State::STOPPED;
    float _volume = 1;
    bool _looping = false;
    bool _quit = false;
    std::deque<int64_t> _queued;  // The first frame of each piece in the source's queue.
    std::vector<ALuint> _freeBuffers;
    int64_t _nextFrame = 0;   // To be decoded; it counts on through the turns of a loop.
    int64_t _heardFrame = 0;  // As long as there was a device.
    int _turnsWithoutDevice = 0;
    bool _mustSeek = false;
    bool _isAllQueued = false;
    std::shared_ptr<std::function<void()>> _finishCallback;

    std::thread _thread;
};

}  // namespace engine
