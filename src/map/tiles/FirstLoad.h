#pragma once

#include <chrono>
#include <map>
#include <string>

#include "math/Vec2.h"

namespace engine {

class CCKvMap;

/// The tiles round the place where a view starts: asked for together, and counted as they arrive. Scripts hear of each,
/// and may answer by leaving the map or by starting another view, so they are told last.
class FirstLoad {
public:
    enum State { IDLE, SELECTED, LOADING, LOADED };

    explicit FirstLoad(CCKvMap& map) : _map(map) {}

    State getState() const { return _state; }
    void setState(State state) { _state = state; }
    /// Chooses the tiles; the next update asks for them.
    void begin(const Vec2& start);
    void update();
    /// It is on the map already.
    void onTileReady(const std::string& tileName);
    /// Those of an earlier view.
    void unloadOtherTiles();

private:
    /// By name; true once the tile has arrived.
    using TileSet = std::map<std::string, bool>;

    void requestTiles();
    void finish();

    CCKvMap& _map;
    State _state = IDLE;
    std::chrono::steady_clock::time_point _start;
    TileSet _tiles;
    TileSet _backgroundTiles;
    size_t _arrived = 0;
};

}  // namespace engine
