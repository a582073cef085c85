#pragma once

#include "base/RefPtr.h"
#include "math/Mat4.h"
#include "renderer/textures/TextureCube.h"
#include "scene/CameraBackgroundBrush.h"

namespace engine {

/// Paints a sky as a camera's background.
class SkyboxBrush : public CameraBackgroundBrush {
public:
    /// Null without a cube.
    static SkyboxBrush* create(TextureCube* cube);

    void drawBackground(Camera& camera) override;

    /// From a point of the picture, as (x, y, 0, 1) between -1 and 1, to the direction in which the camera sees it.
    static Mat4 getView(const Camera& camera);
    /// At once, over the whole viewport and as far away as can be.
    static void drawSky(const TextureCube& cube, const Mat4& view, const Color4F& color, bool depthTest);

private:
    explicit SkyboxBrush(TextureCube* cube) : _cube(cube) {}

    RefPtr<TextureCube> _cube;
};

}  // namespace engine
