#pragma once

#include <deque>
#include <mutex>
#include <string>
#include <string_view>

#include "voice/messages/VoiceDevices.h"

namespace engine {

/// Stands between voice files and a back end, which knows only samples and WAV files: it collects and saves what is
/// recorded, and decodes what is to be played. For the main thread. Its operations give 0 or a code.
class VoicePlatform {
public:
    struct Listener {
        /// On the recorder's thread.
        std::function<void(std::string_view pcm)> onRecordData;
        std::function<void(const std::string& path, bool isSaved)> onRecordSave;
        std::function<void()> onPlayEnd;
    };

    /// Not installed, or nothing plays.
    static constexpr int UNAVAILABLE = -99;

    ~VoicePlatform();

    void InitMacAudioFun(Listener listener);
    /// Ends what runs and writes what waits to be saved, without telling the listener.
    void ClearMacAudioFun();
    /// Turns to the installed real-time back end, if there is one, and back. Not while recording or playing.
    void InitRtFun();
    void ClearRtFun();

    int platform_startRecord(const std::string& path);
    /// The file is written when the scheduler next runs its tasks.
    int platform_endRecord(bool save);
    int platform_startPlay(const std::string& path, float ratio);
    int platform_pausePlay();
    int platform_restartPlay();
    int platform_endPlay();
    void setVolume(float volume);
    float getVolume() const;

private:
    struct Message {
        std::string path;
        std::string pcm;
    };

    VoiceEngineFunctionInterface& backEnd();
    void listenTo(VoiceEngineFunctionInterface& source);
    void logOperation(const char* name);
    int controlPlayback(const char* name, const char* step, int (VoiceEngineFunctionInterface::*operation)());
    void collect(std::string_view pcm);
    void saveSoon(Message message);
    static bool save(const Message& message);

    Listener _listener;
    bool _isRealTime = false;
    std::string _recordPath;
    std::string _playPath;
    std::shared_ptr<std::deque<Message>> _unsaved;  // Null while not installed; the tasks that save only watch it.
    std::mutex _pcmMutex;
    std::string _pcm;
    VoiceDevices _devices;
};

}  // namespace engine
