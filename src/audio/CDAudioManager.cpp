#include "audio/CDAudioManager.h"

#include <utility>

#include "audio/AudioDevice.h"
#include "audio/NotificationCenter.h"
#include "audio/consoleLog.h"
#include "base/AsyncTaskPool.h"

namespace engine {

static CDAudioManager* manager = nullptr;
static CDAudioManager::Mode configuredMode = CDAudioManager::Mode::MUSIC_UNLESS_OTHER_AUDIO;
static bool isInitialising = false;

static void tell(const char* text) {
    consoleLog("Audio::CDAudioManager - %s", text);
}

CDAudioManager& CDAudioManager::sharedManager() {
    if (manager) return *manager;
    manager = new CDAudioManager(configuredMode);
    isInitialising = false;
    NotificationCenter::getInstance().post(kCDN_AudioManagerInitialised);
    return *manager;
}

CDAudioManager::State CDAudioManager::sharedManagerState() {
    if (manager) return State::INITIALISED;
    return isInitialising ? State::INITIALISING : State::NOT_INITIALISED;
}

void CDAudioManager::configure(Mode mode) {
    configuredMode = mode;
}

void CDAudioManager::initAsynchronously(Mode mode) {
    if (sharedManagerState() != State::NOT_INITIALISED) return;
    isInitialising = true;
    configure(mode);
    const auto context = std::make_shared<AudioContext>();  // Held until the manager has its own.
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::IO, [context] { *context = AudioDevice::context(AudioDevice::User::EFFECTS); },
        [context] {
            if (isInitialising) sharedManager();
        });
}

void CDAudioManager::end() {
    isInitialising = false;
    delete std::exchange(manager, nullptr);
}

CDAudioManager::CDAudioManager(Mode mode) {
    setMode(mode);
    _soundEngine = std::make_shared<CDSoundEngine>();
    addAudioInterruptTarget(_soundEngine);
    for (auto& channel : _channels) {
        channel = std::make_shared<CDLongAudioSource>();
        addAudioInterruptTarget(channel);
    }
    backgroundMusic().cdAudioSourceDidFinishPlaying = [this] {
        tell("audio manager got told background music finished");
        if (const auto listener = _onCompletion) listener();
    };
    NotificationCenter::getInstance().addObserver(this, kCDN_BadAlContext, [this] { badAlContextHandler(); });
}

CDAudioManager::~CDAudioManager() {
    tell("deallocating");
    NotificationCenter::getInstance().removeObserver(this);
}

void CDAudioManager::setMode(Mode mode) {
    _mode = mode;
    switch (mode) {
        case Mode::EFFECTS_ONLY:
            return tell("Audio will be shared");
        case Mode::EFFECTS_PLUS_MUSIC:
            return tell(" Audio will be exclusive");
        case Mode::MEDIA_PLAYBACK:
            return tell(" Media playback mode, audio will be exclusive");
        case Mode::PLAY_AND_RECORD:
            return tell(" Play and record mode, audio will be exclusive");
        default:
            return tell("Other audio is not playing audio will be exclusive");
    }
}

// --- Music ---

CDLongAudioSource& CDAudioManager::audioSourceLoad(const std::string& path, size_t channel) {
    CDLongAudioSource& source = audioSourceForChannel(channel);
    source.load(path);
    return source;
}

bool CDAudioManager::mayPlayMusic(const char* operation) const {
    if (willPlayBackgroundMusic() && !mute()) return true;
    consoleLog("Audio::CDAudioManager - %s bgm aborted because audio is not exclusive or sound is muted", operation);
    return false;
}

void CDAudioManager::playBackgroundMusic(const std::string& path, bool loop) {
    CDLongAudioSource& music = audioSourceLoad(path, 0);
    music.stop();
    music.setNumberOfLoops(loop ? -1 : 0);
    if (mayPlayMusic("play")) music.play();
}

void CDAudioManager::resumeBackgroundMusic() {
    if (mayPlayMusic("resume")) backgroundMusic().resume();
}

// --- The application's life ---

void CDAudioManager::setResignBehavior(ResignBehavior behavior, bool autoHandle) {
    _resignBehavior = behavior;
    if (!autoHandle) return;
    NotificationCenter& center = NotificationCenter::getInstance();
    center.addObserver(this, applicationWillResignActiveNotification, [this] { applicationWillResignActive(); });
    center.addObserver(this, applicationDidBecomeActiveNotification, [this] { applicationDidBecomeActive(); });
    center.addObserver(this, applicationWillTerminateNotification, [this] { applicationWillTerminate(); });
}

void CDAudioManager::applicationWillResignActive() {
    _resigned = true;
    for (const auto& channel : _channels) {
        if (_resignBehavior == ResignBehavior::STOP) channel->stop();
        if (_resignBehavior == ResignBehavior::STOP_AND_RESUME) channel->systemPause();
    }
    tell("handled resign active");
}

void CDAudioManager::applicationDidBecomeActive() {
    if (!std::exchange(_resigned, false)) return;
    setMode(_mode);
    if (_resignBehavior == ResignBehavior::STOP_AND_RESUME && willPlayBackgroundMusic()) {
        for (const auto& channel : _channels) channel->systemResume();
    }
    tell("audio manager handled become active");
}

void CDAudioManager::applicationWillTerminate() {
    tell("audio manager handling terminate");
    backgroundMusic().stop();
}

// --- Interruptions ---

void CDAudioManager::audioSessionInterrupted() {
    if (std::exchange(_interrupted, true)) return;
    tell("Audio session interrupted");
    if (!alcGetCurrentContext()) return;
    tell("Setting OpenAL context to NULL");
    alcMakeContextCurrent(nullptr);
}

void CDAudioManager::audioSessionResumed() {
    if (!std::exchange(_interrupted, false)) return;
    tell("Audio session resumed");
    if (alcGetCurrentContext()) return;
    tell("Restoring OpenAL context");
    alcMakeContextCurrent(_soundEngine->openALContext());
}

void CDAudioManager::badAlContextHandler() {
    if (!_interrupted || alcGetCurrentContext()) return;
    tell("bad OpenAL context detected, attempting to resume audio session");
    audioSessionResumed();
}

}  // namespace engine
