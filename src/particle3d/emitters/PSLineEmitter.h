#pragma once

#include "particle3d/emitters/PSEmitter.h"

namespace engine {

/// Particles begin along a line from the emitter: anywhere, or, when the increments differ, marching once to its end.
/// Increments and deviation are multiplied by the length of the scale, which is √3 for a system that isn't scaled.
class PSLineEmitter : public PSEmitter {
public:
    /// From the emitter, along the world's axes.
    Vec3 end;
    float minIncrement = 0;
    float maxIncrement = 0;
    /// How far to the side.
    float maxDeviation = 0;

    void notifyStart() override;
    bool hasRunOut() const override { return !_incrementsLeft || PSEmitter::hasRunOut(); }

protected:
    void initParticlePosition(PSParticle3D& particle) override;
    Vec3 initParticleDirection(PSParticle3D& particle) override;

private:
    bool isMarching() const { return maxIncrement > minIncrement; }
    /// Goes one increment on, and tells how much of the line lies behind.
    float march(float length);

    Vec3 _sideways;
    float _marched = 0;
    bool _incrementsLeft = true;
    bool _first = true;
};

}  // namespace engine
