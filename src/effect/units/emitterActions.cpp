#include "effect/units/emitterActions.h"

#include <cstdlib>
#include <numbers>

#include "effect/units/effectRandom.h"
#include "effect/units/unitTransforms.h"
#include "math/RandomHelper.h"

namespace engine {

static constexpr float fullTurn = 2 * std::numbers::pi_v<float>;

void applyAction(const CEmitterAction& action, CEffectUnitPool& pool, EffectUnits units, float time) {
    std::visit(
        [&](const auto& kind) {
            for (const EffectUnit unit : units) kind.Apply(pool, unit, time);
        },
        action);
}

bool reappliesOnRestart(const CEmitterAction& action) {
    return std::visit([]<typename Kind>(const Kind&) { return std::is_base_of_v<ReappliesOnRestart, Kind>; }, action);
}

// --- Where it is born ---

/// The unit heads away from the middle; one that is in the middle has no heading.
static void placeOutwards(CEffectUnitPool& pool, EffectUnit unit, const Vec3& direction, float distance) {
    pool.position[unit] = direction * distance;
    if (pool.heading.empty()) return;
    pool.heading[unit] = distance == 0 ? Vec4::ZERO : Vec4(direction.x, direction.y, direction.z, 1);
}

void CEmitterArea1Action::Apply(CEffectUnitPool& pool, EffectUnit unit, float) const {
    pool.position[unit] += Vec3::map([](float half) { return half - 2 * half * randomShare(); }, halfExtents);
}

void CEmitterArea2Action::Apply(CEffectUnitPool& pool, EffectUnit unit, float) const {
    // An emitter may have two such areas, of different sizes.
    const size_t index = pool.areaCursor % points.size();
    pool.position[unit] += points[index];
    pool.areaCursor = index + 1;
}

void CEmitterArea3Action::Apply(CEffectUnitPool& pool, EffectUnit unit, float) const {
    pool.position[unit] += points[std::rand() % points.size()];
}

void CEmitterArea4Action::Apply(CEffectUnitPool& pool, EffectUnit unit, float) const {
    const Vec3& random = pool.random[unit];
    const float tilt = random.y * fullTurn, turn = random.z * fullTurn;
    const Vec3 direction(std::sin(turn) * std::sin(tilt), std::cos(tilt), std::cos(turn) * std::sin(tilt));
    placeOutwards(pool, unit, direction, radius.at(random.x));
}

void CEmitterArea5Action::Apply(CEffectUnitPool& pool, EffectUnit unit, float) const {
    const Vec3& random = pool.random[unit];
    const float turn = random.y * fullTurn;
    placeOutwards(pool, unit, {std::sin(turn), 0, std::cos(turn)}, radius.at(random.x));
}

void CEmitterArea6Action::Apply(CEffectUnitPool& pool, EffectUnit unit, float) const {
    const Vec3& random = pool.random[unit];
    const float aboutY = turn.at(random.y), aboutZ = tilt.at(random.z);
    const Vec3 direction(-std::sin(aboutZ) * std::cos(aboutY), std::cos(aboutZ), std::sin(aboutZ) * std::sin(aboutY));
    placeOutwards(pool, unit, direction, length.at(random.x));
}

void CEmitterOffAction::Apply(CEffectUnitPool& pool, EffectUnit unit, float) const {
    pool.position[unit] += offset;
}

void CEmitterVelocityAction::Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const {
    pool.position[unit] += velocity * time;
}

void CEmitterRotateAction::Apply(CEffectUnitPool& pool, EffectUnit unit, float time) const {
    pool.position[unit] = center + turnedAbout(axis, speed * time, pool.position[unit] - center);
}

// --- How it is turned ---

static Vec3 anglesOf(const ValueRange<Vec3>& angles, const Vec3& random) {
    const auto between = [](float low, float high, float share) { return interpolate(low, high, share); };
    return Vec3::map(between, angles.low, angles.high, random);
}

void CEmitterInitOrgTransformAction::Apply(CEffectUnitPool& pool, EffectUnit unit, float) const {
    pool.rotationMatrix[unit] = base;
}

void CEmitterSelfRotateAction::Apply(CEffectUnitPool& pool, EffectUnit unit, float) const {
    const Vec3 angles = Vec3::map([this](float share) { return angle.at(share); }, pool.random[unit]);
    if (mode == 0) {
        base.rotateY(angles.x, &pool.rotationMatrix[unit]);
    } else {
        pool.rotationMatrix[unit] = rotationByAngles(angles, zReversed) * base;
    }
}

void CEmitterSelfRotateActionXYZ::Apply(CEffectUnitPool& pool, EffectUnit unit, float) const {
    pool.rotationMatrix[unit] = rotationByAngles(anglesOf(angles, pool.random[unit]), zReversed);
}

void CEmitterParticleSelfRotateAction::Apply(CEffectUnitPool& pool, EffectUnit unit, float) const {
    if (!pool.spin.empty()) pool.spin[unit] = angle.at(pool.random[unit].x);
}

// --- The cells of its picture ---

void CEmitterTexGridDelayAction::Apply(CEffectUnitPool& pool, EffectUnit unit, float) const {
    std::uniform_int_distribution<int> between(std::min(delay.low, delay.high), std::max(delay.low, delay.high));
    pool.texGrid[unit].delay = static_cast<uint16_t>(between(RandomHelper::getEngine()));
}

void CEmitterTexGridRandomAction::Apply(CEffectUnitPool& pool, EffectUnit unit, float) const {
    pool.texGrid[unit].frame = static_cast<uint8_t>(std::rand() % frameCount);
}

}  // namespace engine
