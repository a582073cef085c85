#include "transitions/TransitionScene.h"

#include "actions/CallFunc.h"
#include "actions/DelayTime.h"
#include "actions/Sequence.h"
#include "actions/Spawn.h"
#include "actions/TargetedAction.h"
#include "scene/Director.h"
#include "scene/events/EventDispatcher.h"

namespace engine {

static const std::string handOverKey = "setNewScene";

bool TransitionScene::initWithDuration(float duration, Scene* inScene) {
    Scene* running = _director->getRunningScene();
    // One that still runs is finished before this one begins.
    if (const auto* earlier = dynamic_cast<TransitionScene*>(running)) running = earlier->getInScene();
    if (!inScene || inScene == running || !init()) return false;
    _duration = duration;
    _inScene = inScene;
    _outScene = running ? running : Scene::create();
    return true;
}

// --- Playing ---

void TransitionScene::onEnter() {
    Scene::onEnter();
    _sendCleanupToScene = _director->isSendCleanupToScene();
    _eventDispatcher->setEnabled(false);
    _outScene->onExitTransitionDidStart();
    _inScene->onEnter();
    _inAnchor = _inScene->getAnchorPoint();
    _outAnchor = _outScene->getAnchorPoint();
    show(_outScene, _inScene);
    runAction(Sequence::create({begin(), CallFunc::create([this] { finish(); })}));
}

FiniteTimeAction* TransitionScene::begin() {
    return DelayTime::create(_duration);
}

FiniteTimeAction* TransitionScene::playOnScenes(const Actions& ofInScene, const Actions& ofOutScene) const {
    FiniteTimeAction* coming = TargetedAction::create(_inScene, Sequence::create(ofInScene));
    if (ofOutScene.empty()) return coming;
    return Spawn::create({coming, TargetedAction::create(_outScene, Sequence::create(ofOutScene))});
}

void TransitionScene::show(Node* back, Node* front) {
    _shown[0] = back;
    _shown[1] = front;
}

void TransitionScene::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    for (Node* node : _shown) {
        if (node) node->visit(renderer, transform, flags);
    }
}

void TransitionScene::hideOutShowIn() {
    _inScene->setVisible(true);
    _outScene->setVisible(false);
}

// --- The end ---

static void putBack(Scene& scene, const Vec2& anchor) {
    scene.setPosition(0, 0);
    scene.setScale(1);
    scene.setRotation(0);
    scene.setAnchorPoint(anchor);
    scene.setAdditionalTransform(static_cast<const Mat4*>(nullptr));
}

void TransitionScene::finish() {
    putBack(*_inScene, _inAnchor);
    putBack(*_outScene, _outAnchor);
    hideOutShowIn();
    if (!isScheduled(handOverKey)) schedule([this](float) { setNewScene(); }, handOverKey);
}

void TransitionScene::setNewScene() {
    unschedule(handOverKey);
    // A scene that was asked for in this very frame comes instead.
    if (!_director->getNextScene()) _director->replaceScene(_inScene);
}

Scene* TransitionScene::finishAtOnce() {
    stopAllActions();
    finish();
    return _inScene;
}

void TransitionScene::leave(void (Node::*step)()) {
    _eventDispatcher->setEnabled(true);
    show(nullptr, nullptr);
    _outScene->setVisible(true);
    (_outScene.get()->*step)();
}

void TransitionScene::onExit() {
    Scene::onExit();
    leave(&Node::onExit);
    _inScene->onEnterTransitionDidFinish();
}

void TransitionScene::onExitAndCleanup() {
    Scene::onExitAndCleanup();
    leave(_sendCleanupToScene ? &Node::onExitAndCleanup : &Node::onExit);
}

void TransitionScene::destroy() {
    Scene::destroy();
    leave(_sendCleanupToScene ? &Node::destroy : &Node::onExit);
}

void TransitionScene::cleanup() {
    Scene::cleanup();
    if (_sendCleanupToScene) _outScene->cleanup();
}

}  // namespace engine
