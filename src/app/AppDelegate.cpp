#include "app/AppDelegate.h"

#include "platform/glfw/GLViewImpl.h"
#include "scene/Director.h"
#include "scene/WindowInput.h"
#include "script/PythonEngine.h"
#include "script/PythonHold.h"

namespace engine {

int AppDelegate::run() {
    return Application::run();
}

void AppDelegate::initGLContextAttrs() {
    GLView::setGLContextAttrs({8, 8, 8, 8, 24, 8});
}

static Director& director() {
    return *Director::getInstance();
}

bool AppDelegate::applicationDidFinishLaunching() {
    PythonThread::setThreaded(true);
    WindowInput::install();
    if (!director().getOpenGLView()) {
        const Rect rect(0, 0, _windowWidth, _windowHeight);
        director().setOpenGLView(GLViewImpl::createWithRect("zuZezi", rect, false, 1));
    }
    if (!director().getOpenGLView()) return false;
    director().getOpenGLView()->setInterceptWindowClose(true);

    StartPython(3);
    director().setDisplayStats(false);
    director().setAnimationInterval(static_cast<float>(1.0 / _framesPerSecond));
    LaunchScripts();
    return true;
}

void AppDelegate::applicationDidEnterBackground() {
    director().getScriptHooks().applicationDidEnterBackground();
    director().stopAnimation();
}

void AppDelegate::applicationWillEnterForeground() {
    director().getScriptHooks().applicationWillEnterForeground();
    director().startAnimation();
}

void AppDelegate::applicationDidReceiveMemoryWarning() {
    director().receiveMemoryWarning();
}

void AppDelegate::applicationWillTerminate() {
    director().getScriptHooks().applicationWillTerminate();
}

bool AppDelegate::applicationBackgroundFetch() {
    return director().getScriptHooks().backgroundFetch();
}

void AppDelegate::applicationUpdate(float frameTime) {
    _scriptClock += frameTime;
    CallMainLoop(_scriptClock);
}

void AppDelegate::applicationRestart() {
    _scriptClock = 0;
    RestartScripts();
}

}  // namespace engine
