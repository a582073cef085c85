#include "animation/COneAnim.h"

#include <algorithm>
#include <cmath>

#include "animation/CAnimSet.h"
#include "animation/actions/RepeatForeverEx.h"
#include "animation/nodes/makePartNode.h"
#include "base/log.h"
#include "skeleton/SpineAnimation.h"
#include "skeleton/SpineBone.h"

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
    _content = PartContent::of(*_node, _description);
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

void COneAnim::stopPlay() {
    if (_play) _play->retire();
    _node->stopActionByTag(actionTag);
}

void COneAnim::run(const FiniteTimeAction& action, bool loop, float speed) {
    stopPlay();
    _content->start();
    _play = makeAction<PartPlay>(action, loop, speed, _play.get());
    _play->setTag(actionTag);
    _node->runAction(_play);
}

void COneAnim::sitOut(bool loop, float speed) {
    if (!_defaultAction) {
        stop();
        return _node->setVisible(false);
    }
    if (!runningPlay()) run(*_defaultAction, loop, speed);
    _play->setAwaited(false);
}

void COneAnim::play(const std::string& state, bool loop, bool skeletonsOnly, float speed) {
    if (skeletonsOnly && !getSkeleton()) return;
    const auto found = std::ranges::find(_stateActions, state, &StateAction::state);
    if (found == _stateActions.end()) return sitOut(loop, speed);
    run(*found->action, loop, speed);
    forInnerParts([&](COneAnim& part) { part.play(state, loop, skeletonsOnly, speed); });
}

void COneAnim::playDefault(bool restart, bool loop, float speed) {
    if (_defaultAction && (restart || !runningPlay())) {
        run(*_defaultAction, loop, speed);
    } else if (_play) {
        if (_defaultAction) _node->resume();
        _play->setAwaited(_defaultAction != nullptr);
    }
    if (getSkeleton()) getSkeleton()->gotoPlay(0);
    forInnerParts([&](COneAnim& part) { part.playDefault(restart, loop, 1); });
}

void COneAnim::stop() {
    stopPlay();
    _content->stop();
    forInnerParts([](COneAnim& part) { part.stop(); });
}

void COneAnim::pause() {
    _node->pause();
    _content->pause();
    forInnerParts([](COneAnim& part) { part.pause(); });
}

void COneAnim::resume() {
    _node->resume();
    _content->resume();
    forInnerParts([](COneAnim& part) { part.resume(); });
}

void COneAnim::step(float dt) {
    if (const RefPtr<PartPlay> play = runningPlay()) {
        // The first step of an action only starts it. An instant one is over with that, and a script may have ended it.
        play->advance(0);
        if (play == runningPlay() && !play->isDone()) play->advance(dt);
    }
    forInnerParts([dt](COneAnim& part) { part.step(dt); });
}

void COneAnim::updateTo(float progress) {
    if (const RefPtr<PartPlay> play = runningPlay()) play->update(progress);
}

float COneAnim::getDuration() const {
    const auto* loop = dynamic_cast<RepeatForeverEx*>(_defaultAction.get());
    return loop ? loop->getLoopDuration() : 0;
}

// --- Ends ---

void COneAnim::onActionEnd() {
    if (_play) _play->setEnded(true);
    if (!std::ranges::all_of(_children, &COneAnim::isDone)) return;
    if (_parent) return _parent->onActionEnd();
    if (_set) _set->onPartEnded();
}

void COneAnim::updateDone() {
    if (_play) _play->setEnded(!runningPlay());
    for (const auto& child : _children) child->updateDone();
}

// --- Looks ---

void COneAnim::setGrey(bool grey) {
    _content->setGrey(grey);
    for (const auto& child : _children) child->setGrey(grey);
}

void COneAnim::setLight(float level) {
    if (std::isfinite(level)) _content->setLight(level);
}

}  // namespace engine::extension
