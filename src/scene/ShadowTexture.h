#pragma once

#include "base/RefPtr.h"
#include "scene/Camera.h"

namespace engine {

/// The shadow map of one light: a camera that looks from the light draws into it.
class ShadowTexture : public Ref {
public:
    /// Brings the light's camera into place for a new frame. Without a main camera all stays as it was.
    void startFrame(Camera* mainCamera, bool settingsDirty);

    RefPtr<Camera> lightCamera;  // Null when it has nothing to draw into.

    // For those who receive the shadows: what has changed in this frame.
    bool updatedThisFrame = false;
    bool settingsChanged = false;
    bool distanceChanged = false;
    /// Does the light's camera see what the main camera sees?
    bool valid = false;

protected:
    /// Fits the light's camera to the main camera's view and settles `needsFit` and `valid`. True when it has moved.
    virtual bool update(Camera& mainCamera) = 0;

    /// Has the light, or a setting that the fit goes by, changed since the last update?
    virtual bool isOutdated() const { return false; }

    bool needsFit = true;
};

}  // namespace engine
