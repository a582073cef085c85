#pragma once

#include "renderer/targets/RenderTargetBase.h"

namespace engine::experimental {

/// Depth and stencil for drawing into a colour target.
class RenderTargetDepthStencil : public RenderTargetBase {
public:
    /// Null when it can't be made, as with a size beyond the card's limit.
    static RenderTargetDepthStencil* create(unsigned width, unsigned height);
    ~RenderTargetDepthStencil() override;

    unsigned getBuffer() const override { return _depthBuffer; }
    /// The same buffer, or 0 when it holds depth alone.
    unsigned getStencilBuffer() const { return _stencilBuffer; }

    /// For cards that can't attach the packed format: makes a buffer with depth alone and attaches it to the bound
    /// frame buffer.
    void attachDepthAlone();

private:
    RenderTargetDepthStencil(unsigned width, unsigned height) : RenderTargetBase(Type::RENDER_BUFFER, width, height) {}

    unsigned _depthBuffer = 0;
    unsigned _stencilBuffer = 0;
};

}  // namespace engine::experimental
