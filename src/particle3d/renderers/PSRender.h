#pragma once

#include "particle3d/PSTechnique.h"
#include "particle3d/renderers/PSDrawing.h"
#include "particle3d/renderers/ParticleMesh.h"

namespace engine {

/// Draws the particles of a technique.
class PSRender {
public:
    virtual ~PSRender() = default;

    /// The material's. Only models, beams and trails heed them.
    bool depthTest = true;
    bool depthWrite = false;
    /// Owns it.
    PSTechnique* technique = nullptr;

    virtual void render(const PSDrawing& drawing) = 0;
    /// With straight alpha, unless the technique uses old textures: then its blending is made to suit the picture.
    virtual void loadTexture(const std::string& file, PSTechnique& technique);
    /// Lets go of its picture or models, and loads them anew.
    virtual void reset() {}
    void notifyRescaled(const Vec3& scale) { _rendererScale = scale; }

    virtual void prepare() {}
    virtual void unPrepare() {}
    /// For every live particle, once it has moved.
    virtual void updateRender(PSParticle3D&, float /*dt*/) {}
    /// After the last particle of a step.
    virtual void postUpdateRender(float /*dt*/) {}

protected:
    ParticleMesh _mesh;
    std::string _texFile;
    Vec3 _rendererScale{1, 1, 1};
};

}  // namespace engine
