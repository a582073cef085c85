#include "app/Application.h"

#include <chrono>
#include <csignal>
#include <string_view>
#include <thread>

#include "base/RefPtr.h"
#include "platform/GLView.h"
#include "platform/Host.h"
#include "scene/Director.h"
#include "script/interpreter.h"
#include "script/PythonHold.h"

namespace engine {

// The clock must not jump when the player sets the time of day.
static int64_t now() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

int Application::run() {
    initGLContextAttrs();
    if (!applicationDidFinishLaunching()) return 1;
    // A peer that hangs up must not end the game.
    std::signal(SIGPIPE, SIG_IGN);

    Director* director = Director::getInstance();
    const RefPtr<GLView> view = director->getOpenGLView();
    while (!view->windowShouldClose()) {
        if (_restartRequested) {
            applicationRestart();
            _restartRequested = false;
        }
        director->mainLoop();
        {
            const PythonHold hold;
            view->pollEvents();
        }
        sleepUntilNextFrame();
    }

    std::signal(SIGPIPE, SIG_DFL);
    applicationWillTerminate();
    if (view->isOpenGLReady()) {
        director->end();
        director->mainLoop();
    }
    StopPython();
    return 0;
}

void Application::sleepUntilNextFrame() {
    const int64_t left = _frameInterval + _lastTurn - now();
    if (left > 0) std::this_thread::sleep_for(std::chrono::milliseconds(left));
    _lastTurn = now();
}

void Application::setAnimationInterval(float seconds) {
    _frameInterval = static_cast<int64_t>(seconds * 1000);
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

bool Application::openURL(const std::string& address) const {
    return host::openAddress(address);
}

}  // namespace engine
