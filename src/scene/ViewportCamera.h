#pragma once

#include "scene/Camera.h"

namespace engine {

/// A camera that draws into a part of the window: its viewport is given in fractions of it.
class ViewportCamera : public Camera {
public:
    static ViewportCamera* create();

protected:
    Viewport getViewportInPixels() const override;
};

}  // namespace engine
