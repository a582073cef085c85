#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Lets particles grow or shrink. A side that would come to nothing keeps its last length.
class PSScaleAffector : public PSAffector {
public:
    /// Units a second. The one for all sides goes before the others.
    std::optional<PSDynamicAttribute> scaleXYZ, scaleX, scaleY, scaleZ;
    bool sinceStartSystem = false;

    void affectParticle(PSParticle3D& particle, float dt) override {
        const Vec3 size = particle.getSize() + scaled(growthOf(particle) * dt, ps::magnitudesOf(_affectorScale));
        particle.setOwnDimensions(Vec3::map([](float side) { return std::max(0.0f, side); }, size));
    }

private:
    Vec3 growthOf(const PSParticle3D& particle) const {
        const float time = timeFor(particle, sinceStartSystem);
        if (scaleXYZ) return Vec3(1, 1, 1) * (scaleXYZ->getValue(time) * specialisationFactor(particle));
        const auto along = [&](const auto& scale) { return scale ? scale->getValue(time) : 0; };
        return {along(scaleX), along(scaleY), along(scaleZ)};
    }
};

}  // namespace engine
