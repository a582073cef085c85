#include "map/walking/CCMoveObjProxy.h"

#include <algorithm>

#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"
#include "map/grids/CCKvMapBlock.h"
#include "map/grids/CCKvMapJump.h"
#include "map/walking/tellScript.h"
#include "scene/Action.h"
#include "script/PyOwned.h"
#include "script/scriptResults.h"

namespace engine {

CCMoveObjProxy::CCMoveObjProxy(Node& node)
    : CCNodeProxy(node), _serverCell(CCKvMapSceneManager::getInstance()->clientPos2ServerPos(_position)) {
    _trail.reset(_position);
}

CCMoveObjProxy::~CCMoveObjProxy() = default;

CCMoveObjProxy* CCMoveObjProxy::create(Node* node) {
    if (!node) return nullptr;
    auto* proxy = new CCMoveObjProxy(*node);
    proxy->autorelease();
    return proxy;
}

void CCMoveObjProxy::setMap(CCKvMap* map) {
    _map = map;
    if (map) return;
    clearWalk();
    _trail.reset(_position);
}

void CCMoveObjProxy::setParent(Node* parent) {
    Node::setParent(parent);
    // Every way of removing a child passes through here.
    if (_map && parent != _map) _map->forgetProxy(*this);
}

// --- Placing ---

void CCMoveObjProxy::setPos(const Vec2& position) {
    clearWalk();
    CCNodeProxy::setPos(position);
    _trail.reset(position);
    if (!_map) return;
    // Of two who stand side by side, the hero is in front.
    updateZOrder(_isHero ? 1 : 0);
    updateAreaState();
}

void CCMoveObjProxy::goTo(const Vec2& position) {
    const RefPtr<CCMoveObjProxy> self = this;
    stopWalk();
    if (!_map) return;
    clearWalk();  // One that "MoveEnd" has started was planned from the old place.
    CCNodeProxy::setPos(position);
    _trail.reset(position);
    _map->resetViewAt(position);
    updateAreaState();
}

// --- A step ---

void CCMoveObjProxy::setPosition(float x, float y) {
    const Vec2 position(x, y);
    if (!isWalking()) return setPos(position);
    // The action manager holds the proxy for the step. The map may go: that ends the walk.
    const auto interrupted = [this, walk = _walkNumber] { return _walkNumber != walk; };

    const bool arrived = !followRoute(position);
    if (interrupted()) return;
    if (_isHero) _map->setPosition(_map->centerViewOn(position));
    CCNodeProxy::setPos(position);
    updateZOrder(0);
    // Before scripts hear of the place: the report of a walk that they end must lead up to it.
    _trail.append(position);

    updateAreaState();
    if (interrupted()) return;
    const bool isInNewCell = _isHero && updateServerCell();
    if (!interrupted() && _trail.isDue()) reportTrail();
    if (!interrupted() && isInNewCell) checkJump();
    if (!interrupted() && arrived) stopWalk();
}

static bool isBetween(float value, float a, float b) {
    return value >= std::min(a, b) && value <= std::max(a, b);
}

bool CCMoveObjProxy::followRoute(const Vec2& position) {
    const Vec2 start = _segmentStart, end = _segmentEnd;
    if (isBetween(position.x, start.x, end.x) && isBetween(position.y, start.y, end.y)) {
        changeDirection(_segmentDirection);
        return true;
    }
    const bool goesOn = _routeIndex + 1 < _route.size();
    if (goesOn) {
        ++_routeIndex;
        beginSegment(position);
    }
    changeDirection(Direction::of(position - start));
    return goesOn;
}

void CCMoveObjProxy::beginSegment(const Vec2& start) {
    _segmentStart = start;
    _segmentEnd = _route[_routeIndex];
    _segmentDirection = Direction::of(_segmentEnd - start);
}

void CCMoveObjProxy::changeDirection(const Direction& direction) {
    if (_direction == direction) return;
    _direction = direction;
    tellScript(*_node, "ChangeDirection", "(i)", direction.ofThirtyTwo);
}

void CCMoveObjProxy::updateZOrder(int bonus) {
    _node->setLocalZOrder(truncated(_map->getMapSize().height - _position.y + static_cast<float>(bonus)));
}

void CCMoveObjProxy::updateAreaState() {
    const CCKvMapBlock* blocks = _map->getMapBlock();
    const Cell cell = blocks->cellAt(_position);  // A map's grids have the same cells.
    int area = _map->getMapJump()->getJump(cell);
    if (area < 0) area = blocks->isBlocked(cell) ? BLOCKED : _map->getMapShelter()->isBlocked(cell) ? SHELTER : OPEN;
    if (_area == area) return;
    _area = area;
    tellScript(*_node, "SetOpacity", "(i)", area == SHELTER ? shelterOpacity : 255);
}

bool CCMoveObjProxy::updateServerCell() {
    CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    const Cell cell = manager->clientPos2ServerPos(_position);
    if (_serverCell == cell) return false;
    _serverCell = cell;
    if (_node->wrapperLink()) manager->notifyHeroCell(cell);
    return true;
}

void CCMoveObjProxy::checkJump() {
    const CCKvMapJump* jumps = _map->getMapJump();
    const Cell cell = jumps->cellAt(_position);
    const int value = jumps->getJump(cell);
    if (value >= 0) tellScript(*_node, "WalkOnJump", "(iii)", cell.x, cell.y, value);
}

void CCMoveObjProxy::reportTrail() {
    if (_trail.empty()) return _trail.reset(_position);
    if (!_node->wrapperLink()) return _trail.restart();
    const Trail::Report report = _trail.report();
    _trail.restart();
    const PythonHold hold;
    const PyOwned steps(toScript(report.steps));
    tellScript(*_node, "HeroMoveTo", "(iiO)", report.reached.x, report.reached.y, steps.get());
}

// --- The end of a walk ---

void CCMoveObjProxy::stopWalkAction() {
    const RefPtr<Action> action = std::exchange(_walkAction, nullptr);
    if (!action) return;
    stopAction(action);
    // It may be in the middle of its step, with further moves and its end still to come.
    action->stop();
}

void CCMoveObjProxy::clearWalk() {
    ++_walkNumber;
    stopWalkAction();
    _route.clear();
    _routeIndex = 0;
    _lastPlan.reset();
    _routeLength = _startDelay = 0;
}

void CCMoveObjProxy::stopWalk() {
    const RefPtr<CCMoveObjProxy> self = this;
    // A script that answers "MoveEnd" by stopping or placing the walker doesn't hear of the same end again.
    const bool isNews = isWalking() || !_tellingEnd;
    clearWalk();
    if (isNews) {
        const bool wasTelling = std::exchange(_tellingEnd, true);
        tellScript(*_node, "MoveEnd", "(i)", _direction.ofThirtyTwo);
        _tellingEnd = wasTelling;
    }
    reportTrail();
}

}  // namespace engine
