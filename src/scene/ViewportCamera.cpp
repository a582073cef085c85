#include "scene/ViewportCamera.h"

#include "platform/GLView.h"
#include "scene/Director.h"

namespace engine {

ViewportCamera* ViewportCamera::create() {
    auto* camera = new ViewportCamera;
    camera->autorelease();
    return camera->initDefault() ? camera : nullptr;
}

Camera::Viewport ViewportCamera::getViewportInPixels() const {
    const GLView* view = _director->getOpenGLView();
    if (getFrameBuffer() || !view) return Camera::getViewportInPixels();
    return getPartOf(view->getFrameSize() * view->getFrameZoomFactor() * static_cast<float>(view->getRetinaFactor()));
}

}  // namespace engine
