#include "renderer/targets/RenderTargetDepthStencil.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "renderer/GraphicsCard.h"
#include "renderer/gl.h"
#include "renderer/targets/renderBuffer.h"

namespace engine::experimental {

RenderTargetDepthStencil* RenderTargetDepthStencil::create(unsigned width, unsigned height) {
    auto* target = autoreleased(new RenderTargetDepthStencil(width, height));
    target->_depthBuffer = target->_stencilBuffer = makeRenderBuffer(GL_DEPTH24_STENCIL8, width, height);
    return target->_depthBuffer ? target : nullptr;
}

RenderTargetDepthStencil::~RenderTargetDepthStencil() {
    deleteRenderBuffer(_depthBuffer);
}

void RenderTargetDepthStencil::attachDepthAlone() {
    deleteRenderBuffer(_depthBuffer);
    _depthBuffer = _stencilBuffer = 0;
    const int width = static_cast<int>(getWidth()), height = static_cast<int>(getHeight());
    GraphicsCard* card = GraphicsCard::getInstance();
    if (card->genDepthAndStencilRenderBuffer(_depthBuffer, width, height, GL_DEPTH_COMPONENT24)) return;
    logError("ERROR:Could not gen depth or stencil buffer for FrameBuffer fbo: %d, %d", width, height);
}

}  // namespace engine::experimental
