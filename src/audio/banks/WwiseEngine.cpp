#include "audio/banks/WwiseEngine.h"

#include <utility>

#include "audio/NotificationCenter.h"
#include "audio/banks/ScriptNotices.h"
#include "audio/banks/SoundEngine.h"
#include "base/StringUtils.h"
#include "base/log.h"
#include "base/once.h"
#include "scene/Director.h"

namespace engine {

using namespace wwise;

static WwiseEngine* instance = nullptr;

static void addResetSteps() {
    // Before the task pool's end delivers what is still on its way, and before the files go that a load may read.
    Director::addResetStep(ResetStep::SCRIPTS, [] {
        if (WwiseEngine* engine = WwiseEngine::running()) engine->library().tasks().finishAll();
        ScriptNotices::getInstance().clear();
    });
}

WwiseEngine* WwiseEngine::getInstance() {
    once([] { addResetSteps(); });
    if (!instance) instance = new WwiseEngine;
    if (!instance->isInitialised() && !instance->_isShutDown) instance->init();
    return instance;
}

bool WwiseEngine::hasInstance() {
    return instance;
}

void WwiseEngine::destroyInstance() {
    delete std::exchange(instance, nullptr);
    ScriptNotices::getInstance().clear();
}

WwiseEngine* WwiseEngine::running() {
    return instance && instance->isInitialised() ? instance : nullptr;
}

void WwiseEngine::onFrame() {
    if (instance) getInstance()->render();
}

void WwiseEngine::onShutdown() {
    if (!instance) return;
    instance->termWwise();
    instance->_isShutDown = true;
    ScriptNotices::getInstance().clear();
}

template <typename Unit>
static long timeSince(std::chrono::steady_clock::time_point start) {
    return std::chrono::duration_cast<Unit>(std::chrono::steady_clock::now() - start).count();
}

bool WwiseEngine::init() {
    const Clock::time_point start = Clock::now();
    log("WwiseEngine::init,ambient1100, xcode7 2017.7.27.15:26");
    if (debugMode) log("WwiseEngine::getDefaultSettings 1=%lu, count=%u", 0ul, maxPoolCount);

    const std::string failure = initWwise();
    const long seconds = timeSince<std::chrono::seconds>(start);
    if (!failure.empty()) {
        logError("WwiseEngine::init error=[%s],%ld", failure.c_str(), seconds);
        termWwise();
        return false;
    }
    if (debugMode) log("WwiseEngine::init time=%ld", seconds);
    _lastRender = Clock::now();
    return true;
}

std::string WwiseEngine::initWwise() {
    log("WwiseEngine::initWwise 2017.9.7.15.13");
    const auto reached = [start = Clock::now()](int stage) {
        if (debugMode) log("WwiseEngine::initWwise %d=%ld", stage, timeSince<std::chrono::milliseconds>(start));
    };
    enum Stage { MEMORY = 1, STREAM, DEVICE, SOUND, MUSIC, ALL = 8 };

    if (maxPoolCount == 0) return StringUtils::format("AK::MemoryMgr::Init() returned AKRESULT %d", NOT_INITIALISED);
    reached(MEMORY);
    _files = std::make_unique<BankFiles>();
    reached(STREAM);
    // A machine without sound is no failure: banks load there, and nothing plays.
    const AudioContext context = AudioDevice::context(AudioDevice::User::BANKS);
    _library = std::make_unique<BankLibrary>(context);
    reached(DEVICE);
    _player = std::make_unique<BankPlayer>(*_library, context);
    NotificationCenter::getInstance().addObserver(this, audioDeviceOpened, [this] { followDevice(); });
    reached(SOUND);
    reached(MUSIC);  // The same player plays it.
    reached(ALL);
    return "";
}

void WwiseEngine::termWwise() {
    NotificationCenter::getInstance().removeObserver(this);
    _player.reset();
    _library.reset();
    _files.reset();
}

/// Until all is decoded again, calls act in the old context, unheard.
void WwiseEngine::followDevice() {
    const AudioContext context = AudioDevice::context(AudioDevice::User::BANKS);
    if (!context || context == _player->context()) return;
    _library->tasks().runInBackground(_library->moveTo(context), [this, context](Result) { _player->moveTo(context); });
}

void WwiseEngine::render() {
    if (!isInitialised()) return;
    // By the clock, as the sounds themselves: a game may slow its own time down, and may render more than once a frame.
    const Clock::time_point now = Clock::now();
    _player->update(std::chrono::duration<float>(now - std::exchange(_lastRender, now)).count());
}

int WwiseEngine::addBasePath(const std::string& path) {
    if (!isInitialised()) return -1;
    _files->addBasePath(path);
    return DONE;
}

int WwiseEngine::setCurrentLanguage(const std::string& language) {
    if (!isInitialised()) return -1;
    _files->setLanguage(language);
    return DONE;
}

int WwiseEngine::setInitBnk(const std::string& name) {
    return isInitialised() ? static_cast<int>(SoundEngine::LoadBank(name)) : -1;
}

}  // namespace engine
