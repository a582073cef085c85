#pragma once

#include <vector>

#include "scene/ShadowTexture.h"

namespace engine {

/// The shadows that scenes draw before their cameras.
struct ShadowMaps {
    /// There are lights that cast shadows, things in their way and others behind.
    bool active = false;
    /// Size or colour of the shadows changed since they were last drawn.
    bool settingsDirty = false;
    /// Chooses the camera whose view has shadows.
    unsigned short targetCameraFlag = 0;
    std::vector<RefPtr<ShadowTexture>> textures;
};

}  // namespace engine
