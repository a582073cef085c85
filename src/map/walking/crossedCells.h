#pragma once

#include <vector>

#include "map/Cell.h"

namespace engine {

/// Appends the cells that the line enters, in order. Through a corner it goes straight to the diagonal neighbour.
void getCrossedCells(const Vec2& from, const Vec2& to, std::vector<Cell>& cells, float cellSize);

/// The cells between two that are far apart on both axes: along x first, then along y.
std::vector<Cell> getGapCells(Cell from, Cell to);

}  // namespace engine
