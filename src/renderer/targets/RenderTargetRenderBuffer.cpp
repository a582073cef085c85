#include "renderer/targets/RenderTargetRenderBuffer.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "renderer/gl.h"
#include "renderer/targets/renderBuffer.h"

namespace engine::experimental {

RenderTargetRenderBuffer* RenderTargetRenderBuffer::create(unsigned width, unsigned height) {
    auto* target = autoreleased(new RenderTargetRenderBuffer(width, height));
    target->_buffer = makeRenderBuffer(GL_RGBA4, width, height);
    if (target->_buffer) return target;
    logError("ERROR:Could not gen colorBuffer: depth buffer, size:%u, %u", width, height);
    return nullptr;
}

RenderTargetRenderBuffer::~RenderTargetRenderBuffer() {
    deleteRenderBuffer(_buffer);
}

}  // namespace engine::experimental
