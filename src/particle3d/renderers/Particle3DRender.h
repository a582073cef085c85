#pragma once

#include <cstdint>

#include "math/Mat4.h"
#include "math/Vec4.h"

namespace engine {

class ParticleSystem3D;
class Renderer;

/// Draws the particles of one system.
class Particle3DRender {
public:
    enum RenderFlag : uint16_t { BLOOM = 1, REFRACTION = 2 };
    /// What the system's node hands down.
    struct DrawSettings {
        Vec4 displayColor = Vec4::ONE;
        float globalZOrder = 0;
        uint32_t cameraDepthKey = 0;
        uint16_t renderFlags = 0;
        /// Over the scene, without a depth test.
        bool overlay = false;
        /// Nothing is queued when all particles are out of view.
        bool checkAABBVisible = true;
    };

    virtual ~Particle3DRender() = default;

    /// The material's. Only models, beams and trails heed them.
    bool depthTest = true;
    bool depthWrite = false;
    /// Owns it.
    ParticleSystem3D* particleSystem = nullptr;

    /// Particles are placed in the world already: the transform only turns some of them.
    virtual void render(Renderer& renderer, const Mat4& transform) = 0;

    /// Lets go of its picture or models, and loads them anew.
    virtual void reset() {}

    void notifyStart() { _visible = true; }
    void notifyStop() { _visible = false; }
    bool isVisible() const { return _visible; }
    void notifyRescaled(const Vec3& scale) { _rendererScale = scale; }

    const DrawSettings& getDrawSettings() const { return _drawSettings; }
    void setDisplayColor(const Vec4& color) { _drawSettings.displayColor = color; }
    void setGlobalZOrder(float z) { _drawSettings.globalZOrder = z; }
    void setCameraDepthKey(uint32_t key) { _drawSettings.cameraDepthKey = key; }
    void enableRenderFlags(uint16_t flags) { _drawSettings.renderFlags |= flags; }
    void disableRenderFlags(uint16_t flags) { _drawSettings.renderFlags &= ~flags; }
    void setOverlay(bool overlay) { _drawSettings.overlay = overlay; }
    void enableCheckAABBVisible(bool check) { _drawSettings.checkAABBVisible = check; }

protected:
    DrawSettings _drawSettings;
    Vec3 _rendererScale{1, 1, 1};
    bool _visible = true;
};

}  // namespace engine
