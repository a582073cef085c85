#include "particles/ParticleSimulation.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "math/angles.h"

namespace engine {

static constexpr float shortest = 0.0001f;

/// Cheap random numbers; each batch of particles starts from the C library's generator, which a game may seed.
class ParticleChance {
public:
    /// From -1 up to, not including, 1.
    float next() {
        _seed = _seed * 134775813 + 1;
        return std::bit_cast<float>(0x40000000 | (_seed & 0x7FFF) << 8) - 3.0f;
    }
    float around(float value, float variance) { return value + variance * next(); }

    /// Channels with a flag share one chance.
    Color4F color(const Color4F& base, const Color4F& variance, int syncFlags) {
        const float first = next();
        float green = 0, blue = 0;
        if (syncFlags & 4) {
            green = syncFlags & 2 ? first : next();
            blue = syncFlags & 1 ? first : next();
        } else {
            green = next();
            blue = (syncFlags & 3) == 3 ? green : next();
        }
        const auto channel = [](float value) { return std::clamp(value, 0.0f, 1.0f); };
        return {channel(base.r + variance.r * first), channel(base.g + variance.g * green),
                channel(base.b + variance.b * blue), channel(base.a + variance.a * next())};
    }

private:
    uint32_t _seed = static_cast<uint32_t>(std::rand());
};

static Color4F changePerSecond(const Color4F& from, const Color4F& to, float seconds) {
    return {(to.r - from.r) / seconds, (to.g - from.g) / seconds, (to.b - from.b) / seconds, (to.a - from.a) / seconds};
}

static void addTo(Color4F& color, const Color4F& change, float by) {
    color.r = std::clamp(color.r + change.r * by, 0.0f, 1.0f);
    color.g = std::clamp(color.g + change.g * by, 0.0f, 1.0f);
    color.b = std::clamp(color.b + change.b * by, 0.0f, 1.0f);
    color.a = std::clamp(color.a + change.a * by, 0.0f, 1.0f);
}

// --- Birth ---

static void placeOnItsWay(Particle& particle, const ParticleSettings& s, ParticleChance& chance) {
    if (s.emitterMode == ParticleSettings::GRAVITY) {
        particle.radialAccel = chance.around(s.radialAccel, s.radialAccelVar);
        particle.tangentialAccel = chance.around(s.tangentialAccel, s.tangentialAccelVar);
        const float angle = chance.around(s.angle, s.angleVar) * radiansPerDegree;
        const float speed = chance.around(s.speed, s.speedVar);
        particle.velocity = {std::cos(angle) * speed, std::sin(angle) * speed};
        if (s.rotationIsDir) {
            particle.rotation = -std::atan2(particle.velocity.y, particle.velocity.x) * degreesPerRadian;
            particle.deltaRotation = 0;
        }
        return;
    }
    particle.radius = chance.around(s.startRadius, s.startRadiusVar);
    particle.angle = chance.around(s.angle, s.angleVar) * radiansPerDegree;
    particle.anglePerSecond = chance.around(s.rotatePerSecond, s.rotatePerSecondVar) * radiansPerDegree;
    particle.deltaRadius =
        s.endRadius == -1 ? 0 : (chance.around(s.endRadius, s.endRadiusVar) - particle.radius) / particle.totalLife;
    if (!s.rotationIsDir) return;
    const float across = 90 - particle.angle * degreesPerRadian;
    const float sideways = particle.radius * particle.anglePerSecond;
    if (sideways != 0) {
        particle.rotation = across - std::atan(-particle.deltaRadius / sideways) * degreesPerRadian;
        particle.deltaRotation = -particle.anglePerSecond * degreesPerRadian;
    } else {
        particle.rotation = across + (particle.deltaRadius < 0 ? -90.0f : particle.deltaRadius > 0 ? 90.0f : 0.0f);
        particle.deltaRotation = 0;
    }
}

void ParticleSimulation::addParticles(int count, const Vec2& origin) {
    if (count <= 0) return;
    const ParticleSettings& s = settings;
    const size_t first = _count;
    _count += count;
    if (_particles.size() < _count) {
        _particles.resize(std::min<size_t>(s.totalParticles, std::max(_count, _particles.size() * 2)));
    }
    if (_frameValues.size() < _particles.size() * s.frames.size()) {
        _frameValues.resize(_particles.size() * s.frames.size());
    }
    ParticleChance chance;
    for (size_t i = first; i < _count; ++i) {
        Particle& particle = _particles[i];
        particle.start = origin;
        particle.position.x = s.posVar.x * chance.next();
        particle.position.y = s.posVar.y * chance.next();
        particle.totalLife = particle.timeToLive = std::max(shortest, chance.around(s.life, s.lifeVar));
        particle.age = 0;
        particle.frameIndex = 0;

        particle.color = chance.color(s.startColor, s.startColorVar, s.startSyncColorFlags);
        particle.baseSize = std::max(0.0f, chance.around(s.startSize, s.startSizeVar));
        particle.size = s.startSizeFactor * particle.baseSize;
        if (s.frames.empty()) {
            const Color4F end = chance.color(s.endColor, s.endColorVar, s.finishSyncColorFlags);
            particle.deltaColor = changePerSecond(particle.color, end, particle.timeToLive);
            const float endSize =
                s.endSize == -1 ? particle.baseSize : std::max(0.0f, chance.around(s.endSize, s.endSizeVar));
            particle.deltaSize = (endSize * s.finishSizeFactor - particle.size) / particle.timeToLive;
        } else {
            drawFrameValues(particle, framesOf(i), chance);
        }

        particle.rotation = chance.around(s.startSpin, s.startSpinVar);
        particle.deltaRotation = 0;
        if (s.hasRotationEnd) {
            const float end = chance.around(s.endSpin, s.endSpinVar);
            particle.deltaRotation =
                s.rotationSpeed != 0 ? s.rotationSpeed : (end - particle.rotation) / particle.totalLife;
        }
        placeOnItsWay(particle, s, chance);
    }
}

void ParticleSimulation::emit(float dt, const Vec2& origin) {
    if (!_isActive || settings.emissionRate == 0) return;
    const float interval = 1 / settings.emissionRate;
    const int room = settings.totalParticles - static_cast<int>(_count);
    if (room > 0) _emitCounter = std::max(0.0f, _emitCounter + dt);
    const int count =
        static_cast<int>(std::clamp(_emitCounter / interval, 0.0f, static_cast<float>(std::max(room, 0))));
    addParticles(count, origin);
    _emitCounter -= interval * static_cast<float>(count);

    _elapsed = std::max(0.0f, _elapsed + dt);
    if (settings.duration != -1 && _elapsed > settings.duration) stop(false);
}

// --- Frames ---

void ParticleSimulation::drawFrameValues(Particle& particle, FrameValues* values, ParticleChance& chance) const {
    float before = 0;
    for (size_t k = 0; k < settings.frames.size(); ++k) {
        const ParticleFrame& frame = settings.frames[k];
        float time = chance.around(frame.lifeTimeIndex, frame.lifeTimeVarianceIndex);
        if (settings.useFrameLifeInPercent) time *= particle.totalLife;
        before = values[k].time = std::max(time, before + shortest);
        values[k].size = frame.size == -1 ? -1 : std::max(0.0f, chance.around(frame.size, frame.sizeVar));
        values[k].color = chance.color(frame.color, frame.colorVar, frame.syncFlags);
    }
    // Every particle outlives its last frame.
    particle.totalLife = std::max(particle.totalLife, before + shortest);

    particle.timeToLive = values[0].time;
    particle.deltaColor = changePerSecond(particle.color, values[0].color, particle.timeToLive);
    const float size = values[0].size == -1 ? particle.baseSize : values[0].size;
    particle.deltaSize = (size * settings.frames[0].sizeFactor - particle.size) / particle.timeToLive;
}

bool ParticleSimulation::advanceKeyFrame(Particle& particle, const FrameValues* values, float dt) const {
    const ParticleSettings& s = settings;
    const unsigned frameCount = static_cast<unsigned>(s.frames.size());
    unsigned next = particle.frameIndex + 1;
    while (next < frameCount && values[next].time <= particle.age) ++next;
    particle.frameIndex = next;
    const unsigned previous = next - 1;

    float fromSize = particle.baseSize;
    for (unsigned k = 0; k <= previous; ++k) {
        if (values[k].size != -1) fromSize = values[k].size;
    }
    const Color4F& fromColor = values[previous].color;
    Color4F toColor;
    float toSize = fromSize, toFactor = 0, span = 0;
    if (next < frameCount) {
        particle.timeToLive = values[next].time - particle.age;
        toColor = values[next].color;
        if (s.endSize != -1 && values[next].size != -1) toSize = values[next].size;
        toFactor = s.frames[next].sizeFactor;
        span = values[next].time - values[previous].time;
    } else {
        particle.timeToLive = particle.totalLife - particle.age;
        if (particle.timeToLive <= 0) return false;
        ParticleChance chance;
        toColor = chance.color(s.endColor, s.endColorVar, s.finishSyncColorFlags);
        if (s.endSize != -1) toSize = std::max(0.0f, chance.around(s.endSize, s.endSizeVar));
        toFactor = s.finishSizeFactor;
        span = particle.totalLife - values[previous].time;
    }

    // The movement of this same update adds its share: hence one step back.
    const float passed = span - particle.timeToLive;
    const Color4F& change = particle.deltaColor = changePerSecond(fromColor, toColor, span);
    const float by = passed - dt;
    particle.color = {fromColor.r + change.r * by, fromColor.g + change.g * by, fromColor.b + change.b * by,
                      fromColor.a + change.a * by};
    const float start = fromSize * s.frames[previous].sizeFactor;
    particle.deltaSize = (toSize * toFactor - start) / span;
    particle.size = start + particle.deltaSize * by;
    return true;
}

// --- Life ---

bool ParticleSimulation::isOver(const Particle& particle) const {
    return !(particle.timeToLive > 0) && particle.frameIndex >= settings.frames.size();
}

void ParticleSimulation::removeDead(float dt) {
    for (size_t i = 0; i < _count; ++i) {
        Particle& particle = _particles[i];
        if (particle.timeToLive > 0) continue;
        if (!isOver(particle) && advanceKeyFrame(particle, framesOf(i), dt)) continue;
        while (_count - 1 > i && isOver(_particles[_count - 1])) --_count;
        --_count;
        if (i == _count) return;
        particle = _particles[_count];
        std::copy_n(framesOf(_count), settings.frames.size(), framesOf(i));
    }
}

static void moveByGravity(Particle& particle, const Vec2& gravity, float dt) {
    const float length =
        std::sqrt(particle.position.x * particle.position.x + particle.position.y * particle.position.y);
    const Vec2 outwards = length > 2e-37f ? particle.position * (1 / length) : Vec2();
    const Vec2 around(-outwards.y, outwards.x);
    particle.velocity += (outwards * particle.radialAccel + around * particle.tangentialAccel + gravity) * dt;
    particle.position += particle.velocity * dt;
}

bool ParticleSimulation::update(float dt, const Vec2& origin) {
    if (_isActive) _hasToFinish = true;
    emit(dt, origin);
    for (size_t i = 0; i < _count; ++i) {
        _particles[i].timeToLive -= dt;
        _particles[i].age += dt;
    }
    removeDead(dt);
    if (_count == 0) return !_isActive && std::exchange(_hasToFinish, false);

    const bool byGravity = settings.emitterMode == ParticleSettings::GRAVITY;
    for (size_t i = 0; i < _count; ++i) {
        Particle& particle = _particles[i];
        if (byGravity) {
            moveByGravity(particle, settings.gravity, dt);
        } else {
            particle.angle += particle.anglePerSecond * dt;
            particle.radius += particle.deltaRadius * dt;
            particle.position = {-std::cos(particle.angle) * particle.radius,
                                 -std::sin(particle.angle) * particle.radius};
        }
        addTo(particle.color, particle.deltaColor, dt);
        particle.size = std::max(0.0f, particle.size + particle.deltaSize * dt);
        particle.rotation += particle.deltaRotation * dt;
    }
    return false;
}

void ParticleSimulation::endParticles() {
    for (size_t i = 0; i < _count; ++i) {
        Particle& particle = _particles[i];
        particle.timeToLive = 0;
        particle.age = particle.totalLife;
        particle.frameIndex = static_cast<unsigned>(settings.frames.size());
    }
}

void ParticleSimulation::stop(bool endAll) {
    _isActive = false;
    _elapsed = settings.duration;
    _emitCounter = 0;
    if (endAll) endParticles();
}

void ParticleSimulation::restart() {
    _isActive = true;
    _elapsed = 0;
    endParticles();
}

int ParticleSimulation::cellOf(const Particle& particle) const {
    const int total = settings.texFrameCount() * settings.uvLoopNum;
    if (total <= 1) return 0;
    const float age = settings.frames.empty() ? particle.totalLife - particle.timeToLive : particle.age;
    const int shown = static_cast<int>(age * static_cast<float>(total) / particle.totalLife);
    return std::clamp(shown, 0, total - 1) % settings.texFrameCount();
}

}  // namespace engine
