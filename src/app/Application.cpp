#include "app/Application.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <thread>
#include <utility>

#include "app/Console.h"
#include "base/RefPtr.h"
#include "files/FileUtils.h"
#include "files/withSlashes.h"
#include "platform/GLView.h"
#include "platform/Host.h"
#include "platform/SharedMemory.h"
#include "scene/Director.h"
#include "script/PythonHold.h"
#include "script/interpreter.h"
#include "services/crash/crashReporter.h"

namespace engine {

int Application::run() {
    Console console;
    initGLContextAttrs();
    if (!applicationDidFinishLaunching()) return 1;
    installCrashReporter();

    Director* director = Director::getInstance();
    const RefPtr<GLView> view = director->getOpenGLView();
    while (!view->windowShouldClose()) {
        // The new scripts may ask for the next restart while they start.
        if (std::exchange(_restartRequested, false)) applicationRestart();
        director->mainLoop();
        {
            const PythonHold hold;
            view->pollEvents();
            console.update();
        }
        sleepUntilNextFrame();
    }

    SharedMemory::getInstance().detach();
    uninstallCrashReporter();
    if (view->isOpenGLReady()) {
        director->end();
        director->mainLoop();
    }
    StopPython();
    return 0;
}

void Application::sleepUntilNextFrame() {
    const Clock::time_point due = _lastTurn + _frameInterval;
    const bool early = Clock::now() < due;
    if (early) std::this_thread::sleep_until(due);
    // A late awakening is made good in the next turn, a long frame isn't.
    _lastTurn = early ? due : Clock::now();
}

void Application::setAnimationInterval(float seconds) {
    // Scripts may pass anything, and the clock's arithmetic must not overflow.
    const float bounded = std::fmin(std::fmax(seconds, 0.0f), 3600.0f);
    _frameInterval = std::chrono::milliseconds(static_cast<int64_t>(bounded * 1000));
}

std::string Application::getCurrentLanguageCode() const {
    return host::preferredLanguages().front().substr(0, 2);
}

int Application::getCurrentLanguage() const {
    static constexpr std::string_view codes[] = {"en", "zh", "fr", "it", "de", "es", "nl", "ru", "ko", "ja",
                                                 "hu", "pt", "ar", "nb", "pl", "tr", "uk", "ro", "bg"};
    const std::string code = getCurrentLanguageCode();
    for (int number = 0; const std::string_view known : codes) {
        if (known == code) return number;
        ++number;
    }
    return 0;
}

std::string Application::getVersion() const {
    return host::bundleInfo("CFBundleShortVersionString");
}

void Application::setResourceRootPath(const std::string& path) {
    _resourceRootPath = path.ends_with('/') ? path : path + "/";
    FileUtils::getInstance()->addSearchPath(_resourceRootPath, true);
}

void Application::setStartupScriptFilename(std::string name) {
    _startupScriptFilename = withSlashes(std::move(name));
}

bool Application::openURL(const std::string& address) const {
    return host::openAddress(address);
}

}  // namespace engine
