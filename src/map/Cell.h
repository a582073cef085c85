#pragma once

#include <compare>

#include "math/Vec2.h"

namespace engine {

/// A place on one of the map's grids, as the server and the scripts name it. Ordered by x, then y.
struct Cell {
    int x = 0;
    int y = 0;

    auto operator<=>(const Cell&) const = default;
    friend Cell operator+(Cell a, Cell b) { return {a.x + b.x, a.y + b.y}; }
    friend Cell operator-(Cell a, Cell b) { return {a.x - b.x, a.y - b.y}; }
    friend Cell operator*(Cell a, int factor) { return {a.x * factor, a.y * factor}; }

    /// -1, 0 or 1 on each axis.
    Cell signs() const { return {(x > 0) - (x < 0), (y > 0) - (y < 0)}; }
};

/// The number by which scripts and servers know the direction of a step; -1 for none.
inline int stepCode(Cell step) {
    constexpr int codes[3][3] = {{1, 5, 2}, {4, -1, 6}, {0, 7, 3}};
    const Cell sign = step.signs();
    return codes[sign.x + 1][sign.y + 1];
}

/// The cells from `low` to `high`, both included.
struct CellRect {
    Cell low;
    Cell high;

    bool operator==(const CellRect&) const = default;
    bool contains(Cell cell) const {
        return cell.x >= low.x && cell.x <= high.x && cell.y >= low.y && cell.y <= high.y;
    }
};

/// Towards zero. Scripts may give any number: what is too large to count with ends at a limit far outside every map.
inline int truncated(double value) {
    constexpr int limit = 1 << 29;
    if (value >= limit) return limit;
    return value > -limit ? static_cast<int>(value) : -limit;
}

/// How long a cell's side is on a map, and with it where each cell lies.
struct CellScale {
    float mapScale = 1;
    int unit = 1;  // The side at scale 1, in pixels.

    Cell cellAt(const Vec2& position) const {
        const auto side = static_cast<float>(unit);
        return {truncated(position.x / mapScale / side), truncated(position.y / mapScale / side)};
    }
    Vec2 centreOf(Cell cell) const {
        const auto centre = [this](int index) {
            return static_cast<float>(double{mapScale} * (index + (index >= 0 ? 0.5 : -0.5)) * unit);
        };
        return {centre(cell.x), centre(cell.y)};
    }
};

/// A change of a map's scale: where it puts what stands on the map. The way leads over the cells' centres, so that who
/// stands on one does so afterwards, however often the scale changes.
struct MapZoom {
    CellScale from;
    CellScale to;

    float ratio() const { return to.mapScale / from.mapScale; }
    Vec2 operator()(const Vec2& position) const {
        const Cell cell = from.cellAt(position);
        return to.centreOf(cell) + (position - from.centreOf(cell)) * ratio();
    }
};

}  // namespace engine
