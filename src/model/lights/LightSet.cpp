#include "model/lights/LightSet.h"

#include "model/lights/lights.h"
#include "scene/Scene.h"

namespace engine {

void LightSet::collect(const Scene* scene, uint32_t mask) {
    static const LightSet dark;
    *this = dark;  // A copy, so that the lists keep their memory.
    isLit = scene && (scene->getLightMask() & mask);
    if (!isLit) return;
    for (const BaseLight* light : scene->getLights()) {
        if (!light->isEnabled() || !(light->getLightFlag() & mask)) continue;
        if (const auto* known = dynamic_cast<const ModelLight*>(light)) known->addTo(*this);
    }
}

uint32_t LightSet::getCounts() const {
    return static_cast<uint32_t>(directionalColors.size() | points.colors.size() << 8 | spots.colors.size() << 16);
}

}  // namespace engine
