#include "map/routes/destinations.h"

#include <algorithm>
#include <span>

#include "map/CCKvMapSceneManager.h"
#include "map/grids/CCKvMapBlock.h"

namespace engine {

Vec2 nearestWalkablePos(const CCKvMapBlock& grid, const Vec2& position, int radius, const CellRect* within) {
    static constexpr Cell directions[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}, {1, 1}, {1, -1}, {-1, -1}, {-1, 1}};
    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    const std::optional<Cell> cell = grid.positionToCell(position);
    if (!cell) return position;
    if (grid.isWalkable(*cell)) return manager->serverPos2ClientPos(*cell);
    for (int ring = 1; ring <= radius; ++ring) {
        for (const Cell direction : directions) {
            const Cell candidate = *cell + direction * ring;
            if (!grid.isWalkable(candidate) || (within && !within->contains(candidate))) continue;
            return manager->serverPos2ClientPos(candidate);
        }
    }
    return position;
}

/// The centre of the box's free cell that is nearest to the walker, when that is nearer than `best`. Of equals the one
/// further out wins.
static Vec2 nearestInBox(const CCKvMapBlock& grid, CellRect box, const Vec2& walker, Vec2 best) {
    const auto consider = [&](Cell cell) {
        if (!grid.isWalkable(cell)) return;
        const Vec2 centre = CCKvMapSceneManager::getInstance()->serverPos2ClientPos(cell);
        if (centre.distanceSquared(walker) < best.distanceSquared(walker)) best = centre;
    };
    auto& [low, high] = box;
    for (; low.x <= high.x && low.y <= high.y; low = low + Cell{1, 1}, high = high - Cell{1, 1}) {
        for (int x = low.x; x <= high.x; ++x) consider({x, low.y});
        for (int y = low.y; y <= high.y; ++y) consider({high.x, y});
        for (int x = low.x; x <= high.x; ++x) consider({x, high.y});
        for (int y = low.y; y <= high.y; ++y) consider({low.x, y});
    }
    return best;
}

Vec2 getApproachPos(const CCKvMapBlock& grid, const Vec2& walker, const Vec2& target, float distance) {
    if (distance <= 0) return target;
    if (walker.distanceSquared(target) <= distance * distance) return walker;
    const Vec2 before = walker + (target - walker) * (1 - distance / walker.distance(target));
    if (grid.isPosWalkable(before)) return before;

    const CCKvMapSceneManager* manager = CCKvMapSceneManager::getInstance();
    const Cell low = manager->clientPos2ServerPos(target - Vec2(distance, distance));
    const Cell high = manager->clientPos2ServerPos(target + Vec2(distance, distance));
    const CellRect box{{std::max(low.x, 0), std::max(low.y, 0)},
                       {std::min(high.x, grid.getWidth()), std::min(high.y, grid.getHeight())}};
    return nearestInBox(grid, box, walker, target);
}

/// Of the places, the one that lies most nearly in the leader's direction from the destination; of equals the last.
static Vec2 facing(std::span<const Vec2> places, const Vec2& leader, const Vec2& destination) {
    const auto cosine = [&](const Vec2& place) {
        if (place == destination || leader == destination) return 1.0f;
        const Vec2 toPlace = place - destination, toLeader = leader - destination;
        return toPlace.dot(toLeader) / (toPlace.length() * toLeader.length());
    };
    Vec2 best = places.front();
    for (const Vec2& place : places) {
        if (cosine(place) >= cosine(best)) best = place;
    }
    return best;
}

Vec2 getFollowerPos(const CCKvMapBlock& grid, const Vec2& leader, const Vec2& destination, float distance) {
    static constexpr Vec2 directions[] = {{1, -1}, {-1, -1}, {-1, 1}, {1, 1}, {0, -1}, {-1, 0}, {0, 1}, {1, 0}};
    if (distance <= 0) return destination;
    std::vector<Vec2> places, freePlaces;
    for (const Vec2& direction : directions) {
        places.push_back(destination + direction * (distance / direction.length()));
        if (grid.isPosWalkable(places.back())) freePlaces.push_back(places.back());
    }
    if (!freePlaces.empty()) return facing(freePlaces, leader, destination);

    // Nearer or further in one of the directions; the first isn't among them.
    const Vec2 offset = facing(std::span(places).subspan(1), leader, destination) - destination;
    for (const float part : {0.75f, 1.25f, 0.5f, 1.5f, 0.25f, 1.75f}) {
        if (grid.isPosWalkable(destination + offset * part)) return destination + offset * part;
    }
    return destination;
}

}  // namespace engine
