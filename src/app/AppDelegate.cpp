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

bool AppDelegate::applicationDidFinishLaunching() {
    PythonThread::setThreaded(true);
    WindowInput::install();
    Director* director = Director::getInstance();
    const Rect rect(0, 0, _windowWidth, _windowHeight);
    director->setOpenGLView(GLViewImpl::createWithRect("zuZezi", rect, false, 1));
    if (!director->getOpenGLView()) return false;
    director->getOpenGLView()->setInterceptWindowClose(true);
    StartPython(3);
    setAnimationInterval(static_cast<float>(1.0 / _framesPerSecond));
    LaunchScripts();
    return true;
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
