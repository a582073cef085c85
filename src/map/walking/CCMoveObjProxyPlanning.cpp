#include <cmath>

#include "actions/CallFunc.h"
#include "actions/MoveBy.h"
#include "actions/Sequence.h"
#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"
#include "map/grids/CCKvMapBlock.h"
#include "map/routes/destinations.h"
#include "map/tiles/CCKvMapMap.h"
#include "map/walking/CCMoveObjProxy.h"

namespace engine {

// From a request to a running walk. Lengths are pixels of the map; the leader is the walker that this one follows.

static constexpr float secondsPerPixel = 7 / 1000.0f;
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
    if (route.empty()) return {};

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
    beginSegment(_position);
    _routeLength = lengthOf(_position, _route);
    // Both arrive together.
    if (leader) _startDelay = leader->_routeLength - _routeLength + leader->_startDelay;
    runRoute(request.speedFactor, _startDelay);
    return cells;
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
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    const float scale = _map->getWorldScale();
    const Vec2 origin =
        -(_map->getPosition() / scale + (_map->getParent() ? _map->getParent()->getPosition() : Vec2()));
    const Vec2 size = Vec2(manager->getVisibleSize().width, manager->getVisibleSize().height) / scale;
    const Rect view(origin.x, origin.y, size.x, size.y);
    const Rect wideView(origin.x - size.x / 2, origin.y - size.y / 2, size.x * 2, size.y * 2);

    std::vector<Vec2> route;
    // A search that took long isn't made again by all who follow.
    const bool shares = leader && leader->_searchSteps > manager->getRouteTimeout() &&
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

void CCMoveObjProxy::setMoveSpeed(float speedFactor) {
    if (!isWalking() || !CCKvMapSceneManager::isUsableFactor(speedFactor)) return;
    stopWalkAction();
    runRoute(speedFactor, 0);
}

void CCMoveObjProxy::runRoute(float speedFactor, float wait) {
    const float pace = secondsPerPixel / speedFactor / _map->getMapLayer()->getScale();
    std::vector<FiniteTimeAction*> actions;
    if (wait > 0) actions.push_back(MoveTo::create(wait * pace, _position));
    Vec2 from = _position;
    for (size_t i = _routeIndex; i < _route.size(); ++i) {
        actions.push_back(MoveTo::create(from.distance(_route[i]) * pace, _route[i]));
        from = _route[i];
    }
    actions.push_back(CallFunc::create([this] { stopWalk(); }));
    _walkAction = runAction(Sequence::create(actions));
}

}  // namespace engine
