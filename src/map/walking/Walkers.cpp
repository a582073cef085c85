#include "map/walking/Walkers.h"

#include <algorithm>
#include <functional>

#include "map/CCKvMap.h"
#include "map/walking/CCMoveObjProxy.h"

namespace engine {

Walkers::~Walkers() {
    // Scripts may hold on to proxies.
    for (const auto& [node, proxy] : _proxies) proxy->setMap(nullptr);
}

CCMoveObjProxy* Walkers::makeProxy(Node& node) {
    CCMoveObjProxy* proxy = CCMoveObjProxy::create(&node);
    _map.addChild(proxy, -1);
    proxy->setMap(&_map);
    _proxies.emplace(&node, proxy);
    return proxy;
}

void Walkers::setHero(Node* node) {
    if (_hero && _hero->getNode() == node) return;
    if (_hero) _hero->removeFromParent();
    if (!node) return;
    dropProxyOf(node);  // Two proxies would pull it two ways.
    _hero = makeProxy(*node);
    _hero->setHero(true);
    _hero->setPos(node->getPosition());
}

CCMoveObjProxy* Walkers::find(const Node* node) const {
    const auto found = _proxies.find(node);
    return found == _proxies.end() ? nullptr : found->second;
}

void Walkers::add(Node& node) {
    if (!find(&node)) makeProxy(node)->setPos(node.getPosition());
}

// --- Leaving ---

void Walkers::dropProxyOf(const Node* node) {
    CCMoveObjProxy* proxy = find(node);
    if (proxy && proxy != _hero) proxy->removeFromParent();
}

void Walkers::dropForgotten() {
    for (auto next = _proxies.begin(); next != _proxies.end();) {
        CCMoveObjProxy* proxy = (next++)->second;  // Its entry goes with it.
        if (proxy->getNode()->getReferenceCount() == 1) proxy->removeFromParent();
    }
}

void Walkers::dropAll() {
    const auto proxies = _proxies;
    for (const auto& [node, proxy] : proxies) proxy->removeFromParent();
}

void Walkers::forget(CCMoveObjProxy& proxy) {
    if (_hero == &proxy) _hero = nullptr;
    _proxies.erase(proxy.getNode());
    std::ranges::replace(_walking, &proxy, nullptr);
    proxy.setMap(nullptr);
}

// --- Steps ---

void Walkers::setOut(CCMoveObjProxy& proxy) {
    if (std::ranges::find(_walking, &proxy) == _walking.end()) _walking.push_back(&proxy);
}

void Walkers::step(float dt) {
    const auto isWalking = [](const CCMoveObjProxy* proxy) { return proxy && proxy->isWalking(); };
    // By index: scripts that hear of a step may send others on their way.
    for (size_t i = 0; i < _walking.size(); ++i) {
        if (isWalking(_walking[i])) _walking[i]->step(dt);
    }
    std::erase_if(_walking, std::not_fn(isWalking));
}

}  // namespace engine
