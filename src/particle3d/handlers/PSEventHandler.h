#pragma once

#include <string>

namespace engine {

class PSTechnique;
struct PSParticle3D;

/// What an observer does when its condition holds.
class PSEventHandler {
public:
    virtual ~PSEventHandler() = default;

    std::string name;

    /// Some observers have no particle to give.
    virtual void handle(PSTechnique& technique, PSParticle3D* particle, float dt) = 0;
};

}  // namespace engine
