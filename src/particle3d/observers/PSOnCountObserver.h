#pragma once

#include "particle3d/observers/PSObserver.h"
#include "particle3d/observers/PSThreshold.h"

namespace engine {

/// A new particle's number, counted from 1 at the start, meets the threshold.
class PSOnCountObserver : public PSObserver {
public:
    PSThreshold<uint32_t> countThreshold;

    void notifyStart() override {
        PSObserver::notifyStart();
        _count = 0;
    }

protected:
    bool observe(const PSParticle3D* particle) override {
        return particle->eventFlags & PEF_EMITTED && countThreshold.isMetBy(++_count);
    }

private:
    uint64_t _count = 0;
};

}  // namespace engine
