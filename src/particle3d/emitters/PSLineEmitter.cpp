#include "particle3d/emitters/PSLineEmitter.h"

namespace engine {

void PSLineEmitter::notifyStart() {
    PSEmitter::notifyStart();
    _marched = 0;
    _incrementsLeft = _first = true;
}

float PSLineEmitter::march(float length) {
    if (_first) return 0;
    _marched += ps::randomBetween(minIncrement, maxIncrement) * _emitterScale.length();
    if (_marched >= length) _incrementsLeft = false;
    return length > 0 ? _marched / length : 0;
}

void PSLineEmitter::initParticlePosition(PSParticle3D& particle) {
    const bool deviates = maxDeviation > 0;
    if (autoDirection || deviates) _sideways = cross(end, ps::randomVector()).getNormalized();

    const Vec3 line = scaled(end, _emitterScale);
    const float share = isMarching() ? march(line.length()) : _first && deviates ? 0 : ps::randomUnit();
    place(particle, getDerivedPosition() + line * share);
    if (deviates && _incrementsLeft && !_first) {
        particle.position += _sideways * (ps::randomUnit() * maxDeviation * _emitterScale.length());
    }
    _first = false;
}

Vec3 PSLineEmitter::initParticleDirection(PSParticle3D& particle) {
    return autoDirection ? spread(_sideways) : PSEmitter::initParticleDirection(particle);
}

}  // namespace engine
