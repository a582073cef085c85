#include "map/routes/RouteFinder.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "map/CCKvMapSceneManager.h"
#include "map/grids/CCKvMapBlock.h"
#include "map/routes/OpenList.h"

namespace engine {

static constexpr float halfBandWidth = 2;
static constexpr int targetRings = 4;
static constexpr size_t longestShortcut = 4;

/// Straight on first, then more and more to the sides, backwards last.
static std::span<const Cell, 8> neighbourOrder(Cell travel) {
    static constexpr Cell orders[8][8] = {
        {{1, -1}, {0, -1}, {1, 0}, {-1, -1}, {1, 1}, {-1, 0}, {0, 1}, {-1, 1}},
        {{-1, -1}, {-1, 0}, {0, -1}, {-1, 1}, {1, -1}, {0, 1}, {1, 0}, {1, 1}},
        {{-1, 1}, {0, 1}, {-1, 0}, {1, 1}, {-1, -1}, {1, 0}, {0, -1}, {1, -1}},
        {{1, 1}, {1, 0}, {0, 1}, {1, -1}, {-1, 1}, {0, -1}, {-1, 0}, {-1, -1}},
        {{0, -1}, {-1, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {1, 1}, {0, 1}},
        {{-1, 0}, {-1, 1}, {-1, -1}, {0, 1}, {0, -1}, {1, 1}, {1, -1}, {1, 0}},
        {{0, 1}, {1, 1}, {-1, 1}, {1, 0}, {-1, 0}, {1, -1}, {-1, -1}, {0, -1}},
        {{1, 0}, {1, -1}, {1, 1}, {0, -1}, {0, 1}, {-1, -1}, {-1, 1}, {-1, 0}},
    };
    const int code = stepCode(travel);
    return orders[code < 0 ? stepCode({0, 1}) : code];
}

static float lengthOf(Cell offset) {
    return std::sqrt(static_cast<float>(int64_t{offset.x} * offset.x + int64_t{offset.y} * offset.y));
}

// --- The line of sight ---

bool RouteFinder::isCentreLineWalkable(const Vec2& from, const Vec2& to) const {
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    const Vec2 line = to - from;
    const int points = std::max(truncated(std::fabs(line.x)), truncated(std::fabs(line.y)));
    const Vec2 step(static_cast<float>(line.x / (points + 1.0)), static_cast<float>(line.y / (points + 1.0)));
    for (int i = 1; i <= points; ++i) {
        if (!_grid.isWalkable(manager->clientPos2ServerPos(from + step * static_cast<float>(i)))) return false;
    }
    return true;
}

/// From the middle of the band to its edge.
static Vec2 sideOf(const Vec2& line) {
    if (std::fabs(line.x) <= 0.01) return {halfBandWidth, 0};
    if (std::fabs(line.y) <= 0.01) return {0, halfBandWidth};
    const float slope = -line.y / line.x;
    const float rise = halfBandWidth / std::sqrt(slope * slope + 1);
    return {slope * rise, rise};
}

bool RouteFinder::isLineWalkable(const Vec2& from, const Vec2& to) const {
    if (!isCentreLineWalkable(from, to)) return false;
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    if (manager->clientPos2ServerPos(from) == manager->clientPos2ServerPos(to)) return true;
    const Vec2 side = sideOf(to - from);
    return isCentreLineWalkable(from + side, to + side) && isCentreLineWalkable(from - side, to - side);
}

// --- The search ---

bool RouteFinder::findPath(const Vec2& start, const Vec2& target, std::vector<Vec2>& route, const Rect* window) {
    _steps = 1;
    const std::optional<Cell> first = _grid.positionToCell(start);
    std::optional<Cell> goal = _grid.positionToCell(target);
    if (!first || !goal || first == goal || !_grid.isWalkable(*first)) return false;
    goal = freeCellNear(*goal);
    if (!goal) return false;
    if (isLineWalkable(start, target)) {
        route.push_back(CCKvMapSceneManager::getInstance()->serverPos2ClientPos(*goal));
        return true;
    }
    const std::vector<Vec2> turns = turningPoints(search(*first, *goal, searchArea(window, *first)));
    if (turns.empty()) return false;
    for (size_t anchor = turns.size() - 1; anchor > 0; anchor = nextAnchor(turns, anchor)) {
        route.push_back(turns[anchor]);
    }
    route.push_back(turns[0]);
    return true;
}

/// Nobody squeezes past the corner of a block.
bool RouteFinder::canStep(Cell from, Cell step) const {
    if (!_grid.isWalkable(from + step)) return false;
    if (step.x == 0 || step.y == 0) return true;
    return _grid.isWalkable({from.x + step.x, from.y}) && _grid.isWalkable({from.x, from.y + step.y});
}

std::optional<Cell> RouteFinder::freeCellNear(Cell cell) const {
    static constexpr Cell directions[] = {{1, 1}, {1, -1}, {-1, -1}, {-1, 1}, {0, 1}, {1, 0}, {0, -1}, {-1, 0}};
    if (_grid.isWalkable(cell)) return cell;
    for (int ring = 1; ring <= targetRings; ++ring) {
        for (const Cell direction : directions) {
            if (canStep(cell, direction * ring)) return cell + direction * ring;
        }
    }
    return std::nullopt;
}

CellRect RouteFinder::searchArea(const Rect* window, Cell start) const {
    Cell low, end{_grid.getWidth(), _grid.getHeight()};
    if (window) {
        low = _grid.positionToCell(window->origin).value_or(low);
        end = _grid.positionToCell({window->getMaxX(), window->getMaxY()}).value_or(end);
    }
    // The walker may stand outside the window.
    return {{std::min(low.x, start.x), std::min(low.y, start.y)},
            {std::max(end.x - 1, start.x), std::max(end.y - 1, start.y)}};
}

float RouteFinder::getCellWeight(Cell cell) const {
    return static_cast<float>(_grid.getCellWidth()) * (_grid.getNeighbourMask(cell) ? 10001.0f : 1.0f) * _mapScale;
}

int RouteFinder::search(Cell start, Cell goal, const CellRect& area) {
    // The same for every cell that a step leads to or from. Adding it rounds the keys, and so makes ties of near ones.
    const float weight = getCellWeight(start);
    const size_t columns = area.high.x - area.low.x + 1;
    std::vector<bool> reached(columns * (area.high.y - area.low.y + 1));
    const auto isReached = [&](Cell cell) { return reached[(cell.y - area.low.y) * columns + (cell.x - area.low.x)]; };
    OpenList open;
    const auto reach = [&](const AStarItem& item) {
        isReached(item.cell) = true;
        open.push({item.cost + lengthOf(goal - item.cell) + weight, item.cell.x, static_cast<int>(_items.size())});
        _items.push_back(item);
    };

    _items.clear();
    reach({start, 0, -1});
    Cell previous = start;
    for (int expanded = 1; !open.empty(); ++expanded) {
        const int index = open.pop();
        const AStarItem item = _items[index];
        if (item.cell == goal) return index;
        _steps = expanded;
        for (const Cell step : neighbourOrder(item.cell - previous)) {
            const Cell next = item.cell + step;
            if (!area.contains(next) || isReached(next) || !canStep(item.cell, step)) continue;
            reach({next, item.cost + lengthOf(step), index});
        }
        previous = item.cell;
    }
    return -1;
}

// --- From cells to a route ---

std::vector<Vec2> RouteFinder::turningPoints(int goalItem) const {
    std::vector<Vec2> turns;
    Cell stepAfter;
    for (int index = goalItem; index > 0; index = _items[index].parent) {
        const AStarItem& item = _items[index];
        const Cell step = item.cell - _items[item.parent].cell;
        if (step != stepAfter) turns.push_back(_grid.centreOf(item.cell));
        stepAfter = step;
    }
    return turns;
}

/// The turn to walk to from this one: the last of those that are in sight, or else the very next.
size_t RouteFinder::nextAnchor(const std::vector<Vec2>& turns, size_t anchor) const {
    size_t inSight = 0;
    while (inSight <= longestShortcut && isLineWalkable(turns[anchor], turns[anchor - 1 - inSight])) {
        if (++inSight == anchor) return 0;
    }
    return anchor - std::clamp<size_t>(inSight, 1, longestShortcut);
}

void RouteFinder::removeLoops(std::vector<Vec2>& route) {
    if (route.size() < 3) return;
    const auto spotOf = [](const Vec2& point) { return Cell{truncated(point.x * 10), truncated(point.y * 10)}; };
    std::vector<Vec2> kept;
    for (const Vec2& point : route) {
        const auto firstVisit = std::ranges::find(kept, spotOf(point), spotOf);
        if (firstVisit == kept.end()) {
            kept.push_back(point);
        } else {
            kept.erase(firstVisit + 1, kept.end());
        }
    }
    route = std::move(kept);
}

}  // namespace engine
