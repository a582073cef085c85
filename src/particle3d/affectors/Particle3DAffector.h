#pragma once

namespace engine {

class ParticleSystem3D;
struct Particle3D;

/// Changes a system's particles as they live.
class Particle3DAffector {
public:
    virtual ~Particle3DAffector() = default;

    /// For every particle of a plain system, in every frame.
    virtual void updateAffector(Particle3D&, float /*dt*/) {}
    void setEnabled(bool on) { enabled = on; }

    bool enabled = true;
    /// Owns it.
    ParticleSystem3D* particleSystem = nullptr;
};

}  // namespace engine
