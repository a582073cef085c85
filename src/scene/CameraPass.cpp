#include "scene/CameraPass.h"

#include "renderer/GraphicsCard.h"
#include "renderer/gl.h"
#include "scene/Director.h"

namespace engine {

/// Shadow maps hold depth only. It is pushed away a little from the light, so that no surface shades itself.
static void setShadowMapState(bool on) {
    if (GraphicsCard::getInstance()->supportsOESDepthTexture()) glColorMask(!on, !on, !on, !on);
    if (on) {
        glEnable(GL_POLYGON_OFFSET_FILL);
        glPolygonOffset(1, 1);
    } else {
        glDisable(GL_POLYGON_OFFSET_FILL);
    }
}

void CameraPass::begin() {
    Renderer& renderer = *_director.getRenderer();
    _outerScissor = renderer.renderTextureScissor;
    _director.pushMatrix(Director::MATRIX_STACK_PROJECTION, _camera->getViewProjectionMatrixCached(false));
    _camera->apply();
    // In a render texture the scene is as large as in the window, and begins in the same corner.
    if (_outerScissor.active && !_camera->getFrameBuffer()) {
        const Size& size = _director.getWinSize();
        glViewport(0, 0, static_cast<int>(size.width), static_cast<int>(size.height));
        renderer.renderTextureScissor = {.active = true};
    }
    if (_kind != PICTURE_OVER) _camera->clearBackground();
    _director.setDepthTest(_camera->isDepthTest());
    if (_kind == SHADOW_MAP) setShadowMapState(true);
}

void CameraPass::end() {
    if (_kind == SHADOW_MAP) setShadowMapState(false);
    _camera->restore();
    _director.popMatrix(Director::MATRIX_STACK_PROJECTION);
    _director.getRenderer()->renderTextureScissor = _outerScissor;
}

}  // namespace engine
