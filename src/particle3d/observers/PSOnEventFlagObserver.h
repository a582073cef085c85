#pragma once

#include "particle3d/observers/PSObserver.h"

namespace engine {

/// Something of a given sort befell the particle in this step.
class PSOnEventFlagObserver : public PSObserver {
public:
    explicit PSOnEventFlagObserver(uint32_t flags = 0) : eventFlag(flags) {}

    /// Any of them will do.
    uint32_t eventFlag;

protected:
    bool observe(const PSParticle3D* particle) override { return particle->eventFlags & eventFlag; }
};

template <PSEventFlag Flag>
struct PSOnEventObserver : PSOnEventFlagObserver {
    PSOnEventObserver() : PSOnEventFlagObserver(Flag) {}
};
using PSOnCollisionObserver = PSOnEventObserver<PEF_COLLIDED>;
using PSOnEmissionObserver = PSOnEventObserver<PEF_EMITTED>;
using PSOnExpireObserver = PSOnEventObserver<PEF_EXPIRED>;

}  // namespace engine
