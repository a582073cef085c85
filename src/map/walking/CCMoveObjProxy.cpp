#include "map/walking/CCMoveObjProxy.h"

#include <algorithm>

#include "base/autoreleased.h"
#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"
#include "map/grids/CCKvMapBlock.h"
#include "map/grids/CCKvMapJump.h"
#include "map/walking/tellScript.h"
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
    return autoreleased(new CCMoveObjProxy(*node));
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
    if (_map && parent != _map) _map->getWalkers().forget(*this);
}

// --- Placing ---

void CCMoveObjProxy::setPos(const Vec2& position) {
    clearWalk();
    CCNodeProxy::setPos(position);
    _trail.reset(position);
    if (!_map) return;
    updateZOrder();
    updateAreaState(CCKvMapSceneManager::getInstance()->clientPos2ServerPos(position));
}

void CCMoveObjProxy::goTo(const Vec2& position) {
    const RefPtr<CCMoveObjProxy> self = this;
    stopWalk();
    if (!_map) return;
    clearWalk();  // One that "MoveEnd" has started was planned from the old place.
    CCNodeProxy::setPos(position);
    _trail.reset(position);
    _map->resetViewAt(position);
    updateAreaState(CCKvMapSceneManager::getInstance()->clientPos2ServerPos(position));
}

void CCMoveObjProxy::zoom(const MapZoom& zoom) {
    _segmentStart = zoom(_segmentStart);
    _segmentEnd = zoom(_segmentEnd);
    for (Vec2& point : _route) point = zoom(point);
    if (_lastPlan) _lastPlan->goal = zoom(_lastPlan->goal);
    _trail.zoom(zoom);
    _pace /= zoom.ratio();
    _routeLength *= zoom.ratio();
    _startDelay *= zoom.ratio();
    CCNodeProxy::setPos(zoom(_position));
    if (_map) updateZOrder();
}

// --- A step ---

void CCMoveObjProxy::step(float dt) {
    // The frame in which the walk was asked for may have been a long one.
    if (!std::exchange(_setsOut, false)) _secondsOnSegment += dt;
    while (!(_secondsOnSegment < _segmentSeconds)) {
        if (!moveTo(_segmentEnd)) return;
        if (_routeIndex + 1 == _route.size()) return stopWalk();
        _secondsOnSegment -= _segmentSeconds;
        ++_routeIndex;
        beginSegment(_segmentEnd);
    }
    const float part = std::max(_secondsOnSegment, 0.0f) / _segmentSeconds;
    moveTo(_segmentStart + (_segmentEnd - _segmentStart) * part);
}

void CCMoveObjProxy::beginSegment(Vec2 start) {
    _segmentStart = start;
    _segmentEnd = _route[_routeIndex];
    _segmentSeconds = start.distance(_segmentEnd) * _pace;
    _segmentDirection = Direction::of(_segmentEnd - start);
}

bool CCMoveObjProxy::moveTo(const Vec2& position) {
    // The map may go: that ends the walk.
    const auto goesOn = [this, walk = _walkNumber] { return _walkNumber == walk; };
    changeDirection(_segmentDirection);
    if (goesOn() && _isHero) _map->setPosition(_map->centerViewOn(position));
    if (!goesOn()) return false;
    CCNodeProxy::setPos(position);
    updateZOrder();
    // Before scripts hear of the place: the report of a walk that they end must lead up to it.
    const Cell cell = CCKvMapSceneManager::getInstance()->clientPos2ServerPos(position);
    _trail.append(position, cell);

    updateAreaState(cell);
    const bool isInNewCell = goesOn() && _isHero && updateServerCell(cell);
    if (goesOn() && _trail.isDue()) reportTrail();
    if (goesOn() && isInNewCell) checkJump(cell);
    return goesOn();
}

void CCMoveObjProxy::changeDirection(const Direction& direction) {
    if (_direction == direction) return;
    _direction = direction;
    tellScript(*_node, "ChangeDirection", "(i)", direction.ofThirtyTwo);
}

void CCMoveObjProxy::updateZOrder() {
    // Of two who stand side by side, the hero is in front.
    const float bonus = _isHero && !isWalking() ? 1 : 0;
    _node->setLocalZOrder(truncated(_map->getMapSize().height - _position.y + bonus));
}

void CCMoveObjProxy::updateAreaState(Cell cell) {
    const CCKvMapBlock *blocks = _map->getMapBlock(), *shelters = _map->getMapShelter();
    int area = _map->getMapJump()->getJump(cell);
    if (area < 0) area = blocks->isBlocked(cell) ? BLOCKED : shelters->isBlocked(cell) ? SHELTER : OPEN;
    if (_area == area) return;
    _area = area;
    tellScript(*_node, "SetOpacity", "(i)", area == SHELTER ? shelterOpacity : 255);
}

bool CCMoveObjProxy::updateServerCell(Cell cell) {
    if (_serverCell == cell) return false;
    _serverCell = cell;
    if (_node->wrapperLink()) CCKvMapSceneManager::getInstance()->notifyHeroCell(cell);
    return true;
}

void CCMoveObjProxy::checkJump(Cell cell) {
    const int value = _map->getMapJump()->getJump(cell);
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

void CCMoveObjProxy::clearWalk() {
    ++_walkNumber;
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
