#include "effect/units/unitActions.h"

#include <cmath>

#include "effect/units/unitTransforms.h"

namespace engine {

template <typename Value>
static Value valueFor(const RangeCurve<Value>& curve, const CEffectUnitPool& pool, EffectUnit unit) {
    return curve.Sample(pool.age[unit]).at(pool.random[unit].x);
}

/// The live units; none when the pool lacks the array.
template <typename Array>
static EffectUnits unitsWith(const CEffectUnitPool& pool, const Array& array) {
    return array.empty() ? EffectUnits() : pool.active;
}

void CEffectUnitVelocityAction::Apply(CEffectUnitPool& pool, int) const {
    for (const EffectUnit unit : unitsWith(pool, pool.velocity)) {
        const int age = pool.age[unit] - 8;  // The middle of the step that has passed.
        const Vec3& random = pool.random[unit];
        pool.velocity[unit] = {x.Sample(age).at(random.x), y.Sample(age).at(random.y), z.Sample(age).at(random.z)};
    }
}

void CEffectUnitRotation1Action::Apply(CEffectUnitPool& pool, int ms) const {
    for (const EffectUnit unit : unitsWith(pool, pool.spin)) pool.spin[unit] += valueFor(rate, pool, unit) * ms;
    for (const EffectUnit unit : unitsWith(pool, pool.rotation))
        pool.rotation[unit].y += valueFor(rate, pool, unit) * ms;
}

void CEffectUnitRotation3Action::Apply(CEffectUnitPool& pool, int ms) const {
    for (const EffectUnit unit : unitsWith(pool, pool.rotation))
        pool.rotation[unit] += valueFor(rates, pool, unit) * ms;
}

void CEffectUnitTexGridAction::Apply(CEffectUnitPool& pool, int ms) const {
    const int tenths = 10 * std::clamp(frameTime, 16, int{UINT16_MAX});
    for (const EffectUnit unit : unitsWith(pool, pool.texGrid)) {
        CEffectUnitPool::TexGrid& grid = pool.texGrid[unit];
        if (pool.age[unit] < grid.delay) continue;
        grid.delay = 0;
        grid.frame = static_cast<uint8_t>((grid.frame + grid.accumulator / tenths) % frameCount);
        grid.accumulator = static_cast<uint16_t>(grid.accumulator % tenths + 10 * ms);
    }
}

void CEffectUnitUVIncAction::Apply(CEffectUnitPool& pool, int) const {
    const auto fraction = [](float value) { return value - std::trunc(value); };
    for (const EffectUnit unit : unitsWith(pool, pool.uvOffset)) {
        pool.uvOffset[unit] = Vec2::map(fraction, pool.uvOffset[unit] + slide.Sample(pool.age[unit]));
    }
}

void CEffectUnitColorAction::Apply(CEffectUnitPool& pool, int) const {
    const auto toByte = [](float channel) { return static_cast<uint8_t>(static_cast<int64_t>(channel)); };
    for (const EffectUnit unit : unitsWith(pool, pool.color)) {
        const Vec4 value = valueFor(color, pool, unit);
        pool.color[unit] = {toByte(value.x), toByte(value.y), toByte(value.z), toByte(value.w)};
    }
}

void CEffectUnitScaleAction::Apply(CEffectUnitPool& pool, int) const {
    for (const EffectUnit unit : pool.active) pool.scale[unit] = valueFor(scale, pool, unit);
}

void CEffectUnitScatterAction::Apply(CEffectUnitPool& pool, int) const {
    for (const EffectUnit unit : unitsWith(pool, pool.heading)) pool.heading[unit].w = valueFor(speed, pool, unit);
}

void CEffectUnitRotateAction::Apply(CEffectUnitPool& pool, int ms) const {
    for (const EffectUnit unit : pool.active) {
        const float stretch = std::max(growth.Sample(pool.age[unit]) * ms + 1, 0.0f);
        const Vec3 arm = (pool.position[unit] - center) * stretch;
        pool.position[unit] = center + turnedAbout(axis, valueFor(rate, pool, unit) * ms, arm);
    }
}

void CEffectUnitAlphaCullAction::Apply(CEffectUnitPool& pool, int) const {
    for (const EffectUnit unit : unitsWith(pool, pool.alphaCull))
        pool.alphaCull[unit] = valueFor(threshold, pool, unit);
}

}  // namespace engine
