#pragma once

namespace engine {

class PSTechnique;
struct PSParticle3D;

/// Hears of the particles of one technique. Whichever of the two goes first ends that.
class PSListener {
public:
    PSListener() = default;
    /// A copy listens to nothing.
    PSListener(const PSListener&) {}
    PSListener& operator=(const PSListener&) = delete;
    virtual ~PSListener() { listenTo(nullptr); }

    /// In place of the one it listened to; null for none.
    void listenTo(PSTechnique* technique);

    /// The particle is made, and has not moved yet.
    virtual void particleEmitted(PSTechnique&, PSParticle3D&) {}
    virtual void particleExpired(PSTechnique&, PSParticle3D&) {}

private:
    PSTechnique* _source = nullptr;
};

}  // namespace engine
