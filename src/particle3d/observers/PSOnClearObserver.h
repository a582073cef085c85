#pragma once

#include "particle3d/observers/PSObserver.h"

namespace engine {

/// The technique's last particle has just gone. The handlers get none.
class PSOnClearObserver : public PSObserver {
public:
    void notifyStart() override {
        PSObserver::notifyStart();
        _hadParticles = false;
    }
    void updateObserver(PSParticle3D&, float, bool firstParticle) override { _hadParticles |= firstParticle; }
    void postUpdateObserver(float dt) override {
        if (!observe(nullptr)) return;
        handleEvent(nullptr, dt);
        _hadParticles = false;
    }

protected:
    bool observe(const PSParticle3D*) override { return _hadParticles && technique->getAliveParticleCount() == 0; }

private:
    bool _hadParticles = false;
};

}  // namespace engine
