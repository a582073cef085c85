#pragma once

#include "renderer/targets/RenderTargetBase.h"

namespace engine::experimental {

/// Takes colours, of 4 bits a channel, that nobody reads as a texture.
class RenderTargetRenderBuffer : public RenderTargetBase {
public:
    /// Null when it can't be made, as with a size beyond the card's limit.
    static RenderTargetRenderBuffer* create(unsigned width, unsigned height);
    ~RenderTargetRenderBuffer() override;

    unsigned getBuffer() const override { return _buffer; }

private:
    RenderTargetRenderBuffer(unsigned width, unsigned height) : RenderTargetBase(Type::RENDER_BUFFER, width, height) {}

    unsigned _buffer = 0;
};

}  // namespace engine::experimental
