#pragma once

#include <memory>

#include "effect/resources/CEmitterRes.h"
#include "effect/units/CEffectUnitPool.h"

namespace engine {

class AABB;
class Camera;
class EffectCommand;

/// One emitter of an effect that plays. In steps of a fixed length it ages its units, bears new ones and moves them, so
/// it plays alike at any frame rate. What a unit looks like is the business of the kinds.
class CEmitter {
public:
    /// Seconds. A step makes units 16 ms older.
    static constexpr float stepTime = 1 / 60.0f;

    /// Both outlive the emitter.
    CEmitter(CEffect& owner, const CEmitterRes& resource);
    virtual ~CEmitter() = default;
    CEmitter(const CEmitter&) = delete;
    CEmitter& operator=(const CEmitter&) = delete;

    void Update(bool generate, float dt);
    /// Brings the units to where the effect is now.
    void PrepareDraw(const Camera& camera);
    /// For good: the units go, and no more come.
    void Stop();

    bool IsFinished() const;
    bool IsEmpty() const { return _pool.active.empty(); }
    size_t GetUnitCount() const { return _pool.active.size(); }
    size_t GetCapacity() const { return _pool.capacity; }
    const CEffectUnitPool& getPool() const { return _pool; }
    const CEmitterRes& getResource() const { return _resource; }

    /// Null for a kind that draws nothing itself.
    virtual std::shared_ptr<EffectCommand> createCommand() const { return nullptr; }
    /// For kinds that reach beyond the effect's box.
    virtual void growBounds(AABB& /*worldBox*/) const {}
    /// The effect's render flags have changed.
    virtual void onRenderFlagsChanged() {}
    /// An overlay takes the model that the effect hangs under, if it may.
    virtual void attachToParent() {}

protected:
    virtual void InitEffectUnit(EffectUnits /*units*/) {}
    virtual void ReleaseEffectUnit(EffectUnits /*units*/) {}
    /// The camera's place is in the effect's frame. `elapsed` is the seconds simulated since the last call: 0 when only
    /// the effect or the camera may have moved.
    virtual void BuildDrawData(const Vec3& camera, float elapsed) = 0;

    CEffect& _owner;
    const CEmitterRes& _resource;
    CEffectUnitPool _pool;

private:
    void KillEffectUnit(int ms);
    void retireOldUnits(int ms);
    void restartOldUnits(int ms);
    void GenerateEffectUnit();
    void bear(EffectUnits units, int64_t due, int64_t now);
    void UpdateEffectUnits(int ms);
    bool hasEmittedAll() const { return !_resource.m_Endless && _emittedCount >= _emissionLimit; }

    const uint32_t _emissionLimit;
    uint32_t _emittedCount = 0;
    int64_t _elapsed = 0;        // ms
    int64_t _nextEmission = 0;   // ms after the start time
    float _leftoverTime = 0;     // seconds that make no whole step yet
    float _pendingDrawTime = 0;  // seconds
    bool _stopped = false;
};

}  // namespace engine
