#pragma once

#include "base/Ref.h"

namespace engine {

class Camera;

/// Paints what a camera sees behind everything else.
class CameraBackgroundBrush : public Ref {
public:
    virtual void drawBackground(Camera& camera) = 0;
};

}  // namespace engine
