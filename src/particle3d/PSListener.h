#pragma once

namespace engine {

class PSParticleSystem3D;
struct PSParticle3D;

/// Hears of the particles of one system. Whichever of the two goes first ends that.
class PSListener {
public:
    PSListener() = default;
    /// A copy listens to nothing.
    PSListener(const PSListener&) {}
    PSListener& operator=(const PSListener&) = delete;
    virtual ~PSListener() { listenTo(nullptr); }

    /// In place of the one it listened to; null for none.
    void listenTo(PSParticleSystem3D* system);

    /// The particle is made, and has not moved yet.
    virtual void particleEmitted(PSParticleSystem3D&, PSParticle3D&) {}
    virtual void particleExpired(PSParticleSystem3D&, PSParticle3D&) {}

private:
    PSParticleSystem3D* _source = nullptr;
};

}  // namespace engine
