#pragma once

#include <string>

#include "voice/messages/VoiceEngineFunctionInterface.h"

namespace engine {

class Recorder;
class StreamPlayer;

/// The machine's own microphone and speakers. A recording and a playback may run at once.
class VoiceDevices : public VoiceEngineFunctionInterface {
public:
    static constexpr int NO_MICROPHONE = -98;

    VoiceDevices();
    ~VoiceDevices() override;

    void setRecordDataCallback(RecordDataCallback callback) override { _onRecordData = std::move(callback); }
    /// Told of every end, also of a stop.
    void setPlayEndCallback(PlayEndCallback callback) override { _onPlayEnd = std::move(callback); }
    int startRecord() override;
    int endRecord() override;
    /// From ratio x length, cut to whole seconds. 1 when there is no such file; what can't be heard ends at once.
    int startPlay(const char* wavPath, float ratio) override;
    int stopPlay() override;
    int pausePlay() override;
    int resumePlay() override;
    /// For this playback and the later ones.
    void setPlayVolume(float volume);

private:
    struct Playback {
        std::string path;
        std::unique_ptr<StreamPlayer> player;  // Null on a machine without sound.
    };

    StreamPlayer* player() const { return _playback ? _playback->player.get() : nullptr; }

    RecordDataCallback _onRecordData;
    PlayEndCallback _onPlayEnd;
    float _volume = 1;
    std::unique_ptr<Recorder> _recorder;
    std::shared_ptr<Playback> _playback;  // Only watched by others.
};

}  // namespace engine
