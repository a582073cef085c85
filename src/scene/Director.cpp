#include "scene/Director.h"

#include <map>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "base/log.h"
#include "math/Vec4.h"
#include "platform/ApplicationProtocol.h"
#include "platform/GLView.h"
#include "renderer/Renderer.h"
#include "scene/ActionManager.h"
#include "scene/EventDispatcher.h"
#include "scene/Scene.h"

namespace engine {

static std::multimap<int, std::function<void()>>& resetSteps() {
    static std::multimap<int, std::function<void()>> steps;
    return steps;
}

Director* Director::getInstance() {
    static Director* director = new Director;
    return director;
}

Director::Director()
    : _scheduler(Scheduler::getMain()),
      _actionManager(RefPtr<ActionManager>::adopt(new ActionManager)),
      _eventDispatcher(RefPtr<EventDispatcher>::adopt(new EventDispatcher)),
      _renderer(std::make_unique<Renderer>()) {
    initMatrixStack();
    _scheduler->scheduleUpdate(_actionManager.get(), INT_MIN, false);
}

void Director::addResetStep(int order, std::function<void()> step) {
    resetSteps().emplace(order, std::move(step));
}

void Director::reset() {
    if (_runningScene) {
        _runningScene->onExit();
        _runningScene->cleanup();
    }
    _runningScene = _nextScene = nullptr;
    _sceneStack.clear();
    _invalid = true;
    for (auto& [order, step] : resetSteps()) step();
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
}

// --- The frame ---

void Director::startAnimation() {
    _invalid = false;
}

void Director::mainLoop() {
    if (_purgeRequested) {
        _purgeRequested = false;
        reset();
        if (_view) _view->end();
        _view = nullptr;
        return;
    }
    if (_invalid) {
        if (_view) _view->pollEvents();
        return;
    }
    drawScene();
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
}

void Director::drawScene() {
    if (_view) _view->pollEvents();
    if (_invalid) return;
    if (ApplicationProtocol* application = ApplicationProtocol::getInstance()) {
        application->applicationUpdate(_deltaTime);
    }
    _scheduler->update(_deltaTime);
    _renderer->clear();
    if (_nextScene) setNextScene();
    pushMatrix(MATRIX_STACK_MODELVIEW);
    if (_runningScene) _runningScene->render(_renderer.get());
    _renderer->render(false);
    popMatrix(MATRIX_STACK_MODELVIEW);
    ++_totalFrames;
    if (_view) _view->swapBuffers();
}

void Director::setOpenGLView(GLView* view) {
    _view = view;
    if (!view) return;
    _winSize = view->getDesignResolutionSize();
    setProjection(_projection);
    _eventDispatcher->setEnabled(true);
}

// --- Scenes ---

void Director::runWithScene(Scene* scene) {
    pushScene(scene);
    startAnimation();
}

void Director::pushScene(Scene* scene) {
    _sendCleanupToScene = false;
    _sceneStack.pushBack(scene);
    _nextScene = scene;
}

void Director::replaceScene(Scene* scene) {
    if (!_runningScene) return runWithScene(scene);
    if (scene == _nextScene) return;
    if (_nextScene) {
        if (_nextScene->isRunning()) _nextScene->onExit();
        _nextScene->cleanup();
    }
    _sendCleanupToScene = true;
    _sceneStack.replace(_sceneStack.size() - 1, scene);
    _nextScene = scene;
}

void Director::popScene() {
    if (!_sceneStack.empty()) _sceneStack.popBack();
    if (_sceneStack.empty()) return end();
    _sendCleanupToScene = true;
    _nextScene = _sceneStack.back();
}

void Director::setNextScene() {
    if (_runningScene) {
        _runningScene->onExitTransitionDidStart();
        _runningScene->onExit();
        if (_sendCleanupToScene) _runningScene->cleanup();
    }
    _runningScene = _nextScene;
    _nextScene = nullptr;
    _runningScene->onEnter();
    _runningScene->onEnterTransitionDidFinish();
}

// --- Matrices and projection ---

void Director::initMatrixStack() {
    for (auto& stack : _matrices) stack.assign(1, Mat4::IDENTITY);
}

void Director::setProjection(int projection) {
    if (_winSize.width == 0 || _winSize.height == 0) {
        logDebugError("engine: warning, Director::setProjection() failed because size is 0");
        return;
    }
    Mat4& top = _matrices[MATRIX_STACK_PROJECTION].back();
    const float width = _winSize.width, height = _winSize.height;
    if (projection == PROJECTION_3D) {
        Mat4 lookAt;
        Mat4::createPerspective(60, width / height, 10, getZEye() + height / 2, &top);
        Mat4::createLookAt({width / 2, height / 2, getZEye()}, {width / 2, height / 2, 0}, {0, 1, 0}, &lookAt);
        top.multiply(lookAt);
        loadIdentityMatrix(MATRIX_STACK_MODELVIEW);
    } else if (projection == PROJECTION_2D) {
        Mat4::createOrthographicOffCenter(0, width, 0, height, -1024, 1024, &top);
        loadIdentityMatrix(MATRIX_STACK_MODELVIEW);
    }
    _projection = projection;
    _eventDispatcher->dispatchCustomEvent("director_projection_changed", this);
}

void Director::setDepthTest(bool on) {
    _renderer->setDepthTest(on);
}

Vec2 Director::convertToGL(const Vec2& point) const {
    const Mat4 transform = getMatrix(MATRIX_STACK_PROJECTION) * getMatrix(MATRIX_STACK_MODELVIEW);
    Vec4 clip(2 * point.x / _winSize.width - 1, 1 - 2 * point.y / _winSize.height, transform.m[14] / transform.m[15], 1);
    transform.getInversed().transformVector(&clip);
    return {clip.x / clip.w, clip.y / clip.w};
}

Vec2 Director::convertToUI(const Vec2& point) const {
    const Mat4 transform = getMatrix(MATRIX_STACK_PROJECTION) * getMatrix(MATRIX_STACK_MODELVIEW);
    Vec4 clip(point.x, point.y, 0, 1);
    transform.transformVector(&clip);
    return {_winSize.width * (clip.x / clip.w * 0.5f + 0.5f), _winSize.height * (0.5f - clip.y / clip.w * 0.5f)};
}

}  // namespace engine
