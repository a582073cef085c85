#include "renderer/targets/RenderTargetDepthTexture.h"

#include "base/autoreleased.h"

namespace engine::experimental {

RenderTargetDepthTexture* RenderTargetDepthTexture::create(unsigned width, unsigned height) {
    auto* target = autoreleased(new RenderTargetDepthTexture(width, height));
    target->_texture = RefPtr<Texture2D>::adopt(new Texture2D);
    target->_texture->setTextureType(Texture2D::TextureType::FRAME_BUFFER);
    const bool filled = target->_texture->initWithDepthTexture(static_cast<int>(width), static_cast<int>(height));
    return filled ? target : nullptr;
}

}  // namespace engine::experimental
