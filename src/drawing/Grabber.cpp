#include "drawing/Grabber.h"

#include "renderer/GLStateCache.h"
#include "renderer/clearBuffers.h"
#include "renderer/gl.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"

namespace engine {

using namespace experimental;

namespace {

struct GivenTexture : RenderTargetBase {
    explicit GivenTexture(Texture2D* given)
        : RenderTargetBase(Type::TEXTURE, given->getPixelsWide(), given->getPixelsHigh()), texture(given) {}
    Texture2D* getTexture() const override { return texture; }

    RefPtr<Texture2D> texture;
};

}  // namespace

bool Grabber::grab(Texture2D* texture) {
    if (!texture || texture->getName() == 0) return false;
    const auto target = RefPtr<GivenTexture>::adopt(new GivenTexture(texture));
    _frameBuffer = FrameBuffer::create(0, target->getWidth(), target->getHeight());
    _frameBuffer->attachDepthStencilTarget(RenderTargetDepthStencil::create(target->getWidth(), target->getHeight()));
    return _frameBuffer->attachRenderTarget(target);
}

void Grabber::beforeRender() {
    const Size pixels = _frameBuffer->getRenderTarget()->getTexture()->getContentSizeInPixels();
    const Size& points = Director::getInstance()->getWinSize();
    _savedScissor = std::exchange(Renderer::getCurrent()->renderTextureScissor,
                                  {true, pixels.width / points.width, pixels.height / points.height});
    _savedPremultiplied = GLStateCache::setTargetPremultiplied(true);
    glGetIntegerv(GL_VIEWPORT, _savedViewport);
    _frameBuffer->applyFBO();
    glViewport(0, 0, static_cast<int>(pixels.width), static_cast<int>(pixels.height));

    // Scissors and masks around the grid cut what it shows, not what it catches: the full stencil passes their tests.
    _wasScissored = glIsEnabled(GL_SCISSOR_TEST);
    glDisable(GL_SCISSOR_TEST);
    clearBuffers(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT,
                 {.color = {0, 0, 0, 0}, .stencil = 0xFF});
}

void Grabber::afterRender() {
    _frameBuffer->restoreFBO();
    glViewport(_savedViewport[0], _savedViewport[1], _savedViewport[2], _savedViewport[3]);
    if (_wasScissored) glEnable(GL_SCISSOR_TEST);
    GLStateCache::setTargetPremultiplied(_savedPremultiplied);
    Renderer::getCurrent()->renderTextureScissor = _savedScissor;
}

}  // namespace engine
