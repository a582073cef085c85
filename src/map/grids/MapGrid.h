#pragma once

#include "map/Cell.h"
#include "scene/Node.h"

namespace engine {

/// Cells laid over the map. It is a node only to be scaled with the map; it draws nothing.
class MapGrid : public Node {
public:
    int getCellWidth() const { return _cellWidth; }
    int getCellHeight() const { return _cellHeight; }

    /// The cell under a position of the map, whether or not the grid reaches that far.
    Cell cellAt(const Vec2& position) const {
        return {truncated(position.x / _scaleX / static_cast<float>(_cellWidth)),
                truncated(position.y / _scaleX / static_cast<float>(_cellHeight))};
    }
    Vec2 centreOf(Cell cell) const {
        return {static_cast<float>((cell.x + 0.5) * _cellWidth * _scaleX),
                static_cast<float>((cell.y + 0.5) * _cellHeight * _scaleX)};
    }

protected:
    int _cellWidth = 20;
    int _cellHeight = 20;
};

}  // namespace engine
