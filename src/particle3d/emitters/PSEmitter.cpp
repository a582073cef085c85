#include "particle3d/emitters/PSEmitter.h"

#include <utility>

#include "math/angles.h"

namespace engine {

void PSEmitter::setParticleDirection(const Vec3& direction) {
    _particleDirection = direction.getNormalized();
    _upVector = ps::perpendicular(_particleDirection);
}

float PSEmitter::now(const PSDynamicAttribute& attribute) const {
    return attribute.getValue(technique ? technique->getTimeElapsedSinceStart() : 0);
}

// --- When, and how many ---

void PSEmitter::setEnabled(bool enabled) {
    _enabled = enabled;
    if (!_initialEnabled) _initialEnabled = enabled;
    if (const auto& period = enabled ? duration : repeatDelay) _timeRemaining = now(*period);
}

void PSEmitter::notifyStart() {
    _forceEmissionExecuted = false;
    _remainder = 0;
    setEnabled(_initialEnabled.value_or(true));
}

bool PSEmitter::hasRunOut() const {
    if (forceEmission && _forceEmissionExecuted) return true;
    return closesRing || (emissionRate.isFixed() && !(now(emissionRate) > 0));
}

uint16_t PSEmitter::calculateRequestedParticles(float dt) {
    const uint16_t count = _enabled && !hasRunOut() ? countFor(dt) : 0;
    const bool isTimed = _enabled ? duration.has_value() : repeatDelay.has_value();
    if (isTimed && (_timeRemaining -= dt) <= 0) setEnabled(!_enabled);
    return count;
}

uint16_t PSEmitter::countFor(float dt) {
    _forceEmissionExecuted = forceEmission;
    const float rate = now(emissionRate);
    const float wanted = forceEmission ? rate : _remainder + rate * dt;
    const float possible = wanted > 0 ? std::min<float>(wanted, UINT16_MAX) : 0;
    const auto count = static_cast<uint16_t>(possible);
    _remainder = possible - count;
    return count;
}

// --- Where ---

Vec3 PSEmitter::getDerivedPosition() const {
    if (markedForEmission) return position;
    return technique->getDerivedPosition() +
           ps::rotated(scaled(position, _emitterScale), technique->getDerivedOrientation());
}

Vec3 PSEmitter::toWorld(const Vec3& point) const {
    return getDerivedPosition() + ps::rotated(scaled(point, _emitterScale), technique->getDerivedOrientation());
}

bool PSEmitter::follow() {
    if (!keepLocal) return false;
    const Vec3 current = getDerivedPosition();
    _latestPositionDelta = current - std::exchange(_latestPosition, current);
    return _latestPositionDelta != Vec3::ZERO;
}

// --- A new particle ---

void PSEmitter::initParticleForEmission(PSParticle3D& particle) {
    particle.parentEmitter = this;
    initParticlePosition(particle);
    particle.emissionDirection = initParticleDirection(particle);
    particle.emissionVelocity = now(velocity);
    particle.direction = particle.emissionDirection * particle.emissionVelocity;
    particle.emissionScaledDirectionLength = particle.direction.length();
    particle.mass = now(mass);
    particle.timeToLive = particle.totalTimeToLive = now(timeToLive);
    initParticleLooks(particle);
    initParticleDimensions(particle);
}

Vec3 PSEmitter::spread(const Vec3& direction) const {
    // A fixed angle is the widest one; any other is taken as it comes.
    const float share = angle.isFixed() ? ps::randomUnit() : 1;
    return ps::randomDeviant(direction, _upVector, now(angle) * radiansPerDegree * share);
}

void PSEmitter::initParticleLooks(PSParticle3D& particle) const {
    particle.orientation = particleOrientation;
    if (const auto& [start, end, isSet] = orientationRange; isSet) {
        Quaternion::lerp(start, end, ps::randomUnit(), &particle.orientation);
    }
    particle.emissionOrientation = particle.orientation;

    particle.color =
        colourRange.isSet ? Vec4::map(ps::randomBetween, colourRange.start, colourRange.end) : particleColour;
    particle.emissionColor = particle.color;

    const Range<uint16_t>& cells = textureCoordsRange;
    particle.textureCoordsCurrent = cells.isSet ? ps::randomIndex(cells.start, cells.end) : textureCoords;
}

void PSEmitter::initParticleDimensions(PSParticle3D& particle) const {
    const Vec3 scale = ps::magnitudesOf(_emitterScale);
    const Vec3 usual = scaled(technique->defaultSize, scale);
    particle.width = usual.x;
    particle.height = usual.y;
    particle.depth = usual.z;
    particle.calculateBoundingSphereRadius();

    const auto side = [&](const auto& attribute) { return attribute ? now(*attribute) : 0; };
    if (allDimensions) {
        particle.setOwnDimensions(scale * now(*allDimensions));
    } else if (particleWidth || particleHeight || particleDepth) {
        const Vec3 size(side(particleWidth), side(particleHeight), side(particleDepth));
        particle.setOwnDimensions(scaled(size, scale));
    }
}

}  // namespace engine
