#pragma once

#include <optional>
#include <string_view>

#include "map/grids/MapGrid.h"

namespace engine {

/// A small counter for each cell: above 0 it is blocked, or sheltered. Scripts stack their own blocks on those of the
/// file, and lift them again.
class CCKvMapBlock : public MapGrid {
public:
    static CCKvMapBlock* create();

    // Width and height in 16 bits each, then a signed byte a cell, the bottom row first. A failure changes nothing.
    bool loadFromFile(const std::string& path, int cellWidth, int cellHeight);
    bool loadFromMemory(std::string_view bytes, int cellWidth, int cellHeight);

    // In cells.
    int getWidth() const { return _width; }
    int getHeight() const { return _height; }
    bool contains(Cell cell) const { return cell.x >= 0 && cell.x < _width && cell.y >= 0 && cell.y < _height; }
    /// Nothing outside the grid.
    std::optional<Cell> positionToCell(const Vec2& position) const;

    // Outside the grid a cell is neither.
    bool isBlocked(Cell cell) const { return contains(cell) && _cells[indexOf(cell)] > 0; }
    bool isWalkable(Cell cell) const { return contains(cell) && _cells[indexOf(cell)] <= 0; }
    /// By the server's cells.
    bool isPosWalkable(const Vec2& position) const;
    /// A bit for each walkable neighbour, clockwise from the lower left one.
    uint8_t getNeighbourMask(Cell cell) const;

    /// -1 outside the grid.
    int getValue(Cell cell) const { return contains(cell) ? _cells[indexOf(cell)] : -1; }
    /// Up to 127.
    void addValue(Cell cell);
    /// Down to 0.
    void subtractValue(Cell cell);
    void clearValues();

private:
    size_t indexOf(Cell cell) const { return static_cast<size_t>(cell.y) * _width + cell.x; }

    std::vector<int8_t> _cells;
    int _width = 0;
    int _height = 0;
};

}  // namespace engine
