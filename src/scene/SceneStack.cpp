#include "scene/SceneStack.h"

#include <utility>

#include "scene/Camera.h"
#include "scene/Scene.h"

namespace engine {

SceneStack::SceneStack() = default;
SceneStack::~SceneStack() = default;

void SceneStack::runWithScene(Scene* scene) {
    if (_scenes.empty() || _scenes.back() != scene) pushScene(scene);
    startAnimation();
}

void SceneStack::pushScene(Scene* scene) {
    _scenes.pushBack(scene);
    showTop();
}

void SceneStack::replaceScene(Scene* scene) {
    if (!_runningScene) return runWithScene(scene);
    if (scene == _nextScene) return;
    // The stack is empty when the last scene was popped in this very frame.
    if (!_scenes.empty()) dropTop();
    pushScene(scene);
}

void SceneStack::popScene() {
    if (!_scenes.empty()) dropTop();
    if (_scenes.empty()) return end();
    showTop();
}

void SceneStack::popToSceneStackLevel(int level) {
    if (level <= 0) return end();
    if (level >= _scenes.size()) return;
    while (_scenes.size() > level) {
        // A transition still shows one that lies beneath it.
        Scene* top = _scenes.back();
        if (top != _runningScene && top->isRunning()) top->onExit();
        dropTop();
    }
    showTop();
}

/// What is shown leaves when the next scene takes over. What came and went within a frame is cleaned up at once.
void SceneStack::dropTop() {
    const RefPtr<Scene> scene = _scenes.back();
    _scenes.popBack();
    if (!scene->isRunning() && !_scenes.contains(scene)) scene->cleanup();
}

/// A scene that is still shown, since those above it came in this very frame, simply goes on.
void SceneStack::showTop() {
    Scene* scene = _scenes.back();
    _nextScene = scene == _runningScene ? nullptr : scene;
}

/// Whether it has come to its end or not: afterwards the scene that it led to runs, and has its place on the stack.
void SceneStack::endTransition() {
    if (!_runningScene || !_runningScene->isTransition()) return;
    const RefPtr<Scene> transition = _runningScene;
    const RefPtr<Scene> shown = transition->finishAtOnce();
    transition->onExitTransitionDidStart();
    transition->onExit();
    transition->cleanup();
    _runningScene = shown;
    if (const ssize_t place = _scenes.getIndex(transition); place >= 0) _scenes.replace(place, shown);
}

void SceneStack::setNextScene() {
    if (!_nextScene) return;
    const RefPtr<Scene> next = std::exchange(_nextScene, nullptr);
    endTransition();
    const RefPtr<Scene> last = _runningScene;
    if (next == last) return;
    _sendCleanupToScene = last && !_scenes.contains(last);
    // A transition lets its two scenes enter and leave itself.
    if (last && !next->isTransition()) {
        last->onExitTransitionDidStart();
        last->onExit();
        if (_sendCleanupToScene) last->cleanup();
    }
    _runningScene = next;
    next->onEnter();
    next->onEnterTransitionDidFinish();
}

void SceneStack::leaveAllScenes() {
    setNotificationNode(nullptr);
    endTransition();
    if (_runningScene) {
        _runningScene->onExit();
        _runningScene->cleanup();
    }
    _runningScene = _nextScene = nullptr;
    _scenes.clear();
}

Camera* SceneStack::getVisibleCameraByFlag(unsigned short mask) const {
    if (!_runningScene) return nullptr;
    for (Camera* camera : _runningScene->getCameras()) {
        if (camera->isVisible() && (camera->getCameraFlag() & mask)) return camera;
    }
    return nullptr;
}

void SceneStack::setNotificationNode(Node* node) {
    if (const RefPtr<Node> last = std::exchange(_notificationNode, node)) {
        last->onExitTransitionDidStart();
        last->onExit();
        last->cleanup();
    }
    if (!node) return;
    node->onEnter();
    node->onEnterTransitionDidFinish();
}

}  // namespace engine
