#include "map/walking/crossedCells.h"

#include <cmath>

namespace engine {

namespace {

struct Crossing {
    Cell entered;
    float along;  // 0 at the line's start, 1 at its end.
};

}  // namespace

static Cell cellOf(const Vec2& point, float cellSize) {
    return {truncated(point.x / cellSize), truncated(point.y / cellSize)};
}

/// Where the line passes from one column into the next.
static std::vector<Crossing> columnCrossings(const Vec2& from, const Vec2& to, float cellSize) {
    const Cell first = cellOf(from, cellSize), last = cellOf(to, cellSize);
    const int step = first.x < last.x ? 1 : -1;
    const Vec2 line = to - from;
    std::vector<Crossing> crossings;
    for (int column = first.x; column != last.x; column += step) {
        const float x = static_cast<float>(step > 0 ? column + 1 : column) * cellSize;
        const float y = (x - from.x) * (line.y / line.x) + from.y;
        int row = truncated(y / cellSize);
        if (static_cast<float>(row) * cellSize == y && last.y < first.y) --row;
        const float alongX = std::fabs((x - from.x) / line.x);
        const float alongY = line.y == 0 ? alongX : std::fabs((y - from.y) / line.y);
        crossings.push_back({{column + step, row}, (alongX + alongY) / 2});
    }
    return crossings;
}

static std::vector<Crossing> rowCrossings(const Vec2& from, const Vec2& to, float cellSize) {
    std::vector<Crossing> crossings = columnCrossings({from.y, from.x}, {to.y, to.x}, cellSize);
    for (Crossing& crossing : crossings) std::swap(crossing.entered.x, crossing.entered.y);
    return crossings;
}

void getCrossedCells(const Vec2& from, const Vec2& to, std::vector<Cell>& cells, float cellSize) {
    Cell previous = cellOf(from, cellSize);
    if (previous == cellOf(to, cellSize)) return;
    const auto enter = [&](Cell cell) {
        if (cell == previous) return;
        for (const Cell between : getGapCells(previous, cell)) cells.push_back(between);
        cells.push_back(cell);
        previous = cell;
    };
    const std::vector<Crossing> rows = rowCrossings(from, to, cellSize);
    auto row = rows.begin();
    for (const Crossing& column : columnCrossings(from, to, cellSize)) {
        for (; row != rows.end() && row->along < column.along; ++row) enter(row->entered);
        // A corner is one crossing.
        if (row != rows.end() && row->along == column.along) ++row;
        enter(column.entered);
    }
    for (; row != rows.end(); ++row) enter(row->entered);
}

std::vector<Cell> getGapCells(Cell from, Cell to) {
    const Cell gap = to - from, step = gap.signs();
    std::vector<Cell> cells;
    if (std::abs(gap.x) < 2 || std::abs(gap.y) < 2) return cells;
    for (int x = from.x + step.x; x != to.x; x += step.x) cells.push_back({x, from.y});
    for (int y = from.y; y != to.y; y += step.y) cells.push_back({to.x, y});
    return cells;
}

}  // namespace engine
