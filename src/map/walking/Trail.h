#pragma once

#include <vector>

#include "map/Cell.h"

namespace engine {

/// The positions that a walker has passed since its script last heard of them, at most two in each cell.
class Trail {
public:
    /// The way as a server wants it.
    struct Report {
        Cell reached;
        std::vector<int> steps;  // See stepCode.
    };

    /// Forgets all, and begins there.
    void reset(const Vec2& start);
    void append(const Vec2& position, Cell cell);
    void zoom(const MapZoom& zoom);
    bool empty() const { return _points.empty(); }
    /// Is it long enough, or old enough, to be reported?
    bool isDue() const;
    Report report() const;
    /// The next report begins where this one ends.
    void restart() { reset(Vec2(_points.back())); }

private:
    Vec2 _start;
    std::vector<Vec2> _points;
    Cell _lastCell;
    bool _endsWithinCell = false;  // The last two points share it.
    int _steps = 0;
};

}  // namespace engine
