#include "map/walking/Trail.h"

#include <cmath>

#include "map/CCKvMapSceneManager.h"
#include "map/walking/crossedCells.h"

namespace engine {

static constexpr size_t mostPoints = 12;
static constexpr int mostCellsApart = 5, mostSteps = 600;

void Trail::reset(const Vec2& start) {
    _start = start;
    _points.clear();
    _steps = 0;
}

void Trail::append(const Vec2& position, Cell cell) {
    ++_steps;
    const bool staysInCell = !_points.empty() && cell == _lastCell;
    if (staysInCell && _endsWithinCell) _points.pop_back();
    _points.push_back(position);
    _lastCell = cell;
    _endsWithinCell = staysInCell;
}

void Trail::zoom(const MapZoom& zoom) {
    _start = zoom(_start);
    for (Vec2& point : _points) point = zoom(point);
}

bool Trail::isDue() const {
    if (_points.empty()) return false;
    if (_points.size() >= mostPoints || _steps >= mostSteps) return true;
    const Vec2 way = _points.back() - _points.front();
    const float tooFar = (mostCellsApart + 1) * CCKvMapSceneManager::getInstance()->getCellSize();
    return std::fabs(way.x) >= tooFar || std::fabs(way.y) >= tooFar;
}

Trail::Report Trail::report() const {
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    const float cellSize = manager->getCellSize();
    std::vector<Cell> cells;
    Vec2 from = _start;
    for (const Vec2& point : _points) getCrossedCells(std::exchange(from, point), point, cells, cellSize);
    cells.push_back(manager->clientPos2ServerPos(from));

    // Next to a corner rounding may skip a cell: the steps lead to each all the same.
    Report report{manager->clientPos2ServerPos(_start), {}};
    for (const Cell cell : cells) {
        while (report.reached != cell) {
            const Cell step = (cell - report.reached).signs();
            report.steps.push_back(stepCode(step));
            report.reached = report.reached + step;
        }
    }
    return report;
}

}  // namespace engine
