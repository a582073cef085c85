#pragma once

#include "particle3d/affectors/PSAffector.h"
#include "particle3d/affectors/forces/PSForceField.h"

namespace engine {

/// Turbulence: a force field around the place where the affector was at the start. The field may swing.
class PSForceFieldAffector : public PSAffector {
public:
    PSForceFieldAffector() { forceField.persistence = 3; }

    PSForceField forceField;
    float delta = 1;
    float forceScale = 400;
    /// No force along that axis, either way.
    bool ignoreNegativeX = false, ignoreNegativeY = false, ignoreNegativeZ = false;

    // Whether it swings is decided by the later of these two.
    void setMovement(const Vec3& movement) {
        _movement = movement;
        _movementSet = movement != Vec3::ZERO;
    }
    /// The seconds that a swing takes.
    void setMovementFrequency(float seconds) {
        _period = seconds;
        _movementSet = seconds > 0;
    }

    void onSystemStart() override { _movementTime = 0; }
    void prepare() override {
        forceField.positionBase = _restingBase = getDerivedPosition() - forceField.worldSize / 2;
    }
    void preUpdate(float dt) override {
        if (!_movementSet || dt > _period || _period == 0) return;
        _movementTime = std::fmod(_movementTime + dt, _period);
        forceField.positionBase = _restingBase + _movement * std::sin(_movementTime * ps::fullTurn / _period);
    }
    void affectParticle(PSParticle3D& particle, float dt) override {
        const Vec3 heeded(!ignoreNegativeX, !ignoreNegativeY, !ignoreNegativeZ);
        particle.direction += scaled(forceField.computeForce(particle.position, delta), heeded) * (dt * forceScale);
    }

private:
    Vec3 _movement{500, 0, 0};
    bool _movementSet = false;
    float _period = 5;
    float _movementTime = 0;
    Vec3 _restingBase;
};

}  // namespace engine
