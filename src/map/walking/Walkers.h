#pragma once

#include <unordered_map>
#include <vector>

namespace engine {

class CCKvMap;
class CCMoveObjProxy;
class Node;

/// The proxies of a map, one for each node that walks. Those on their way take their steps together, once a frame.
/// Proxies are children of the map, and have themselves forgotten when they are taken away.
class Walkers {
public:
    explicit Walkers(CCKvMap& map) : _map(map) {}
    ~Walkers();

    CCMoveObjProxy* getHero() const { return _hero; }
    /// Null removes the hero.
    void setHero(Node* node);
    /// Null for a node that has no proxy.
    CCMoveObjProxy* find(const Node* node) const;
    /// Makes the proxy of a node that has none.
    void add(Node& node);

    /// The hero keeps his.
    void dropProxyOf(const Node* node);
    /// The proxies of nodes that nobody else holds: those inside a child of the map go without its being told.
    void dropForgotten();
    void dropAll();
    /// The proxy isn't a child of the map any more.
    void forget(CCMoveObjProxy& proxy);

    /// From now on it takes its steps with the others.
    void setOut(CCMoveObjProxy& proxy);
    void step(float dt);

private:
    CCMoveObjProxy* makeProxy(Node& node);

    CCKvMap& _map;
    std::unordered_map<const Node*, CCMoveObjProxy*> _proxies;  // By their nodes.
    CCMoveObjProxy* _hero = nullptr;                            // One of them.
    /// Whose walk is over stays until all have taken their steps; null for one that was taken away.
    std::vector<CCMoveObjProxy*> _walking;
};

}  // namespace engine
