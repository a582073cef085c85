#include "animation/COneAnim.h"

#include <algorithm>
#include <cmath>

#include "animation/CAnimSet.h"
#include "animation/actions/RepeatForeverEx.h"
#include "animation/nodes/CAniSprite.h"
#include "animation/nodes/makePartNode.h"
#include "base/log.h"
#include "particles/ParticleSystem.h"
#include "scene/Director.h"
#include "skeleton/SpineAnimation.h"
#include "skeleton/SpineBone.h"
#include "sprites/animated/AdvanceSprite.h"
#include "sprites/effects/ShaderSprite.h"

namespace engine::extension {

template <typename Function>
void COneAnim::forInnerParts(Function function) {
    for (const auto& child : _children) function(*child);
    for (const Attached& attached : _attached) function(*attached.part);
}

// --- Putting it together ---

COneAnim::COneAnim(PartDescription description)
    : _description(std::move(description)), _node(makePartNode(_description)) {
    if (!_node) {
        _node = Node::create();
        _description.kind = PartKind::NODE;
    }
    setUpNode();
    _node->setUserData(this);
}

void COneAnim::setUpNode() {
    const PartDescription& setUp = _description;
    _node->setCascadeColorEnabled(true);
    _node->setCascadeOpacityEnabled(true);
    _node->setVisible(setUp.visible);
    _node->setPosition(setUp.position);
    _node->setScale(setUp.scale.x, setUp.scale.y);
    _node->setRotation(setUp.rotation);
    _node->setOpacity(setUp.opacity);
    if (setUp.kind == PartKind::NODE) _node->setContentSize(setUp.size);
    _node->setAnchorPoint(setUp.anchorPoint);
    _node->setLocalZOrder(setUp.localZOrder);
    if (setUp.color) _node->setColor(*setUp.color);
}

COneAnim::COneAnim(const COneAnim& source) : COneAnim(source._description) {
    _defaultAction = source._defaultAction;
    _stateActions = source._stateActions;
    _node->setCascadeColorEnabled(source._node->isCascadeColorEnabled());
    _node->setCascadeOpacityEnabled(source._node->isCascadeOpacityEnabled());
    _node->setPositionZ(static_cast<float>(_description.localZOrder));
    for (const auto& child : source._children) {
        addChild(std::make_unique<COneAnim>(*child));
        _children.back()->_node->setLocalZOrder(child->_node->getLocalZOrder());
    }
    for (const auto& [part, boneName] : source._attached) attach(std::make_unique<COneAnim>(*part), boneName);
}

COneAnim::~COneAnim() {
    _node->setUserData(nullptr);
}

void COneAnim::letGo() {
    _set = nullptr;
    _parent = nullptr;
    _node->setUserData(nullptr);
    // Running actions would keep the node alive.
    _node->cleanup();
    forInnerParts([](COneAnim& part) { part.letGo(); });
}

spine::SpineAnimation* COneAnim::getSkeleton() const {
    return getAnimType() == PartKind::SKELETON ? static_cast<spine::SpineAnimation*>(_node.get()) : nullptr;
}

void COneAnim::addStateAction(const std::string& state, FiniteTimeAction* action) {
    const auto earlier = std::ranges::find(_stateActions, state, &StateAction::state);
    if (earlier == _stateActions.end()) return _stateActions.push_back({state, action});
    earlier->action = action;
}

std::vector<std::string> COneAnim::getStateNames() const {
    std::vector<std::string> names;
    for (const StateAction& entry : _stateActions) names.push_back(entry.state);
    return names;
}

bool COneAnim::knowsState(const std::string& state) const {
    return std::ranges::find(_stateActions, state, &StateAction::state) != _stateActions.end();
}

void COneAnim::addChild(std::unique_ptr<COneAnim> child) {
    child->_parent = this;
    _node->addChild(child->_node);
    _children.push_back(std::move(child));
}

void COneAnim::attach(std::unique_ptr<COneAnim> part, const std::string& boneName) {
    Node* bone = getSkeleton() ? getSkeleton()->getBoneByName(boneName, false) : nullptr;
    if (!bone) {
        return log("Warning: COneAnim: %s has no bone %s for %s", getName().c_str(), boneName.c_str(),
                   part->getName().c_str());
    }
    bone->setCascadeColorEnabled(true);
    bone->setCascadeOpacityEnabled(true);
    bone->addChild(part->_node);
    _attached.push_back({std::move(part), boneName});
}

// --- Playing ---

void COneAnim::stopAction() {
    const unsigned frame = Director::getInstance()->getTotalFrames();
    if (std::exchange(_frameOfStops, frame) != frame) _stops = 0;
    if (isItsActionUnderWay()) ++_stops;
    if (_action) _action->retire();
    _action = nullptr;
    _node->stopActionByTag(actionTag);
}

void COneAnim::run(const FiniteTimeAction& action, bool loop, float speed) {
    constexpr int mostStatesInAFrame = 8;
    stopAction();
    // Else the action would start an animation that never moves.
    if (std::exchange(_isSkeletonStopped, false)) _node->resume();
    _action = makeAction<PartAction>(action, loop, speed);
    _action->setTag(actionTag);
    // A state that takes no time, and that a script starts again at its end, would keep the frame from ending.
    if (_stops >= mostStatesInAFrame) _action->waitAFrame();
    _node->runAction(_action);
}

void COneAnim::sitOut(bool loop, float speed) {
    _sitsOut = true;
    if (!_defaultAction) {
        stop();
        _node->setVisible(false);
    } else if (!runningAction()) {
        run(*_defaultAction, loop, speed);
    }
}

void COneAnim::play(const std::string& state, bool loop, bool skeletonsOnly, float speed) {
    if (skeletonsOnly && !getSkeleton()) return;
    const auto found = std::ranges::find(_stateActions, state, &StateAction::state);
    if (found == _stateActions.end()) return sitOut(loop, speed);
    _done = _sitsOut = false;
    run(*found->action, loop, speed);
    forInnerParts([&](COneAnim& part) { part.play(state, loop, skeletonsOnly, speed); });
}

void COneAnim::playDefault(bool restart, bool loop, float speed) {
    _done = _sitsOut = !_defaultAction;
    if (_defaultAction) restart || !runningAction() ? run(*_defaultAction, loop, speed) : _node->resume();
    if (getSkeleton()) getSkeleton()->gotoPlay(0);
    forInnerParts([&](COneAnim& part) { part.playDefault(restart, loop, 1); });
}

void COneAnim::stop() {
    stopAction();
    const PartKind kind = getAnimType();
    if (isParticles(kind)) static_cast<ParticleSystem&>(*_node).stopSystem(false);
    if (kind == PartKind::NESTED_SET) static_cast<CAnimSet&>(*_node).stopAnim();
    if (kind == PartKind::ADVANCE_SPRITE) static_cast<AdvanceSprite&>(*_node).stopAnimation();
    if (getSkeleton()) getSkeleton()->gotoPause(0);
    _isSkeletonStopped = getSkeleton() != nullptr;
    forInnerParts([](COneAnim& part) { part.stop(); });
}

void COneAnim::pause() {
    _node->pause();
    if (getAnimType() == PartKind::NESTED_SET) static_cast<CAnimSet&>(*_node).pauseAnim();
    if (getSkeleton()) getSkeleton()->gotoPause(0);
    forInnerParts([](COneAnim& part) { part.pause(); });
}

void COneAnim::resume() {
    _node->resume();
    if (getAnimType() == PartKind::NESTED_SET) static_cast<CAnimSet&>(*_node).resumeAnim();
    if (getSkeleton()) getSkeleton()->gotoPlay(0);
    forInnerParts([](COneAnim& part) { part.resume(); });
}

void COneAnim::step(float dt) {
    if (const RefPtr<PartAction> action = runningAction()) {
        // The first step of an action only starts it. An instant one is over with that, and a script may have ended it.
        action->advance(0);
        if (action == runningAction() && !action->isDone()) action->advance(dt);
    }
    forInnerParts([dt](COneAnim& part) { part.step(dt); });
}

void COneAnim::updateTo(float progress) {
    if (const RefPtr<PartAction> action = runningAction()) action->update(progress);
}

float COneAnim::getDuration() const {
    const auto* loop = dynamic_cast<RepeatForeverEx*>(_defaultAction.get());
    return loop ? loop->getLoopDuration() : 0;
}

// --- Ends ---

void COneAnim::onActionEnd() {
    _done = true;
    if (!std::ranges::all_of(_children, &COneAnim::isDone)) return;
    if (_parent) return _parent->onActionEnd();
    if (_set) _set->onPartEnded();
}

void COneAnim::updateDone() {
    _done = !runningAction();
    for (const auto& child : _children) child->updateDone();
}

// --- Looks ---

ShaderSprite* COneAnim::greyableSprite() const {
    const PartKind kind = getAnimType();
    const bool canBeGrey =
        kind == PartKind::SPRITE || kind == PartKind::FOLLOWER_SPRITE || kind == PartKind::SHADER_SPRITE;
    return canBeGrey && _description.has(LOAD_SHADER_SPRITES) ? static_cast<ShaderSprite*>(_node.get()) : nullptr;
}

bool COneAnim::isGrey() const {
    return greyableSprite() && greyableSprite()->isGrey();
}

void COneAnim::setGrey(bool grey) {
    if (ShaderSprite* sprite = greyableSprite()) sprite->setGrey(grey);
    for (const auto& child : _children) child->setGrey(grey);
}

void COneAnim::setLight(float level) {
    if (!std::isfinite(level)) return;
    if (getAnimType() == PartKind::ANI_SPRITE) {
        static_cast<CAniSprite&>(*_node).setBrightness(level);
    } else if (isPlainSprite(getAnimType()) && _description.has(LOAD_SHADER_SPRITES)) {
        static_cast<ShaderSprite&>(*_node).setLight(static_cast<int>(std::clamp(level, -1000.0f, 1000.0f)));
    }
}

}  // namespace engine::extension
