#pragma once

#include <utility>

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// From time to time moves about half of the particles to the side of the line they were emitted on: lightning.
class PSLineAffector : public PSAffector {
public:
    Vec3 end;
    /// Multiplied by the length of the scale, which is √3 for a system that isn't scaled.
    float maxDeviation = 1;
    /// Seconds; 0 is every step.
    float timeStep = 0.1f;
    /// How much of the way to its new place a particle goes.
    float drift = 0;

    void preUpdate(float dt) override {
        if (technique->getAliveParticleCount() > 0 && (_timeSinceLastUpdate += dt) > timeStep) {
            _timeSinceLastUpdate = timeStep > 0 ? std::fmod(_timeSinceLastUpdate, timeStep) : 0;
            _update = true;
        }
        technique->rotationOffset(end);
    }
    void affectParticle(PSParticle3D& particle, float) override {
        technique->rotationOffset(particle.emissionPosition);
        if (std::exchange(_first, false) || !_update || ps::randomUnit() <= 0.5f) return;
        const Vec3 sideways = cross(end, ps::randomVector()).getNormalized();
        const float deviation = ps::randomUnit() * maxDeviation * _affectorScale.length();
        particle.position = particle.position.lerp(particle.emissionPosition + sideways * deviation, drift);
        technique->rotationOffset(particle.position);
    }
    void postUpdate(float) override { _update = false; }

protected:
    void onFirstParticle(PSParticle3D&) override { _first = true; }

private:
    float _timeSinceLastUpdate = 0;
    bool _update = true;
    bool _first = true;
};

}  // namespace engine
