#include "renderer/targets/FrameBuffer.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "base/mainThread.h"
#include "renderer/GraphicsCard.h"
#include "renderer/clearBuffers.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/textures/Texture2D.h"

namespace engine::experimental {

static FrameBuffer* defaultFrameBuffer = nullptr;

FrameBuffer* FrameBuffer::create(uint8_t id, unsigned width, unsigned height) {
    requireMainThread();
    auto* frameBuffer = autoreleased(new FrameBuffer(id, width, height));
    glGenFramebuffers(1, &frameBuffer->_name);
    return frameBuffer;
}

FrameBuffer* FrameBuffer::getOrCreateDefaultFBO(const GLView* view) {
    if (!view) return nullptr;
    if (defaultFrameBuffer && !defaultFrameBuffer->isPendingDelete()) return defaultFrameBuffer;
    const unsigned name = getGLInteger(GL_FRAMEBUFFER_BINDING);
    if (const unsigned error = glGetError()) {
        logError("GL_FRAMEBUFFER_BINDING get value error:0x%04X!, try nextTime", error);
        return nullptr;
    }
    defaultFrameBuffer = new FrameBuffer(0, 0, 0);
    defaultFrameBuffer->autorelease();
    defaultFrameBuffer->_name = name;
    defaultFrameBuffer->_isDefault = true;
    return defaultFrameBuffer;
}

FrameBuffer::~FrameBuffer() {
    if (this == defaultFrameBuffer) defaultFrameBuffer = nullptr;
    if (!_isDefault) glDeleteFramebuffers(1, &_name);
}

// --- Targets ---

static bool isComplete() {
    return glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

bool FrameBuffer::fits(const RenderTargetBase& target) const {
    return target.getWidth() == _width && target.getHeight() == _height;
}

bool FrameBuffer::attachRenderTarget(RenderTargetBase* target) {
    if (_isDefault || !target) return false;
    if (!fits(*target)) {
        logDebug("Error, attach a render target with different size, Skip.");
        return false;
    }
    const RefPtr<RenderTargetBase> former = _renderTarget;
    _renderTarget = target;
    _attachPending = true;
    if (!drawsDepthsAlone()) return true;

    // Not every card can do this, and who wants shadows must know at once.
    _attachPending = !attachDepthTextureNow();
    if (!_attachPending) return true;
    GraphicsCard::getInstance()->setSupportsOESDepthTexture(false);
    _renderTarget = former;
    return false;
}

bool FrameBuffer::attachDepthTextureNow() {
    checkGLError();
    glGetError();  // What others have left behind must not switch depth textures off.
    const unsigned binding = getGLInteger(GL_FRAMEBUFFER_BINDING);
    bindFBO(_name);
    attachTargets();
    const bool complete = isComplete();
    const unsigned error = glGetError();
    bindFBO(binding);
    if (!complete) log("Could not bind depth texture to framebuffer!");
    if (error) log("ERROR:Bind DEPTH_ATTACHMENT error!:0x%04X", error);
    return complete && !error;
}

void FrameBuffer::attachDepthStencilTarget(RenderTargetDepthStencil* target) {
    if (_isDefault) return;
    if (target && !fits(*target)) {
        logDebug("Error, attach a render target Depth stencil with different size, Skip.");
        return;
    }
    _depthStencilTarget = target;
    _attachPending = true;
}

bool FrameBuffer::drawsDepthsAlone() const {
    return _renderTarget && _renderTarget->getType() == RenderTargetBase::Type::DEPTH_TEXTURE;
}

static void attachTexture(unsigned attachment, const RenderTargetBase& target) {
    glFramebufferTexture2D(GL_FRAMEBUFFER, attachment, GL_TEXTURE_2D, target.getTexture()->getName(), 0);
}

static void attachBuffer(unsigned attachment, unsigned buffer) {
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
}

/// Tells GL the targets. The frame buffer is bound.
void FrameBuffer::attachTargets() {
    for (const unsigned attachment : {GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT, GL_STENCIL_ATTACHMENT}) {
        attachBuffer(attachment, 0);
    }
    const unsigned colors = drawsDepthsAlone() ? GL_NONE : GL_COLOR_ATTACHMENT0;
    glDrawBuffer(colors);
    glReadBuffer(colors);
    if (!_renderTarget) return;
    if (drawsDepthsAlone()) return attachTexture(GL_DEPTH_ATTACHMENT, *_renderTarget);

    if (_renderTarget->getTexture()) {
        attachTexture(GL_COLOR_ATTACHMENT0, *_renderTarget);
    } else {
        attachBuffer(GL_COLOR_ATTACHMENT0, _renderTarget->getBuffer());
    }
    if (!isComplete()) {
        logError("ERROR:Bind XXXX_ATTACHMENT error!code:%u", glGetError());
    } else if (_depthStencilTarget) {
        attachDepthStencil();
    }
}

void FrameBuffer::attachDepthStencil() {
    attachBuffer(GL_DEPTH_ATTACHMENT, _depthStencilTarget->getBuffer());
    const bool depthWorks = isComplete();
    if (depthWorks) {
        attachBuffer(GL_STENCIL_ATTACHMENT, _depthStencilTarget->getStencilBuffer());
        if (isComplete()) return;
    }
    logError("ERROR:FBOTEX %s attachment error:%u", depthWorks ? "stencil" : "depth", glGetError());
    logError("ERROR:Could not gen depth buffer format:GL_DEPTH24_STENCIL8 for FrameBuffer fbo");
    attachBuffer(GL_STENCIL_ATTACHMENT, 0);
    _depthStencilTarget->attachDepthAlone();
}

// --- Drawing ---

void FrameBuffer::bindFBO(unsigned name) {
    glBindFramebuffer(GL_FRAMEBUFFER, name);
}

unsigned FrameBuffer::applyFBO() {
    _previousBindings.push_back(getGLInteger(GL_FRAMEBUFFER_BINDING));
    bindFBO(_name);
    if (_attachPending && !_isDefault) attachTargets();
    _attachPending = false;
    checkGLError();
    return _previousBindings.back();
}

void FrameBuffer::restoreFBO() {
    if (_previousBindings.empty()) return;
    bindFBO(_previousBindings.back());
    _previousBindings.pop_back();
}

void FrameBuffer::clearFBO(bool apply) {
    if (apply) applyFBO();
    if (_depthStencilTarget || drawsDepthsAlone()) {
        glClearStencil(0);
        clearWithDepth(_clearColor, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    } else {
        glClearColor(_clearColor.r, _clearColor.g, _clearColor.b, _clearColor.a);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    checkGLError();
    if (apply) restoreFBO();
}

}  // namespace engine::experimental
