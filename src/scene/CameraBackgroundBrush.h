#pragma once

#include "base/Ref.h"

namespace engine {

class Camera;

/// Paints what a camera sees behind everything else. model/ has the one that paints a sky.
class CameraBackgroundBrush : public Ref {
public:
    virtual void drawBackground(Camera& camera) = 0;
};

}  // namespace engine
