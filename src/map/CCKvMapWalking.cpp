#include "base/log.h"
#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"
#include "map/routes/RouteFinder.h"
#include "map/routes/destinations.h"
#include "map/walking/CCMoveObjProxy.h"

namespace engine {

// How a script's wish reaches the proxy of a node.

/// How many cells away a free one is looked for when a walker is sent onto a block.
static constexpr int snapRadiusInView = 30, snapRadiusGlobal = 100;

void CCKvMap::setMapHero(Node* node) {
    stopAllActions();
    _walkers.setHero(node);
}

bool CCKvMap::addMoveObj(Node* node) {
    if (!node || (getMapHero() && getMapHero()->getNode() == node)) return false;
    _walkers.add(*node);
    return true;
}

// --- Placing ---

bool CCKvMap::notifyPosChange(Node* node) {
    CCMoveObjProxy* proxy = getProxyOf(node);
    if (!proxy) return addMoveObj(node);
    proxy->setPos(node->getPosition());
    return true;
}

bool CCKvMap::setObjPosition(Node* node, const Vec2& position) {
    if (CCMoveObjProxy* proxy = getProxyOf(node)) {
        proxy->setPos(position);
        return true;
    }
    if (!node) return false;
    if (CCKvMapSceneManager::getInstance()->isScaleZ()) {
        node->setLocalZOrder(truncated(getMapSize().height - position.y));
    }
    node->setPosition(position);
    return false;
}

bool CCKvMap::goTo(const Vec2& position) {
    _heroRoute.clear();
    if (!getMapHero()) return false;
    getMapHero()->goTo(position);
    return true;
}

// --- Walking ---

bool CCKvMap::walkTo(Node* node, const WalkRequest& request) {
    std::vector<Cell> cells = walkToTrack(node, request);
    if (cells.empty()) return false;
    if (getProxyOf(node) == getMapHero()) _heroRoute = std::move(cells);
    return true;
}

std::vector<Cell> CCKvMap::walkToTrack(Node* node, WalkRequest request) {
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    const Rect view = getViewRect();
    const CellRect inView{manager->clientPos2ServerPos(view.origin),
                          manager->clientPos2ServerPos({view.getMaxX(), view.getMaxY()})};
    request.target = request.global ? nearestWalkablePos(*_block, request.target, snapRadiusGlobal, nullptr)
                                    : nearestWalkablePos(*_block, request.target, snapRadiusInView, &inView);
    addMoveObj(node);
    CCMoveObjProxy* proxy = getProxyOf(node);
    if (!proxy) return {};
    // Only the hero is sure to be in view.
    if (!proxy->isHero()) request.global = true;
    return proxy->startWalk(request);
}

void CCKvMap::stopWalk(Node* node) {
    if (CCMoveObjProxy* proxy = getProxyOf(node)) proxy->stopWalk();
}

bool CCKvMap::setMoveSpeed(Node* node, float speedFactor) {
    CCMoveObjProxy* proxy = getProxyOf(node);
    if (proxy) proxy->setMoveSpeed(speedFactor);
    return proxy;
}

bool CCKvMap::getRoutePath(const Vec2& start, const Vec2& target, std::vector<Vec2>& route, const Rect* window) {
    RouteFinder finder(*_block, _mapScale);
    const bool found = finder.findPath(start, target, route, window);
    _searchSteps = finder.getSteps();
    if (found && CCKvMapSceneManager::getInstance()->getOptimizeRoute()) RouteFinder::removeLoops(route);
    logToPython("gRP end=%d", found);
    return found;
}

}  // namespace engine
