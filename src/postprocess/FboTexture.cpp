#include "postprocess/FboTexture.h"

#include <algorithm>

#include "base/autoreleased.h"
#include "base/log.h"
#include "platform/GLView.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/targets/RenderTarget.h"
#include "scene/Director.h"

namespace engine {

using namespace experimental;

FboTexture::~FboTexture() = default;

FboTexture* FboTexture::create(int width, int height, bool depthStencil) {
    return autoreleased(new FboTexture, &FboTexture::init, width, height, depthStencil);
}

bool FboTexture::init(int width, int height, bool depthStencil) {
    const Director* director = Director::getInstance();
    const GLView* view = director->getOpenGLView();
    const auto toPixels = [director](int points, float scale) {
        return static_cast<unsigned>(std::clamp(points * scale * director->getContentScaleFactor(), 0.0f, 1e9f));
    };
    return initWithPixels(toPixels(width, view ? view->getScaleX() : 1), toPixels(height, view ? view->getScaleY() : 1),
                          depthStencil);
}

bool FboTexture::initWithPixels(unsigned width, unsigned height, bool depthStencil) {
    _frameBuffer = nullptr;
    RenderTarget* colors = width && height ? RenderTarget::create(width, height) : nullptr;
    if (!colors) {
        logError("ERROR:FboTexture:Create RenderTarget error!");
        return false;
    }
    RenderTargetDepthStencil* depths = depthStencil ? RenderTargetDepthStencil::create(width, height) : nullptr;
    if (depthStencil && !depths) {
        logError("ERROR:FboTexture:Create RenderTargetDepthStencil error!");
        return false;
    }
    // Blurs and anti-aliasing sample between pixels, whatever the game wants for its pictures.
    colors->getTexture()->setAntiAliasTexParameters();
    _frameBuffer = FrameBuffer::create(0, width, height);
    _frameBuffer->attachRenderTarget(colors);
    _frameBuffer->attachDepthStencilTarget(depths);
    return true;
}

bool FboTexture::hasSizeInPixels(unsigned width, unsigned height) const {
    return _frameBuffer && _frameBuffer->getWidth() == width && _frameBuffer->getHeight() == height;
}

Texture2D* FboTexture::getTexture() const {
    return _frameBuffer ? _frameBuffer->getRenderTarget()->getTexture() : nullptr;
}

// --- Drawing into it ---

void FboTexture::beginWithClear(bool clear, const Color4F& color) {
    if (!_frameBuffer) return;
    _frameBuffer->applyFBO();
    if (_adjustViewport) {
        glGetIntegerv(GL_VIEWPORT, _savedViewport);
        glViewport(0, 0, static_cast<int>(_frameBuffer->getWidth()), static_cast<int>(_frameBuffer->getHeight()));
    }
    if (clear) {
        _frameBuffer->setClearColor(color);
        _frameBuffer->clearFBO(false);
    }
    checkGLError();
}

void FboTexture::end() {
    if (!_frameBuffer) return;
    _frameBuffer->restoreFBO();
    if (_adjustViewport) glViewport(_savedViewport[0], _savedViewport[1], _savedViewport[2], _savedViewport[3]);
}

// --- Showing it ---

void FboTexture::setGLProgramState(GLProgramState* state) {
    _programState = state;
}

void FboTexture::setFlipY(bool flip) {
    if (_programState) _programState->setUniformInt("u_flipY", flip);
}

void FboTexture::draw(Renderer* renderer) {
    if (!_frameBuffer || !_programState) return;
    static constexpr float corners[] = {-1, 1, -1, -1, 1, 1, 1, -1};
    static constexpr float places[] = {0, 1, 0, 0, 1, 1, 1, 0};
    static const std::string color = "u_color";

    GLStateCache::set(DrawSetting::CULL_FACE, false);
    GLStateCache::set(DrawSetting::DEPTH_TEST, false);
    GLStateCache::set(DrawSetting::DEPTH_WRITE, false);
    GLStateCache::set(DrawSetting::BLEND, true);
    GLStateCache::blendFunc(_blendFunc.src, _blendFunc.dst);
    _programState->setUniformVec4(color, {1, 1, 1, 1});
    _programState->applyGLProgram(Mat4::IDENTITY);
    _programState->applyUniforms();
    GLStateCache::bindTexture2D(getTexture()->getName());

    GLStateCache::enableVertexAttribs(GLProgram::MASK_POSITION | GLProgram::MASK_TEX_COORD);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glVertexAttribPointer(GLProgram::SLOT_POSITION, 2, GL_FLOAT, GL_FALSE, 0, corners);
    glVertexAttribPointer(GLProgram::SLOT_TEX_COORD, 2, GL_FLOAT, GL_FALSE, 0, places);
    glVertexAttrib4f(GLProgram::SLOT_COLOR, 1, 1, 1, 1);  // For shaders that were written for sprites.
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    renderer->countDraw(4);
    checkGLError();
}

}  // namespace engine
