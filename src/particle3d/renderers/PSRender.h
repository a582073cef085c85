#pragma once

#include "particle3d/PSParticleSystem3D.h"
#include "particle3d/renderers/Particle3DRender.h"
#include "particle3d/renderers/ParticleMesh.h"

namespace engine {

/// The renderer of a technique.
class PSRender : public Particle3DRender {
public:
    /// With straight alpha, unless the technique uses old textures: then its blending is made to suit the picture.
    virtual void loadTexture(const std::string& file, PSParticleSystem3D& technique);
    /// It turns particles with the node itself, so the step needn't.
    virtual bool isAutoRotate() const { return false; }

    virtual void prepare() {}
    virtual void unPrepare() {}
    /// For every live particle, once it has moved.
    virtual void updateRender(PSParticle3D&, float /*dt*/) {}
    /// After the last particle of a step.
    virtual void postUpdateRender(float /*dt*/) {}

protected:
    PSParticleSystem3D& system() const { return static_cast<PSParticleSystem3D&>(*particleSystem); }

    ParticleMesh _mesh;
    std::string _texFile;
};

}  // namespace engine
