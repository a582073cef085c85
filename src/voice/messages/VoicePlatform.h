#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

class AmrEncoder;
class Recorder;
class StreamPlayer;

/// Records from the machine's microphone to voice files, and plays such files. A recording and a playback may run at
/// once. For the main thread. Its operations give 0 or a code.
class VoicePlatform {
public:
    struct Listener {
        /// On the recorder's thread.
        std::function<void(std::string_view pcm)> onRecordData;
        std::function<void(const std::string& path, bool isSaved)> onRecordSave;
        /// Also after `platform_endPlay`.
        std::function<void()> onPlayEnd;
    };

    static constexpr int NO_MICROPHONE = -98;
    /// Not installed, or nothing plays.
    static constexpr int UNAVAILABLE = -99;

    VoicePlatform();
    ~VoicePlatform();

    void InitMacAudioFun(Listener listener);
    /// Ends what runs, without saving it or telling the listener.
    void ClearMacAudioFun();

    int platform_startRecord(const std::string& path);
    /// The file is written, and the listener told, before this returns. One that can't be written stays as it was.
    int platform_endRecord(bool save);
    /// From ratio x length, cut to whole seconds. What can't be heard ends in the next frame.
    int platform_startPlay(const std::string& path, float ratio);
    int platform_pausePlay();
    int platform_restartPlay();
    int platform_endPlay();
    void setVolume(float volume);
    float getVolume() const;

private:
    struct Playback {
        std::string path;
        std::unique_ptr<StreamPlayer> player;  // Null on a machine without sound.
    };

    bool hasPlayback(const char* operation, const char* step) const;
    StreamPlayer* player() const { return _playback ? _playback->player.get() : nullptr; }
    void finishPlayback();

    bool _isInstalled = false;
    Listener _listener;
    std::shared_ptr<Playback> _playback;  // Only watched by others.
    std::string _recordPath;
    std::unique_ptr<AmrEncoder> _recording;  // The recorder's thread feeds it.
    std::unique_ptr<Recorder> _recorder;
};

}  // namespace engine
