#pragma once

#include <array>
#include <optional>

#include "model/lights/Ground.h"
#include "scene/ShadowTexture.h"

namespace engine {

class DirectionLight;
class Texture2D;

/// The shadow map of a directional light. Its camera is fitted around the piece of ground that the main camera sees,
/// up to the draw distance; while the main camera keeps its height, it only slides along.
class DirectionalShadow : public ShadowTexture {
public:
    /// The size is in pixels. When there can be no such map, it has no camera.
    DirectionalShadow(const DirectionLight* light, const Size& size);

    Texture2D* getTexture() const;
    /// Are the depths spread over the bytes of a colour, for want of depth textures?
    bool isPacked() const;
    /// How far from the main camera the shadows reach.
    float getLightDistance() const { return _lightDistance; }

    const DirectionLight* const light;  // It takes its map away when it ends.

protected:
    bool update(Camera& mainCamera) override;
    bool isOutdated() const override { return !valid || getSetting() != _setting; }

private:
    /// What a fit holds for, beside the main camera.
    struct Setting {
        Vec3 direction;
        Ground ground;
        float drawDistance = 0;
        bool operator==(const Setting&) const = default;
    };
    /// Bottom left, bottom right, top right and top left of the view.
    using Corners = std::array<Vec3, 4>;

    void initShadowCamera(unsigned width, unsigned height);
    Setting getSetting() const;
    std::optional<Corners> findGround(Camera& mainCamera) const;
    bool fit(Camera& mainCamera);

    Setting _setting;
    Mat4 _projection;         // The main camera's, and
    float _cameraHeight = 0;  // its height above the ground, at the last fit.
    Vec3 _centerInView;
    float _lightDistance = 512;
};

}  // namespace engine
