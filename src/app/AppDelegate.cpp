#include "app/AppDelegate.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <set>
#include <string>

#include "app/director.h"
#include "app/workingCopy.h"
#include "audio/NotificationCenter.h"
#include "audio/banks/WwiseEngine.h"
#include "base/Configuration.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "files/IniDocument.h"
#include "files/trimmed.h"
#include "files/withSlashes.h"
#include "platform/Host.h"
#include "platform/glfw/GLViewImpl.h"
#include "scene/events/WindowInput.h"
#include "script/PythonHold.h"
#include "script/interpreter.h"
#include "text/StatisticsDisplay.h"

namespace engine {

int AppDelegate::run() {
    initPaths();
    return Application::run();
}

/// People write "FPS = 30".
static std::map<std::string, std::string> settingsIn(const IniDocument& file) {
    static const std::set<std::string> known{"ResPath",      "ScriptPath", "FPS",       "WindowWidth",
                                             "WindowHeight", "IsIpad",     "IsIphone5", "IsFullRun"};
    std::map<std::string, std::string> settings;
    for (const auto& [key, value] : file.getSection("Default")) {
        const std::string name(trimmed(key));
        if (!known.contains(name)) log("PlatformConfig.ini: nothing is known by the name \"%s\"", name.c_str());
        settings.emplace(name, trimmed(value));
    }
    return settings;
}

void AppDelegate::initPaths() {
    FileUtils* files = FileUtils::getInstance();
    const std::string bundle = files->getResourceRootPath();
    const std::string contents = bundle + "Contents/Resources/";
    std::string resources = contents + "Resources";
    std::string scripts = contents + "Script";

    if (IniDocument file; file.load(contents + "PlatformConfig.ini")) {
        const std::map<std::string, std::string> settings = settingsIn(file);
        readSettings(settings);
        const auto pathOf = [&](const char* key, std::string& path) {
            const auto value = settings.find(key);
            if (value == settings.end()) return;
            path = withSlashes(value->second.starts_with('/') ? value->second : bundle + value->second);
        };
        pathOf("ResPath", resources);
        pathOf("ScriptPath", scripts);
        if (scripts.ends_with('/')) scripts.pop_back();
    } else {
        // A game without settings runs from a copy that it can update.
        log("Home Directory : %s/", host::homeFolder().c_str());
        const std::string copy = contents + "Documents/";
        CheckVersionAndCopy(contents, copy);
        if (files->isDirectoryExist(copy + "Script")) {
            resources = copy + "Resources";
            scripts = copy + "Script";
        } else {
            log("The game runs without a copy: none can be made in %s", contents.c_str());
        }
        std::printf("dir=%s\n", contents.c_str());
    }
    files->setResourceRootPath(resources);
    files->addSearchPath(contents + "Resources");
    files->setScriptPath(scripts);
}

void AppDelegate::readSettings(const std::map<std::string, std::string>& settings) {
    const auto numberOf = [&settings](const char* key, int otherwise) {
        const auto value = settings.find(key);
        return value == settings.end() ? otherwise : std::atoi(value->second.c_str());
    };
    const int framesPerSecond = numberOf("FPS", _framesPerSecond);
    if (framesPerSecond >= 1 && framesPerSecond <= 100) _framesPerSecond = static_cast<uint8_t>(framesPerSecond);
    _windowWidth = static_cast<uint16_t>(numberOf("WindowWidth", _windowWidth));
    _windowHeight = static_cast<uint16_t>(numberOf("WindowHeight", _windowHeight));
    host::pretendedDevice = {numberOf("IsIpad", 0) != 0, numberOf("IsIphone5", 0) != 0};
}

void AppDelegate::initGLContextAttrs() {
    GLView::setGLContextAttrs({8, 8, 8, 8, 24, 8});
}

bool AppDelegate::applicationDidFinishLaunching() {
    // The resource folder is settled by now. Never deleted: the first record may come at the very end.
    static const auto* const logFolder = new std::string(FileUtils::getInstance()->getResourceRootPath());
    logHooks.folder = [] { return *logFolder; };
    PythonThread::setThreaded(true);
    WindowInput::install();
    StatisticsDisplay::install();
    if (!director().getOpenGLView()) {
        const Rect rect(0, 0, _windowWidth, _windowHeight);
        director().setOpenGLView(GLViewImpl::createWithRect("zuZezi", rect, false, 1));
    }
    if (!director().getOpenGLView()) return false;
    director().getOpenGLView()->setInterceptWindowClose(true);

    StartPython(3);
    director().setDisplayStats(false);
    // A restart goes back to this setting.
    Configuration::getInstance()->setValue("engine.fps", static_cast<int>(_framesPerSecond));
    director().setAnimationInterval(static_cast<float>(1.0 / _framesPerSecond));
    LaunchScripts();
    if (!director().isAnimating()) {
        log("The game stands still until its scripts run a scene or call StartAnimation of the director.");
    }
    return true;
}

void AppDelegate::applicationDidEnterBackground() {
    director().getScriptHooks().applicationDidEnterBackground();
    NotificationCenter::getInstance().post(applicationWillResignActiveNotification);
    director().stopAnimation();
}

void AppDelegate::applicationWillEnterForeground() {
    director().getScriptHooks().applicationWillEnterForeground();
    NotificationCenter::getInstance().post(applicationDidBecomeActiveNotification);
    director().startAnimation();
}

void AppDelegate::applicationDidReceiveMemoryWarning() {
    director().receiveMemoryWarning();
}

void AppDelegate::applicationWillTerminate() {
    director().getScriptHooks().applicationWillTerminate();
    NotificationCenter::getInstance().post(applicationWillTerminateNotification);
    WwiseEngine::onShutdown();
}

bool AppDelegate::applicationBackgroundFetch() {
    return director().getScriptHooks().backgroundFetch();
}

void AppDelegate::applicationUpdate(float frameTime) {
    _scriptClock += frameTime;
    CallMainLoop(_scriptClock);
    WwiseEngine::onFrame();
}

void AppDelegate::applicationRestart() {
    _scriptClock = 0;
    RestartScripts();
}

}  // namespace engine
