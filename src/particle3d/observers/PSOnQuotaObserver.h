#pragma once

#include "particle3d/observers/PSObserver.h"

namespace engine {

/// The step before ended with as many particles as the technique may have.
class PSOnQuotaObserver : public PSObserver {
public:
    void notifyStart() override {
        PSObserver::notifyStart();
        _quotaReached = false;
    }
    void postUpdateObserver(float) override {
        const auto share = [&](PSParticleType type, int quota) {
            return particleTypeToObserve.value_or(type) == type ? quota : 0;
        };
        const int quota = share(PT_VISUAL, technique->particleQuota) +
                          share(PT_TECHNIQUE, technique->emittedSystemQuota) +
                          share(PT_EMITTER, technique->emittedEmitterQuota);
        _quotaReached = technique->getAliveParticleCount() >= quota;
    }

protected:
    bool observe(const PSParticle3D*) override { return _quotaReached; }

private:
    bool _quotaReached = false;
};

}  // namespace engine
