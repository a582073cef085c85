#pragma once

#include <map>
#include <string>

#include "base/Ref.h"
#include "script/ScriptCallback.h"
#include "voice/messages/RecordInfo.h"
#include "voice/messages/RecordMeter.h"
#include "voice/messages/VoicePlatform.h"

namespace engine {

/// Records voice messages to files and plays them, one thing at a time, with a status for scripts to poll. For the
/// main thread. Of two forms of an operation, the "Ex" one gives 0 or a code.
class SimpleSpeechEngine : public Ref {
public:
    enum class Status { IDLE = 0, RECORDING = 1, RECORD_ENDED = 3, PLAYING = 4, PLAY_PAUSED = 5, PLAY_ENDED = 6 };

    static SimpleSpeechEngine* getInstance();
    /// One that a script still holds works on, until the scripts end.
    static void destroyInstance();
    ~SimpleSpeechEngine() override;

    /// Saves a recording that runs, and ends a playback.
    bool startRecord(const std::string& path);
    int startRecordEx(const std::string& path);
    /// The record callback tells whether it was saved. Else an older file at that path stays as it was.
    bool endRecord(bool save);
    int endRecordEx(bool save);

    /// Refused while recording. `ratio` is the share of the length to leave out.
    bool startPlay(const std::string& path, float ratio);
    int startPlayEx(const std::string& path, float ratio);
    bool endPlay() { return stopPlayback("endPlay") == 0; }
    int endPlayEx() { return stopPlayback("endPlayEx"); }
    bool pausePlay();
    bool continuePlay();
    void setPlayVolume(float volume) { _audio.setVolume(volume > 0 ? volume : 0); }
    float getPlayVolume() const { return _audio.getVolume(); }
    /// Ends what runs; a recording is not saved.
    void clear();

    Status getSpeechStatus() const { return _status; }
    int getErrorCode() const { return _errorCode; }
    int getRecordTime() const { return _meter.milliseconds(); }
    int getRecordVolume() const { return _meter.volume(); }
    const std::string& getRecordingFile() const { return _recordingFile; }
    const std::string& getPlayingFile() const { return _playingFile; }

    /// Gets the path, and whether it was saved.
    void setRecordCallBack(ScriptCallback callback) { _recordCallback = std::move(callback); }
    void setRecordPermissionCallBack(ScriptCallback callback) { _permissionCallback = std::move(callback); }
    void setRecordPermissionCallBack2(ScriptCallback callback) { _secondPermissionCallback = std::move(callback); }
    /// For a platform that asks the player; 1 is yes.
    void onRequestRecordPermission(int result);

    RecordInfo getRecordInfo(const std::string& path) const;
    /// False for a file that plays over a second longer than it was recorded: somebody has swapped it.
    static bool checkRecordFile(const std::string& path, const RecordInfo& info);
    static void setCheckFile(int check);

private:
    SimpleSpeechEngine();

    bool isPlaying() const { return _status == Status::PLAYING || _status == Status::PLAY_PAUSED; }
    // These take the name of the public operation, for the log.
    int beginRecording(const std::string& name, const std::string& path);
    int beginPlayback(const std::string& name, const std::string& path, float ratio);
    int stopPlayback(const std::string& name);
    int endRunningRecording(bool save);
    int endRunningPlayback(const std::string& name);
    bool switchPlayback(const char* name, int (VoicePlatform::*operation)(), Status status);
    void forgetPlayingFile();

    void onPlayCallback();
    void onRecordSave(const std::string& path, bool isSaved);
    /// On the next frame, unless the scripts end before.
    void tellScripts(std::function<void()> task);
    void shutDown();

    Status _status = Status::IDLE;
    int _errorCode = 0;
    std::string _recordingFile;
    std::string _playingFile;
    std::string _lastPlayedFile;
    std::map<std::string, RecordInfo> _records;
    ScriptCallback _recordCallback;
    ScriptCallback _permissionCallback;
    ScriptCallback _secondPermissionCallback;
    std::shared_ptr<bool> _life = std::make_shared<bool>();  // Watched by the tasks on their way.
    RecordMeter _meter;
    VoicePlatform _audio;
};

}  // namespace engine
