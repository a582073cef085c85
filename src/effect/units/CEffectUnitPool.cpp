#include "effect/units/CEffectUnitPool.h"

#include <algorithm>
#include <numeric>

namespace engine {

template <typename Value>
static void fill(std::vector<Value>& array, EffectUnits units, const Value& value = {}) {
    if (array.empty()) return;
    for (const EffectUnit unit : units) array[unit] = value;
}

CEffectUnitPool::CEffectUnitPool(size_t slots) : capacity(slots) {
    allocate(life, age, random, position, scale, freeList);
    std::iota(freeList.begin(), freeList.end(), 0);
    active.reserve(capacity);
}

EffectUnits CEffectUnitPool::takeNewUnits(size_t count) {
    count = std::min(count, freeList.size());
    for (size_t i = 0; i < count; ++i) {
        active.push_back(freeList.back());
        freeList.pop_back();
    }
    const EffectUnits units = EffectUnits(active).last(count);
    ResetNewUnits(units);
    return units;
}

void CEffectUnitPool::ResetNewUnits(EffectUnits units) {
    ResetDeadUnits(units);
    fill(scale, units, {1, 1, 1});
    fill(spin, units);
    fill(rotation, units);
    fill(texGrid, units);
    fill(uvOffset, units);
}

void CEffectUnitPool::ResetDeadUnits(EffectUnits units) {
    fill(position, units);
    fill(scale, units);
    fill(color, units, Color4B::WHITE);
    fill(velocity, units);
    fill(heading, units);
    fill(motionTrack, units);
}

}  // namespace engine
