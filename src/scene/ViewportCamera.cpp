#include "scene/ViewportCamera.h"

#include "base/autoreleased.h"
#include "platform/GLView.h"
#include "scene/Director.h"

namespace engine {

ViewportCamera* ViewportCamera::create() {
    return autoreleased(new ViewportCamera, [&](ViewportCamera& camera) { return camera.initDefault(); });
}

Camera::Viewport ViewportCamera::getViewportInPixels() const {
    const GLView* view = _director->getOpenGLView();
    if (getFrameBuffer() || !view) return Camera::getViewportInPixels();
    return getPartOf(view->getFrameSize() * view->getFrameZoomFactor() * static_cast<float>(view->getRetinaFactor()));
}

}  // namespace engine
