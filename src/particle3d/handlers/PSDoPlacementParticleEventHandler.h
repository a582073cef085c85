#pragma once

#include <cstdint>

#include "particle3d/PSListener.h"
#include "particle3d/handlers/PSEventHandler.h"

namespace engine {

class PSEmitter;

/// Has an emitter, of any technique, emit at once. The new particles may take after the observed one.
class PSDoPlacementParticleEventHandler : public PSEventHandler, private PSListener {
public:
    std::string forceEmitterName;
    uint32_t numberOfParticles = 1;
    bool inheritPosition = true;
    bool inheritDirection = false;
    bool inheritTimeToLive = false;
    bool inheritMass = false;
    // Only from one visual particle to another.
    bool inheritOrientation = false;
    bool inheritTextureCoordinate = false;
    bool inheritColour = false;
    bool inheritParticleWidth = false;
    bool inheritParticleHeight = false;
    bool inheritParticleDepth = false;

    void handle(PSTechnique& technique, PSParticle3D* particle, float dt) override;

private:
    void particleEmitted(PSTechnique&, PSParticle3D& particle) override;
    void inheritMotion(const PSParticle3D& base, PSParticle3D& particle) const;
    void inheritLooks(const PSParticle3D& base, PSParticle3D& particle) const;

    // They count, and it listens, only during `handle`.
    PSEmitter* _forceEmitter = nullptr;
    const PSParticle3D* _baseParticle = nullptr;
};

}  // namespace engine
