#include "base/Scheduler.h"
#include "renderer/programs/GLProgramState.h"
#include "scene/Action.h"
#include "scene/ActionManager.h"
#include "scene/ComponentContainer.h"
#include "scene/Node.h"
#include "scene/ScriptEngineManager.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerTouch.h"
#include "script/TimerScriptHandler.h"

namespace engine {

// Entering and leaving the running scene, actions, timers, touches and components.

/// Ending a node's timers and actions may run scripts: a child that they take away meanwhile is left alone.
static void tellChildren(const Node& node, void (Node::*step)()) {
    const Vector<Node*> children = node.getChildren();
    for (Node* child : children) {
        if (child->getParent() == &node) (child->*step)();
    }
}

Node::~Node() {
    for (Node* child : _children) {
        if (child->_parent == this) child->_parent = nullptr;
    }
    removeAllComponents();
    _actionManager->removeAllActionsFromTarget(this, false);
    _scheduler->unscheduleAllForTarget(this, false);
    _eventDispatcher->removeEventListenersForTarget(this);
}

void Node::onEnter() {
    _isTransitionFinished = false;
    tellChildren(*this, &Node::onEnter);
    resume();
    _running = true;
    _destroyed = false;
}

void Node::onEnterTransitionDidFinish() {
    _isTransitionFinished = true;
    tellChildren(*this, &Node::onEnterTransitionDidFinish);
}

void Node::onExitTransitionDidStart() {
    tellChildren(*this, &Node::onExitTransitionDidStart);
}

void Node::onExit() {
    onLeave();
    _scheduler->pauseTarget(this);
    _actionManager->pauseTarget(this);
    _eventDispatcher->pauseEventListenersForTarget(this);
    _running = false;
    tellChildren(*this, &Node::onExit);
}

void Node::cleanup() {
    _actionManager->removeAllActionsFromTarget(this, false);
    _scheduler->unscheduleAllForTarget(this, false);
    tellChildren(*this, &Node::cleanup);
}

void Node::stopEverything() {
    onLeave();
    _running = false;
    _eventDispatcher->pauseEventListenersForTarget(this);
    _actionManager->removeAllActionsFromTarget(this, true);
    _scheduler->unscheduleAllForTarget(this, true);
}

void Node::onExitAndCleanup() {
    stopEverything();
    tellChildren(*this, &Node::onExitAndCleanup);
}

void Node::destroy() {
    _destroyed = true;
    stopEverything();
    tellChildren(*this, &Node::destroy);
}

void Node::resume() {
    _scheduler->resumeTarget(this);
    _actionManager->resumeTarget(this);
    _eventDispatcher->resumeEventListenersForTarget(this);
}

void Node::pause() {
    _scheduler->pauseTarget(this);
    _actionManager->pauseTarget(this);
    _eventDispatcher->pauseEventListenersForTarget(this);
}

// --- Services ---

void Node::setEventDispatcher(EventDispatcher* dispatcher) {
    if (_eventDispatcher == dispatcher) return;
    _eventDispatcher->removeEventListenersForTarget(this);
    _eventDispatcher = dispatcher;
}

void Node::setActionManager(ActionManager* manager) {
    if (_actionManager == manager) return;
    _actionManager->removeAllActionsFromTarget(this, false);
    _actionManager = manager;
}

void Node::setScheduler(Scheduler* scheduler) {
    if (_scheduler == scheduler) return;
    _scheduler->unscheduleAllForTarget(this, false);
    _scheduler = scheduler;
}

// --- Actions ---

Action* Node::runAction(Action* action) {
    _actionManager->addAction(action, this, !_running);
    return action;
}

void Node::stopAllActions() {
    _actionManager->removeAllActionsFromTarget(this, false);
}
void Node::stopAction(Action* action) {
    _actionManager->removeAction(action);
}
void Node::stopActionByTag(int tag) {
    _actionManager->removeActionByTag(tag, this);
}
void Node::stopAllActionsByTag(int tag) {
    _actionManager->removeAllActionsByTag(tag, this);
}
void Node::stopActionsByFlags(unsigned flags) {
    if (flags) _actionManager->removeActionsByFlags(flags, this);
}
Action* Node::getActionByTag(int tag) const {
    return _actionManager->getActionByTag(tag, this);
}
ssize_t Node::getNumberOfRunningActions() const {
    return _actionManager->getNumberOfRunningActionsInTarget(this);
}

// --- Timers ---

void Node::update(float dt) {
    if (_componentContainer && !_componentContainer->isEmpty()) _componentContainer->visit(dt);
}

void Node::scheduleUpdateWithPriority(int priority) {
    _scheduler->schedulePerFrame([this](float dt) { update(dt); }, this, priority, !_running);
}
void Node::unscheduleUpdate() {
    _scheduler->unscheduleUpdate(this);
}

void Node::schedule(SelectorFloat selector, float interval) {
    schedule(selector, interval, Timer::repeatForever, 0);
}
void Node::schedule(SelectorFloat selector, float interval, unsigned repeat, float delay) {
    _scheduler->scheduleSelector(selector, this, interval, repeat, delay, !_running);
}
void Node::scheduleOnce(SelectorFloat selector, float delay) {
    schedule(selector, 0, 0, delay);
}

void Node::schedule(const std::function<void(float)>& callback, const std::string& key) {
    schedule(callback, 0, Timer::repeatForever, 0, key);
}
void Node::schedule(const std::function<void(float)>& callback, float interval, const std::string& key) {
    schedule(callback, interval, Timer::repeatForever, 0, key);
}
void Node::schedule(const std::function<void(float)>& callback, float interval, unsigned repeat, float delay,
                    const std::string& key) {
    _scheduler->schedule(callback, this, interval, repeat, delay, !_running, key);
}
void Node::scheduleOnce(const std::function<void(float)>& callback, float delay, const std::string& key) {
    schedule(callback, 0, 0, delay, key);
}

void Node::unschedule(SelectorFloat selector) {
    if (selector) _scheduler->unscheduleSelector(selector, this);
}
void Node::unschedule(const std::string& key) {
    _scheduler->unscheduleKey(key, this);
}
void Node::unscheduleAllCallbacks() {
    _scheduler->unscheduleAllForTarget(this, false);
}
bool Node::isScheduled(SelectorFloat selector) const {
    return _scheduler->isScheduled(selector, const_cast<Node*>(this));
}
bool Node::isScheduled(const std::string& key) const {
    return _scheduler->isScheduledByKey(key, const_cast<Node*>(this));
}

TimerScriptHandler* Node::createPyCommand(const ScriptCallback& callback, float interval) {
    return callback ? scheduleScriptHandler(callback, this, interval, Timer::repeatForever, 0, !_running) : nullptr;
}
void Node::unschedulePyCommand(const ScriptCallback& callback) {
    if (callback) unscheduleScriptHandler(callback, this);
}

// --- Touches ---

void Node::setTouchEnabled(bool enabled) {
    if (_touchEnabled == enabled) return;
    _touchEnabled = enabled;
    if (!enabled) {
        _eventDispatcher->removeEventListener(_touchListener);
        _touchListener = nullptr;
        return;
    }
    if (_touchMode == TOUCHES_ALL_AT_ONCE) {
        auto* listener = EventListenerTouchAllAtOnce::create();
        listener->onTouchesBegan = [this](auto& touches, Event* event) { onTouchesBegan(touches, event); };
        listener->onTouchesMoved = [this](auto& touches, Event* event) { onTouchesMoved(touches, event); };
        listener->onTouchesEnded = [this](auto& touches, Event* event) { onTouchesEnded(touches, event); };
        listener->onTouchesCancelled = [this](auto& touches, Event* event) { onTouchesCancelled(touches, event); };
        _touchListener = listener;
    } else {
        auto* listener = EventListenerTouchOneByOne::create();
        listener->setSwallowTouches(_swallowsTouches);
        listener->onTouchBegan = [this](Touch* touch, Event* event) { return onTouchBegan(touch, event); };
        listener->onTouchMoved = [this](Touch* touch, Event* event) { onTouchMoved(touch, event); };
        listener->onTouchEnded = [this](Touch* touch, Event* event) { onTouchEnded(touch, event); };
        listener->onTouchCancelled = [this](Touch* touch, Event* event) { onTouchCancelled(touch, event); };
        _touchListener = listener;
    }
    _eventDispatcher->addEventListenerWithSceneGraphPriority(_touchListener, this);
}

void Node::renewTouchListener() {
    if (!_touchEnabled) return;
    setTouchEnabled(false);
    setTouchEnabled(true);
}

void Node::setTouchMode(int mode) {
    if (_touchMode == mode) return;
    _touchMode = mode;
    renewTouchListener();
}

void Node::setSwallowsTouches(bool swallows) {
    if (_swallowsTouches == swallows) return;
    _swallowsTouches = swallows;
    renewTouchListener();
}

// A node made before scripts exist takes every touch it is offered.
bool Node::onTouchBegan(Touch* touch, Event* event) {
    return !_scripted || executeScriptTouchHandler(0, touch, event);
}
void Node::onTouchMoved(Touch* touch, Event* event) {
    executeScriptTouchHandler(1, touch, event);
}
void Node::onTouchEnded(Touch* touch, Event* event) {
    executeScriptTouchHandler(2, touch, event);
}
void Node::onTouchCancelled(Touch* touch, Event* event) {
    executeScriptTouchHandler(3, touch, event);
}
void Node::onTouchesBegan(const std::vector<Touch*>& touches, Event* event) {
    executeScriptTouchesHandler(0, touches, event);
}
void Node::onTouchesMoved(const std::vector<Touch*>& touches, Event* event) {
    executeScriptTouchesHandler(1, touches, event);
}
void Node::onTouchesEnded(const std::vector<Touch*>& touches, Event* event) {
    executeScriptTouchesHandler(2, touches, event);
}
void Node::onTouchesCancelled(const std::vector<Touch*>& touches, Event* event) {
    executeScriptTouchesHandler(3, touches, event);
}

bool Node::sendToScripts(const ScriptEvent& event) const {
    ScriptEngineProtocol* engine = _scripted ? ScriptEngineManager::getInstance()->getScriptEngine() : nullptr;
    return engine && engine->sendEvent(event) != 0;
}

bool Node::executeScriptTouchHandler(int code, Touch* touch, Event* event) {
    return sendToScripts(
        {.type = ScriptEvent::Type::TOUCH, .node = this, .code = code, .touch = touch, .event = event});
}
bool Node::executeScriptTouchesHandler(int code, const std::vector<Touch*>& touches, Event* event) {
    return sendToScripts(
        {.type = ScriptEvent::Type::TOUCHES, .node = this, .code = code, .touches = &touches, .event = event});
}

// --- Components ---

bool Node::addComponent(Component* component) {
    if (!_componentContainer) _componentContainer = std::make_unique<ComponentContainer>(this);
    return _componentContainer->add(component);
}
bool Node::removeComponent(const std::string& name) {
    return _componentContainer && _componentContainer->remove(name);
}
bool Node::removeComponent(Component* component) {
    return _componentContainer && _componentContainer->remove(component);
}
void Node::removeAllComponents() {
    if (_componentContainer) _componentContainer->removeAll();
}
Component* Node::getComponent(const std::string& name) const {
    return _componentContainer ? _componentContainer->get(name) : nullptr;
}

}  // namespace engine
