#pragma once

#include "map/Cell.h"

// Where a walker really heads for, when the place it was sent to is blocked or need only be approached.

namespace engine {

class CCKvMapBlock;

/// The centre of the position's cell, or of the nearest free one in eight directions; the position itself when there is
/// none within `radius` cells. Other cells than its own must lie in `within`, unless that is null.
Vec2 nearestWalkablePos(const CCKvMapBlock& grid, const Vec2& position, int radius, const CellRect* within);

/// A free place about `distance` before a target that stands still, as seen from the walker.
Vec2 getApproachPos(const CCKvMapBlock& grid, const Vec2& walker, const Vec2& target, float distance);

/// A free place about `distance` from another walker's destination, on the side from which that one comes.
Vec2 getFollowerPos(const CCKvMapBlock& grid, const Vec2& leader, const Vec2& destination, float distance);

}  // namespace engine
