#include "animation/CAnimSet.h"

#include <algorithm>

#include "animation/COneAnim.h"
#include "animation/reading/parseBlock.h"
#include "animation/reading/setFiles.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "drawing/ClippingNode.h"
#include "drawing/LayerColor.h"
#include "drawing/ScissorNode.h"
#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/scriptCalls.h"
#include "skeleton/SpineAnimation.h"

namespace engine::extension {

static void passOnColors(Node& node) {
    node.setCascadeColorEnabled(true);
    node.setCascadeOpacityEnabled(true);
}

CAnimSet::CAnimSet() {
    passOnColors(*this);
}

CAnimSet::~CAnimSet() {
    takePartsAway();
}

CAnimSet* CAnimSet::create() {
    return autoreleased(new CAnimSet);
}

CAnimSet* CAnimSet::clone() const {
    CAnimSet* set = create();
    set->_speed = _speed;
    set->_holdsFirstFrame = _holdsFirstFrame;
    set->copyFrom(*this, _header);
    return set;
}

void CAnimSet::copyFrom(const CAnimSet& source, SetHeader header) {
    setCascadeColorEnabled(source.isCascadeColorEnabled());
    setCascadeOpacityEnabled(source.isCascadeOpacityEnabled());
    _header = std::move(header);
    _path = source._path;
    _loadFlags = source._loadFlags;
    const OpenSetFile open(_path);
    for (const auto& part : source._parts) addPart(std::make_unique<COneAnim>(*part));
    setGrey(source._grey);
}

// --- Loading ---

bool CAnimSet::initWithFile(const std::string& path, int flags) {
    if (path == _path && flags == _loadFlags) return false;
    clearAnims();
    if (_clipNode) _clipNode->removeFromParent();
    _clipNode = _clipContent = nullptr;
    _header = {};
    _path.clear();
    _loadFlags = flags;
    _current = {};
    _queue.clear();
    ++_queueBeginnings;

    const OpenSetFile open(path);
    if (open.isNestedInItself()) {
        logError("CAnimSet: The file contains itself: %s", path.c_str());
        return false;
    }
    const SetFile file = readSetFile(path);
    if (file.text.empty()) return false;
    AnimText text(file.text, 0, file.isNew ? path : "");
    std::optional<SetHeader> header = SetHeader::read(text, path);
    if (!header) return false;
    _header = std::move(*header);
    _path = path;
    parseAnim(text, flags);
    return true;
}

void CAnimSet::parseAnim(AnimText& text, int flags) {
    while (std::unique_ptr<COneAnim> part = parseBlock(text, flags)) {
        collectStateNames(*part);
        addPart(std::move(part));
    }
    while (text.hasLine() && text.peek().empty()) text.readLine();
    if (text.hasLine()) {
        text.readLine();
        text.report("no block begins here, so the rest isn't read");
    }
    setGrey(_grey);
}

void CAnimSet::collectStateNames(const COneAnim& part) {
    std::vector<std::string>& known = _header.stateNames;
    for (const std::string& name : part.getStateNames()) {
        if (std::ranges::find(known, name) == known.end()) known.push_back(name);
    }
}

void CAnimSet::addPart(std::unique_ptr<COneAnim> part) {
    part->setAnimSet(this);
    placePart(*_parts.emplace_back(std::move(part)));
}

void CAnimSet::placePart(COneAnim& part) {
    partsParent(part.getDescription().has(LOAD_STENCIL_CLIP)).addChild(part.getNode());
}

static Node* makeClip(const Size& size, bool byStencil) {
    if (!byStencil) return ScissorNode::createWithSize(size);
    Node* clip = ClippingNode::create(LayerColor::create(Color4B::WHITE, size.width, size.height));
    clip->setContentSize(size);
    return clip;
}

Node& CAnimSet::partsParent(bool byStencil) {
    if (!_header.clipSize) return *this;
    if (_clipContent) return *_clipContent;
    // Centred on the set's origin, which stays that of the parts.
    const Vec2 center(_header.clipSize->width / 2, _header.clipSize->height / 2);
    _clipNode = makeClip(*_header.clipSize, byStencil);
    _clipNode->setPosition(-center);
    _clipContent = Node::create();
    _clipContent->setPosition(center);
    passOnColors(*_clipNode);
    passOnColors(*_clipContent);
    _clipNode->addChild(_clipContent);
    addChild(_clipNode);
    return *_clipContent;
}

CAnimSet::Parts CAnimSet::takePartsAway() {
    Parts parts = std::exchange(_parts, {});
    for (const auto& part : parts) {
        part->letGo();
        part->getNode()->removeFromParent();
    }
    return parts;
}

void CAnimSet::clearAnims() {
    struct RemovedParts : Ref {
        Parts parts;
    };
    if (_parts.empty()) return;
    auto* removed = autoreleased(new RemovedParts);
    removed->parts = takePartsAway();
}

COneAnim* CAnimSet::getAnimByName(const std::string& name) const {
    const auto found = std::ranges::find(_parts, name, &COneAnim::getName);
    return found == _parts.end() ? nullptr : found->get();
}

// --- States ---

void CAnimSet::playAnimByState(const std::string& state, bool loop) {
    if (_parts.empty()) return;
    const bool isKnown = std::ranges::any_of(_parts, [&](const auto& part) { return part->knowsState(state); });
    if (!isKnown && _current.state != state) {
        logError("CAnimSet: %s: no part has the state %s", _path.c_str(), state.c_str());
    }
    for (const auto& part : _parts) part->play(state, loop, _holdsFirstFrame, _speed);
    _current = {state, loop};
    ++_plays;
}

void CAnimSet::setAnim(const std::string& state, bool loop) {
    _queue.clear();
    addAnim(state, loop);
}

void CAnimSet::addAnim(const std::string& state, bool loop) {
    _queue.push_back({state, loop});
    if (_queue.size() > 1) return;
    ++_queueBeginnings;
    playAnimByState(state, loop);
}

const std::string* CAnimSet::stateAt(int index) const {
    if (index >= 0 && index < std::ssize(_header.stateNames)) return &_header.stateNames[index];
    logError("index >= m_AllStateNames.size");
    return nullptr;
}

void CAnimSet::setAnimByIndex(int index, bool loop) {
    if (const std::string* state = stateAt(index)) setAnim(*state, loop);
}

void CAnimSet::addAnimByIndex(int index, bool loop) {
    if (const std::string* state = stateAt(index)) addAnim(*state, loop);
}

void CAnimSet::playAnim(bool restart, bool loop) {
    if (_parts.empty()) return;
    if (!_header.stateNames.empty()) return setAnimByIndex(0, loop);
    for (const auto& part : _parts) part->playDefault(restart, loop, _speed);
}

// --- From the parts ---

void CAnimSet::tellScript(const char* method, const char* argument) {
    if (isPendingDelete() || isDestroyed() || !wrapperLink()) return;
    const RefPtr<CAnimSet> kept = this;
    const PythonHold hold;
    PyObject* object = getPythonObject();
    const PyOwned callable(object ? PyObject_GetAttrString(object, method) : nullptr);
    if (!callable) return PyErr_Clear();
    if (PyCallable_Check(callable.get()))
        CallPyCallable(callable.get(), "", nullptr, argument ? "(s)" : "()", argument);
}

void CAnimSet::onKeyFrame(const std::string& name) {
    tellScript("KeyFrame", name.c_str());
}

void CAnimSet::onPartEnded() {
    if (!std::ranges::all_of(_parts, &COneAnim::isDone)) return;
    onAnimEnd();
    for (const auto& part : _parts) part->updateDone();
}

void CAnimSet::onAnimEnd() {
    const unsigned beginnings = _queueBeginnings, plays = _plays;
    tellScript("ActionEnd");
    // What the script has just started hasn't ended yet.
    if (_queueBeginnings != beginnings) return;
    if (_queue.empty()) {
        if (_plays == plays && !_current.loop) _current.state.clear();
        return;
    }
    if (_queue.front().loop) return;
    _queue.pop_front();
    if (!_queue.empty()) playAnimByState(_queue.front().state, _queue.front().loop);
}

// --- Time ---

void CAnimSet::stopAnim() {
    _queue.clear();  // What waits for the end of a stopped state would wait for ever.
    for (const auto& part : _parts) part->stop();
}

void CAnimSet::pauseAnim() {
    for (const auto& part : _parts) part->pause();
}

void CAnimSet::resumeAnim() {
    for (const auto& part : _parts) part->resume();
}

std::vector<COneAnim*> CAnimSet::presentParts() const {
    std::vector<COneAnim*> parts;
    for (const auto& part : _parts) parts.push_back(part.get());
    return parts;
}

void CAnimSet::stepAnim(float dt) {
    for (COneAnim* part : presentParts()) part->step(dt);
}

void CAnimSet::updateAnim(float progress) {
    for (COneAnim* part : presentParts()) part->updateTo(progress);
}

float CAnimSet::getAnimDuration() const {
    float longest = 0;
    for (const auto& part : _parts) longest = std::max(longest, part->getDuration());
    return longest;
}

void CAnimSet::setSpineMix(const std::string& from, const std::string& to, float duration) {
    for (const auto& part : _parts) {
        if (spine::SpineAnimation* skeleton = part->getSkeleton()) skeleton->setMix(from, to, duration);
    }
}

void CAnimSet::enableSetupToFirstFramePos(bool enable) {
    _holdsFirstFrame = enable;
    for (const auto& part : _parts) {
        if (spine::SpineAnimation* skeleton = part->getSkeleton()) skeleton->setHoldFirstFrame(enable);
    }
    if (!enable && !_current.state.empty()) playAnimByState(_current.state, _current.loop);
}

// --- Looks ---

void CAnimSet::setGrey(bool grey) {
    _grey = grey;
    if (!(_loadFlags & LOAD_SHADER_SPRITES)) return;
    for (const auto& part : _parts) part->setGrey(grey);
}

void CAnimSet::setLight(float level) {
    for (const auto& part : _parts) part->setLight(level);
}

void CAnimSet::setGlobalZOfParts(bool (*isChosen)(PartKind), float z) {
    for (const auto& part : _parts) {
        if (isChosen(part->getAnimType())) part->getNode()->setGlobalZOrder(z);
    }
}

}  // namespace engine::extension
