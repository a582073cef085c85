#include "scene/ShadowTexture.h"

namespace engine {

void ShadowTexture::startFrame(Camera* mainCamera, bool settingsDirty) {
    updatedThisFrame = distanceChanged = false;
    settingsChanged = settingsDirty;
    if (!mainCamera) return;
    mainCamera->getViewMatrix();
    if (mainCamera->isViewChanged() || mainCamera->isViewProjectionDirty() || isOutdated()) needsFit = true;
    if (needsFit) updatedThisFrame = update(*mainCamera);
}

}  // namespace engine
