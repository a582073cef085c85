#pragma once

namespace engine {

/// Drops the effects' programs, and the files that nothing plays.
void RemoveEffect3DCacheData();
/// Has all that this room caches, the root too, forgotten whenever the game ends or starts over. Only the first call
/// counts.
void clearEffectCachesAtReset();

}  // namespace engine
