#pragma once

#include "base/RefPtr.h"
#include "renderer/image/PixelFormat.h"
#include "renderer/targets/RenderTargetBase.h"
#include "renderer/textures/Texture2D.h"

namespace engine::experimental {

/// A texture to draw colours into. It begins transparent.
class RenderTarget : public RenderTargetBase {
public:
    /// Null when there can be no such texture.
    static RenderTarget* create(unsigned width, unsigned height, PixelFormat format = PixelFormat::RGBA8888);

    Texture2D* getTexture() const override { return _texture; }

private:
    RenderTarget(unsigned width, unsigned height) : RenderTargetBase(Type::TEXTURE, width, height) {}

    RefPtr<Texture2D> _texture;
};

}  // namespace engine::experimental
