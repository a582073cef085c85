#include "base/log.h"
#include "renderer/GraphicsCard.h"
#include "renderer/targets/FrameBuffer.h"
#include "renderer/targets/RenderTarget.h"
#include "script/ScriptType.h"

namespace engine {

using namespace experimental;

static FrameBuffer* createFrameBuffer(unsigned width, unsigned height, Opt<int> order, Opt<bool, true> depthStencil) {
    const auto largest = static_cast<unsigned>(GraphicsCard::getInstance()->getMaxTextureSize());
    const bool fits = width > 0 && height > 0 && width <= largest && height <= largest;
    FrameBuffer* frameBuffer = FrameBuffer::create(static_cast<uint8_t>(order), width, height);
    if (!fits || !frameBuffer->attachRenderTarget(RenderTarget::create(width, height))) {
        logError("ERROR: there can be no frame buffer of %u x %u", width, height);
        return nullptr;
    }
    if (depthStencil) frameBuffer->attachDepthStencilTarget(RenderTargetDepthStencil::create(width, height));
    return frameBuffer;
}

static constexpr ScriptMethod frameBufferMethods[] = {
    method<"FrameBuffer", "GetTexture", [](FrameBuffer& buffer) { return buffer.getRenderTarget()->getTexture(); }>(
        "GetTexture"),
    method<"FrameBuffer", "SetClearColor",
           [](FrameBuffer& buffer, Color4B color) { buffer.setClearColor(Color4F(color)); }>(
        "SetClearColor(red, green, blue, alpha)"),
};

extern ScriptType cFrameBuffer;
ScriptType cFrameBuffer{
    .name = "CFrameBuffer",
    .wraps = &scriptTypeOf<FrameBuffer>,
    .methods = frameBufferMethods,
    .creator = creator<createFrameBuffer>("(width, height)", "order", "depthStencil"),
    .creationError = "FrameBuffer",
    .entrusted = true,
};

}  // namespace engine
