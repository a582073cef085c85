#include "effect/emitters/CEmitter.h"

#include "base/Scheduler.h"
#include "effect/CEffect.h"
#include "effect/units/effectRandom.h"
#include "effect/units/unitTransforms.h"
#include "scene/Camera.h"
#include "scene/Director.h"

namespace engine {

using LifeMode = CEmitterRes::LifeMode;

static int randomIn(const ValueRange<int>& range) {
    return RandomInRange(range.low, range.high);
}

CEmitter::CEmitter(CEffect& owner, const CEmitterRes& resource)
    : _owner(owner),
      _resource(resource),
      _pool(randomIn(resource.m_Capacity)),
      _emissionLimit(randomIn(resource.m_Total)) {
    if (resource.m_WorldSpace) _pool.allocate(_pool.birthTransform);
    if (resource.m_UseTexGrid) _pool.allocate(_pool.texGrid);
    if (resource.m_UseColor) _pool.allocate(_pool.color);
    if (resource.m_UseUVOffset) _pool.allocate(_pool.uvOffset);
    if (resource.m_UseVelocity) _pool.allocate(_pool.velocity);
    if (resource.m_UseHeading) _pool.allocate(_pool.heading);
    if (resource.m_AlphaCullTexture.get()) _pool.allocate(_pool.alphaCull);
}

bool CEmitter::IsFinished() const {
    return _stopped || (!_resource.isLoop() && hasEmittedAll() && IsEmpty());
}

void CEmitter::Stop() {
    ReleaseEffectUnit(_pool.active);
    _pool.active.clear();
    _stopped = true;
}

void CEmitter::PrepareDraw(const Camera& camera) {
    if (_stopped) return;
    const Vec3 place(camera.getCachedWorldMatrix().m + 12);
    BuildDrawData(_resource.isReversed() ? mirroredInZ(place) : place, std::exchange(_pendingDrawTime, 0));
}

// --- Steps ---

/// In slow motion steps are shorter, so that every frame still has one.
static float stepFor(float dt) {
    const float scale = Director::getInstance()->getScheduler()->getTimeScale();
    if (!(scale > 0 && scale < 1)) return CEmitter::stepTime;
    // Ages count whole ms: shorter steps would get nowhere, however many there were.
    constexpr float shortestStep = 0.001f;
    return std::max({std::min(dt, CEmitter::stepTime), scale * CEmitter::stepTime, shortestStep});
}

void CEmitter::Update(bool generate, float dt) {
    if (_stopped || !(dt >= 0)) return;
    const float step = stepFor(dt);
    const int ms = static_cast<int>(step * 1000);
    // With a huge time scale the steps of one frame would never end.
    constexpr float longestFrame = 60;
    for (_leftoverTime += std::min(dt, longestFrame); _leftoverTime > step; _leftoverTime -= step) {
        _pendingDrawTime += step;
        _elapsed += ms;
        KillEffectUnit(ms);
        if (generate) GenerateEffectUnit();
        UpdateEffectUnits(ms);
    }
}

void CEmitter::KillEffectUnit(int ms) {
    if (_resource.m_LifeMode == LifeMode::DIE) return retireOldUnits(ms);
    if (_resource.m_LifeMode == LifeMode::RESTART) return restartOldUnits(ms);
    for (const EffectUnit unit : _pool.active) {
        const int age = _pool.age[unit] + ms, life = _pool.life[unit];
        _pool.age[unit] = _resource.m_LifeMode == LifeMode::CYCLE && life > 0 ? age % life : std::min(age, life);
    }
}

void CEmitter::retireOldUnits(int ms) {
    const size_t freeBefore = _pool.freeList.size();
    size_t kept = 0;
    for (const EffectUnit unit : _pool.active) {
        _pool.age[unit] += ms;
        if (_pool.age[unit] < _pool.life[unit]) {
            _pool.active[kept++] = unit;
        } else {
            _pool.freeList.push_back(unit);
        }
    }
    _pool.active.resize(kept);
    ReleaseEffectUnit(EffectUnits(_pool.freeList).subspan(freeBefore));
}

void CEmitter::restartOldUnits(int ms) {
    for (const EffectUnit& unit : _pool.active) {
        const int age = _pool.age[unit] + ms;
        const bool isOver = age > _pool.life[unit];
        _pool.age[unit] = isOver ? 0 : age;
        if (!isOver) continue;
        _pool.ResetDeadUnits({&unit, 1});
        for (const CEmitterAction& action : _resource.m_EmitterActions) {
            if (reappliesOnRestart(action)) applyAction(action, _pool, {&unit, 1}, 0);
        }
    }
}

void CEmitter::GenerateEffectUnit() {
    const int64_t now = _elapsed - _resource.m_StartTime;
    while (_nextEmission <= now && !hasEmittedAll()) {
        // A burst that finds no room is left out, not put off.
        const EffectUnits units = _pool.takeNewUnits(randomIn(_resource.m_Burst));
        bear(units, _nextEmission, now);
        const int interval = randomIn(_resource.m_Interval);
        _nextEmission += interval;
        if (interval == 0 && units.empty()) {
            _nextEmission = now;
            return;
        }
    }
}

void CEmitter::bear(EffectUnits units, int64_t due, int64_t now) {
    if (units.empty()) return;
    _emittedCount += units.size();
    for (const EffectUnit unit : units) {
        // Born late, it is as old as if it had been born in time.
        _pool.age[unit] = static_cast<uint16_t>(now - due);
        _pool.life[unit] = static_cast<uint16_t>(randomIn(_resource.m_Life));
        _pool.random[unit] = {randomShare(), randomShare(), randomShare()};
        if (_resource.m_WorldSpace) _pool.birthTransform[unit] = _owner.getTransform();
    }
    for (const CEmitterAction& action : _resource.m_EmitterActions)
        applyAction(action, _pool, units, static_cast<float>(due));
    InitEffectUnit(units);
}

void CEmitter::UpdateEffectUnits(int ms) {
    for (const CEffectUnitAction& action : _resource.m_UnitActions) {
        std::visit([&](const auto& kind) { kind.Apply(_pool, ms); }, action);
    }
    if (!_pool.velocity.empty()) {
        for (const EffectUnit unit : _pool.active) _pool.position[unit] += _pool.velocity[unit] * ms;
    }
    if (!_pool.heading.empty()) {
        for (const EffectUnit unit : _pool.active) {
            const Vec4& heading = _pool.heading[unit];
            _pool.position[unit] += Vec3(heading.x, heading.y, heading.z) * (heading.w * ms);
        }
    }
}

}  // namespace engine
