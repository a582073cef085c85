#pragma once

#include <optional>
#include <vector>

#include "map/Cell.h"
#include "math/Rect.h"

namespace engine {

class CCKvMapBlock;

/// Finds the way between two positions of the map: the straight line when that is free, else a chain of cells by A*,
/// reduced to its turns, of which those are left out that a walker can see past.
///
/// Servers check the routes, so the order in which cells are tried and the precision of each sum must stay as they are.
class RouteFinder {
public:
    RouteFinder(const CCKvMapBlock& grid, float mapScale) : _grid(grid), _mapScale(mapScale) {}

    /// Appends the points to walk through; the last is the centre of the target's cell, or of a free one nearby.
    /// `window` limits the search, unless it is null.
    bool findPath(const Vec2& start, const Vec2& target, std::vector<Vec2>& route, const Rect* window);
    /// Is a band of four units round the line free? The ends themselves don't count.
    bool isLineWalkable(const Vec2& from, const Vec2& to) const;
    float getCellWeight(Cell cell) const;
    /// How many cells the search has expanded; 1 when none was needed.
    int getSteps() const { return _steps; }

    /// Cuts out what lies between two visits of the same spot.
    static void removeLoops(std::vector<Vec2>& route);

private:
    /// A cell that the search has reached. It keeps the way by which it was reached first.
    struct AStarItem {
        Cell cell;
        float cost;  // From the start, in cells.
        int parent;  // Its place among the items; -1 for the start.
    };

    bool isCentreLineWalkable(const Vec2& from, const Vec2& to) const;
    bool canStep(Cell from, Cell step) const;
    std::optional<Cell> freeCellNear(Cell cell) const;
    CellRect searchArea(const Rect* window, Cell start) const;
    /// The goal's place among the items, or -1.
    int search(Cell start, Cell goal, const CellRect& area);
    /// From the goal back to the turn next to the start.
    std::vector<Vec2> turningPoints(int goalItem) const;
    size_t nextAnchor(const std::vector<Vec2>& turns, size_t anchor) const;

    const CCKvMapBlock& _grid;
    const float _mapScale;
    std::vector<AStarItem> _items;
    int _steps = 1;
};

}  // namespace engine
