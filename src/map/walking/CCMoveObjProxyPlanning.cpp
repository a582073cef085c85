#include <algorithm>
#include <cmath>

#include "base/log.h"
#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"
#include "map/grids/CCKvMapBlock.h"
#include "map/routes/destinations.h"
#include "map/tiles/CCKvMapMap.h"
#include "map/walking/CCMoveObjProxy.h"

namespace engine {

// From a request to a running walk. Lengths are pixels of the map; the leader is the walker that this one follows.

static constexpr float followerDistance = 60;
/// A follower that is this near to the leader's destination, on the diagonal, needn't walk.
static constexpr float nearLeaderSquared = 2 * followerDistance * followerDistance;
static constexpr float asideOfLeader = 4;
// A held mouse button asks for nearly the same walk in every frame.
static constexpr std::chrono::seconds repeatTime{1};
static constexpr float repeatDistance = 50;

static float lengthOf(Vec2 from, const std::vector<Vec2>& route) {
    float length = 0;
    for (const Vec2& point : route) length += std::exchange(from, point).distance(point);
    return length;
}

static std::vector<Cell> cellsOf(const Vec2& start, const std::vector<Vec2>& route) {
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    std::vector<Cell> cells{manager->clientPos2ServerPos(start)};
    for (const Vec2& point : route) cells.push_back(manager->clientPos2ServerPos(point));
    return cells;
}

std::vector<Cell> CCMoveObjProxy::startWalk(const WalkRequest& request) {
    if (!_map || !CCKvMapSceneManager::isUsableFactor(request.speedFactor)) return {};
    const RefPtr<CCMoveObjProxy> self = this, leader = _map->getProxyOf(request.tracked);
    if (leader && isNearEnough(request, *leader)) return {};
    const Plan plan{CCKvMap::now(), chooseGoal(request, leader)};
    const bool follows = leader && request.range > 0;
    if (!follows && !request.force && repeatsLastPlan(plan)) return {};
    _lastPlan = plan;
    std::vector<Vec2> route = findRoute(request, plan.goal, leader);
    if (route.empty()) {
        reportBadStart();
        return {};
    }

    // A script may ask anew in every frame.
    const bool isOnItsWay = isWalking();
    clearWalk();
    const unsigned walk = _walkNumber;
    reportTrail();
    if (_walkNumber != walk) return {};  // The script had a later wish.

    std::vector<Cell> cells = cellsOf(_position, route);
    const bool endsOnLeader = leader && route.back() == leader->getDestination();
    _route = std::move(route);
    if (endsOnLeader) stepAside(plan.goal);
    _lastPlan = plan;
    _direction = {};
    _routeLength = lengthOf(_position, _route);
    // Both arrive together.
    if (leader) _startDelay = leader->_routeLength - _routeLength + leader->_startDelay;
    _pace = secondsPerPixel(request.speedFactor);
    beginSegment(_position);
    _secondsOnSegment = std::min(-_startDelay * _pace, 0.0f);
    _setsOut = !isOnItsWay;
    _map->getWalkers().setOut(*this);
    return cells;
}

void CCMoveObjProxy::reportBadStart() {
    const CCKvMapBlock& grid = *_map->getMapBlock();
    const Cell cell = grid.cellAt(_position);
    if (grid.isWalkable(cell) || std::exchange(_badStart, cell) == cell) return;
    log("Warning: no walk begins at the cell (%d, %d): it is %s", cell.x, cell.y,
        grid.contains(cell) ? "blocked" : "outside the map");
}

bool CCMoveObjProxy::isNearEnough(const WalkRequest& request, const CCMoveObjProxy& leader) const {
    return _position.distanceSquared(request.target) <= request.range * request.range &&
           _position.distanceSquared(leader.getDestination()) <= nearLeaderSquared;
}

Vec2 CCMoveObjProxy::chooseGoal(const WalkRequest& request, const CCMoveObjProxy* leader) const {
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    const Vec2 centre = manager->serverPos2ClientPos(manager->clientPos2ServerPos(request.target));
    if (!(request.range > 0)) return centre;
    const CCKvMapBlock& grid = *_map->getMapBlock();
    if (leader) return getFollowerPos(grid, leader->getPos(), leader->getDestination(), followerDistance);
    return getApproachPos(grid, _node->getPosition(), centre, request.range);
}

bool CCMoveObjProxy::repeatsLastPlan(const Plan& plan) const {
    if (!_lastPlan || plan.time - _lastPlan->time >= repeatTime) return false;
    const Vec2 offset = plan.goal - _lastPlan->goal;
    return std::fabs(offset.x) <= repeatDistance && std::fabs(offset.y) <= repeatDistance;
}

std::vector<Vec2> CCMoveObjProxy::findRoute(const WalkRequest& request, const Vec2& goal,
                                            const CCMoveObjProxy* leader) {
    const Rect view = _map->getViewRect();
    const auto& [origin, size] = view;
    const Rect wideView(origin.x - size.width / 2, origin.y - size.height / 2, size.width * 2, size.height * 2);

    std::vector<Vec2> route;
    // A search that took long isn't made again by all who follow.
    const bool shares = leader && leader->_searchSteps > CCKvMapSceneManager::getInstance()->getRouteTimeout() &&
                        _position.distanceSquared(goal) >= _position.distanceSquared(leader->getPos());
    if (!shares) {
        const Rect* window = request.global ? nullptr : leader && request.range > 0 ? &wideView : &view;
        _map->getRoutePath(_position, goal, route, window);
    } else if (_map->getRoutePath(_position, leader->getPos(), route, &view)) {
        route.insert(route.end(), leader->_route.begin() + leader->_routeIndex, leader->_route.end());
    }
    _searchSteps = route.empty() ? 0 : _map->getSearchSteps();
    return route;
}

/// Moves the route's end a little, so that the two don't stand on the very same spot.
void CCMoveObjProxy::stepAside(const Vec2& goal) {
    const Vec2 offset = _route.back() - goal;
    Vec2 direction = offset.getNormalized();
    if (std::fabs(offset.x) <= 0.01) {
        direction = {0, offset.y < 0 ? -1.0f : 1.0f};
    } else if (std::fabs(offset.y) <= 0.01) {
        direction = {offset.x < 0 ? -1.0f : 1.0f, 0};
    }
    const Vec2 aside = _route.back() + direction * asideOfLeader;
    if (_map->getMapBlock()->isPosWalkable(aside)) _route.back() = aside;
}

float CCMoveObjProxy::secondsPerPixel(float speedFactor) const {
    return 7 / 1000.0f / speedFactor / _map->getMapLayer()->getScale();
}

void CCMoveObjProxy::setMoveSpeed(float speedFactor) {
    if (!isWalking() || !CCKvMapSceneManager::isUsableFactor(speedFactor)) return;
    const float change = secondsPerPixel(speedFactor) / _pace;
    _pace *= change;
    _segmentSeconds *= change;
    _secondsOnSegment = std::max(_secondsOnSegment, 0.0f) * change;
}

}  // namespace engine
