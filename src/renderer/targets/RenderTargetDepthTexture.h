#pragma once

#include "base/RefPtr.h"
#include "renderer/targets/RenderTargetBase.h"
#include "renderer/textures/Texture2D.h"

namespace engine::experimental {

/// A texture to draw depths into, without colours: a shadow map.
class RenderTargetDepthTexture : public RenderTargetBase {
public:
    /// Null when the card has no depth textures.
    static RenderTargetDepthTexture* create(unsigned width, unsigned height);

    Texture2D* getTexture() const override { return _texture; }

private:
    RenderTargetDepthTexture(unsigned width, unsigned height) : RenderTargetBase(Type::DEPTH_TEXTURE, width, height) {}

    RefPtr<Texture2D> _texture;
};

}  // namespace engine::experimental
