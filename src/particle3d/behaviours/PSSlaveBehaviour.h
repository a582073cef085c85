#pragma once

#include "particle3d/PSParticle3D.h"

namespace engine {

/// Goes wherever a particle of another technique goes, as long as that lives.
class PSSlaveBehaviour : public PSBehaviour {
public:
    void setMasterParticle(std::weak_ptr<const PSParticle3D> master) {
        _master = std::move(master);
        if (const auto particle = _master.lock()) _masterLife = particle->life;
    }

    void initParticleForEmission(PSParticle3D&) override { _master.reset(); }
    void updateBehaviour(PSParticle3D& particle, float) override {
        const auto master = _master.lock();
        if (!master || master->life != _masterLife || master->eventFlags & PEF_EXPIRED) return;
        particle.position = master->position;
        particle.direction = master->direction;
    }

private:
    std::weak_ptr<const PSParticle3D> _master;
    uint32_t _masterLife = 0;
};

}  // namespace engine
