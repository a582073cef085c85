#pragma once

namespace engine {

struct PSParticle3D;

/// Something that each particle of a technique does by itself. Every record has its own copy.
class PSBehaviour {
public:
    virtual ~PSBehaviour() = default;

    /// Before the emitter sets the particle up.
    virtual void initParticleForEmission(PSParticle3D&) {}
    virtual void updateBehaviour(PSParticle3D&, float /*dt*/) {}
    virtual void initParticleForExpiration(PSParticle3D&, float /*dt*/) {}
};

}  // namespace engine
