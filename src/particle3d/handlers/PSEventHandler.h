#pragma once

#include <string>

namespace engine {

class PSParticleSystem3D;
struct PSParticle3D;

/// What an observer does when its condition holds.
class PSEventHandler {
public:
    virtual ~PSEventHandler() = default;

    std::string name;

    /// Some observers have no particle to give.
    virtual void handle(PSParticleSystem3D& technique, PSParticle3D* particle, float dt) = 0;
};

}  // namespace engine
