#include <algorithm>
#include <functional>

#include "base/log.h"
#include "map/CCKvMap.h"
#include "map/CCKvMapSceneManager.h"
#include "map/routes/RouteFinder.h"
#include "map/routes/destinations.h"
#include "map/walking/CCMoveObjProxy.h"

namespace engine {

// Which nodes walk, and how a script's wish reaches their proxies.

/// How many cells away a free one is looked for when a walker is sent onto a block.
static constexpr int snapRadiusInView = 30, snapRadiusGlobal = 100;

// --- Proxies ---

CCMoveObjProxy* CCKvMap::makeProxy(Node* node) {
    CCMoveObjProxy* proxy = CCMoveObjProxy::create(node);
    addChild(proxy, -1);
    proxy->setMap(this);
    _proxies.emplace(node, proxy);
    return proxy;
}

void CCKvMap::setMapHero(Node* node) {
    stopAllActions();
    if (_hero && _hero->getNode() == node) return;
    if (_hero) Node::removeChild(_hero);
    if (!node) return;
    dropProxyOf(node);  // Two proxies would pull it two ways.
    _hero = makeProxy(node);
    _hero->setHero(true);
    _hero->setPos(node->getPosition());
}

bool CCKvMap::addMoveObj(Node* node) {
    if (!node || (_hero && _hero->getNode() == node)) return false;
    if (!getProxyOf(node)) makeProxy(node)->setPos(node->getPosition());
    return true;
}

CCMoveObjProxy* CCKvMap::getProxyOf(const Node* node) const {
    const auto found = _proxies.find(node);
    return found == _proxies.end() ? nullptr : found->second;
}

void CCKvMap::dropProxyOf(const Node* node) {
    CCMoveObjProxy* proxy = getProxyOf(node);
    if (proxy && proxy != _hero) Node::removeChild(proxy);
}

void CCKvMap::dropForgottenWalkers() {
    for (auto next = _proxies.begin(); next != _proxies.end();) {
        CCMoveObjProxy* proxy = (next++)->second;  // Its entry goes with it.
        if (proxy->getNode()->getReferenceCount() == 1) Node::removeChild(proxy);
    }
}

void CCKvMap::forgetProxy(CCMoveObjProxy& proxy) {
    if (_hero == &proxy) _hero = nullptr;
    _proxies.erase(proxy.getNode());
    std::ranges::replace(_walking, &proxy, nullptr);
    proxy.setMap(nullptr);
}

// --- Steps ---

void CCKvMap::addWalking(CCMoveObjProxy& proxy) {
    if (std::ranges::find(_walking, &proxy) == _walking.end()) _walking.push_back(&proxy);
}

void CCKvMap::stepWalkers(float dt) {
    const auto isWalking = [](const CCMoveObjProxy* proxy) { return proxy && proxy->isWalking(); };
    // By index: scripts that hear of a step may send others on their way.
    for (size_t i = 0; i < _walking.size(); ++i) {
        if (isWalking(_walking[i])) _walking[i]->step(dt);
    }
    std::erase_if(_walking, std::not_fn(isWalking));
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
    if (!_hero) return false;
    _hero->goTo(position);
    return true;
}

// --- Walking ---

bool CCKvMap::walkTo(Node* node, const WalkRequest& request) {
    std::vector<Cell> cells = walkToTrack(node, request);
    if (cells.empty()) return false;
    if (_hero && _hero->getNode() == node) _heroRoute = std::move(cells);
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
