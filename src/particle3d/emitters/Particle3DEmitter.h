#pragma once

namespace engine {

class ParticleSystem3D;
struct Particle3D;

/// Where a system's particles come from.
class Particle3DEmitter {
public:
    virtual ~Particle3DEmitter() = default;

    /// For every live particle, in every step.
    virtual void updateEmitter(Particle3D&, float /*dt*/) {}
    bool isEnabled() const { return _enabled; }

    /// Owns it.
    ParticleSystem3D* particleSystem = nullptr;

protected:
    bool _enabled = true;
};

}  // namespace engine
