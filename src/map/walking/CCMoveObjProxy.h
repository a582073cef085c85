#pragma once

#include <chrono>
#include <optional>

#include "map/walking/CCNodeProxy.h"
#include "map/walking/Direction.h"
#include "map/walking/Trail.h"
#include "map/walking/WalkRequest.h"

namespace engine {

class CCKvMap;

/// Walks a script's node over the map. The map has all its walkers step together, once a frame. A step tells the node's
/// script of turns, shelters, cells, jumps and the way behind it.
///
/// A script may answer anything by stopping the walk, starting another or leaving the map. What is left of the step
/// then doesn't happen.
class CCMoveObjProxy : public CCNodeProxy {
public:
    static constexpr int shelterOpacity = 128;

    /// Null without a node.
    static CCMoveObjProxy* create(Node* node);

    bool isHero() const { return _isHero; }
    void setHero(bool hero) { _isHero = hero; }
    CCKvMap* getMap() const { return _map; }
    /// Null ends its walk, silently.
    void setMap(CCKvMap* map);
    void setParent(Node* parent) override;

    /// Placing: a walk ends silently, and what wasn't reported of it is dropped.
    void setPos(const Vec2& position) override;
    using Node::setPosition;
    void setPosition(float x, float y) override { setPos({x, y}); }
    /// Placing with "MoveEnd", and with the view.
    void goTo(const Vec2& position);
    /// The map's scale has changed: all places with it. A walk goes on.
    void zoom(const MapZoom& zoom);

    /// The cells where the new walk starts, turns and ends. None when the request is ignored or there is no way: a walk
    /// under way goes on then.
    std::vector<Cell> startWalk(const WalkRequest& request);
    /// With "MoveEnd".
    void stopWalk();
    /// For the rest of the walk under way.
    void setMoveSpeed(float speedFactor);
    bool isWalking() const { return !_route.empty(); }
    /// Goes on for so many seconds. Only while it walks.
    void step(float dt);
    /// Where its walk ends, or where it stands.
    Vec2 getDestination() const { return _route.empty() ? _position : _route.back(); }

private:
    /// What the walker stands on, unless that is a jump: those count with their values, from 0 on.
    enum Area { BLOCKED = -3, SHELTER = -2, OPEN = -1 };
    struct Plan {
        std::chrono::steady_clock::time_point time;
        Vec2 goal;
    };

    explicit CCMoveObjProxy(Node& node);
    ~CCMoveObjProxy() override;

    // Steps.
    /// False when a script that heard of it has ended the walk.
    bool moveTo(const Vec2& position);
    void beginSegment(Vec2 start);
    void changeDirection(const Direction& direction);
    void updateZOrder();
    void updateAreaState(Cell cell);
    bool updateServerCell(Cell cell);
    void checkJump(Cell cell);
    void reportTrail();
    void clearWalk();

    // Planning (CCMoveObjProxyPlanning.cpp).
    bool isNearEnough(const WalkRequest& request, const CCMoveObjProxy& leader) const;
    Vec2 chooseGoal(const WalkRequest& request, const CCMoveObjProxy* leader) const;
    bool repeatsLastPlan(const Plan& plan) const;
    std::vector<Vec2> findRoute(const WalkRequest& request, const Vec2& goal, const CCMoveObjProxy* leader);
    void stepAside(const Vec2& goal);
    float secondsPerPixel(float speedFactor) const;
    /// Says why there is no way, when that is the place where it stands.
    void reportBadStart();

    CCKvMap* _map = nullptr;  // It clears this when it lets go.
    bool _isHero = false;
    bool _tellingEnd = false;
    /// Counts the ends of walks: by it a step sees that a script has ended the one it belongs to.
    unsigned _walkNumber = 0;

    // What every step reads stands together: with many walkers it mostly waits for memory.
    Vec2 _segmentStart, _segmentEnd;
    float _segmentSeconds = 0;
    float _secondsOnSegment = 0;  // Below 0 it still waits to set out.
    bool _setsOut = false;        // No step was taken yet.
    Direction _segmentDirection;

    // What the script was last told.
    Direction _direction;
    int _area = OPEN;
    Trail _trail;
    Cell _serverCell;

    std::vector<Vec2> _route;
    size_t _routeIndex = 0;  // The point being walked to.
    float _pace = 0;         // In seconds for each pixel.
    std::optional<Plan> _lastPlan;
    // For those who follow it. Lengths are pixels, as the walk was planned.
    float _routeLength = 0;
    float _startDelay = 0;
    int _searchSteps = 0;
    Cell _badStart{-1, -1};  // The last that was reported.
};

}  // namespace engine
