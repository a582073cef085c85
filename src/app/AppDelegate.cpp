#include "app/AppDelegate.h"

#include "platform/glfw/GLViewImpl.h"
#include "scene/Director.h"

namespace engine {

int AppDelegate::run() {
    return Application::run();
}

void AppDelegate::initGLContextAttrs() {
    GLView::setGLContextAttrs({8, 8, 8, 8, 24, 8});
}

bool AppDelegate::applicationDidFinishLaunching() {
    Director* director = Director::getInstance();
    const Rect rect(0, 0, _windowWidth, _windowHeight);
    director->setOpenGLView(GLViewImpl::createWithRect("zuZezi", rect, false, 1));
    if (!director->getOpenGLView()) return false;
    director->getOpenGLView()->setInterceptWindowClose(true);
    setAnimationInterval(static_cast<float>(1.0 / _framesPerSecond));
    return true;
}

void AppDelegate::applicationUpdate(float frameTime) {
    _scriptClock += frameTime;
}

void AppDelegate::applicationRestart() {
    _scriptClock = 0;
}

}  // namespace engine
