#pragma once

#include <span>
#include <vector>

#include "particles/ParticleSettings.h"

namespace engine {

/// One particle. Those alive stand packed at the front of their array: the last one takes the place of one that dies.
struct Particle {
    Vec2 position;  // From its emitter's place at birth.
    Vec2 start;     // That place.
    Color4F color, deltaColor;
    float size, deltaSize;
    float rotation, deltaRotation;
    float timeToLive;  // To its death, or to its next frame.
    float totalLife;

    Vec2 velocity;  // In gravity mode, with the next two.
    float radialAccel, tangentialAccel;

    float angle, anglePerSecond;  // Radians, in radius mode, with the next two.
    float radius, deltaRadius;

    // Only with frames.
    unsigned frameIndex;
    float age;
    float baseSize;
};

/// Emits particles, moves them and lets them die, as their settings say.
class ParticleSimulation {
public:
    ParticleSettings settings;

    /// Nobody is alive.
    void clear() { _count = 0; }
    /// Particles are born at the origin; that is where they start from, wherever it moves later.
    /// True when the last particle has gone and no more will come; once for each start, and not before it has run.
    bool update(float dt, const Vec2& origin);

    bool isActive() const { return _isActive; }
    void stop(bool endParticles);
    /// Emits anew from the first second on; particles alive end.
    void restart();
    void resume() { _isActive = true; }

    std::span<const Particle> particles() const { return {_particles.data(), _count}; }
    /// Which cell of the picture the particle shows now.
    int cellOf(const Particle& particle) const;

private:
    /// A particle's own values for one of the frames.
    struct FrameValues {
        float time;
        float size;
        Color4F color;
    };

    void emit(float dt, const Vec2& origin);
    void addParticles(int count, const Vec2& origin);
    void removeDead(float dt);
    void endParticles();
    void drawFrameValues(Particle& particle, FrameValues* values, class ParticleChance& chance) const;
    bool isOver(const Particle& particle) const;
    /// False when the particle dies instead.
    bool advanceKeyFrame(Particle& particle, const FrameValues* values, float dt) const;
    FrameValues* framesOf(size_t particle) { return _frameValues.data() + particle * settings.frames.size(); }

    std::vector<Particle> _particles;
    std::vector<FrameValues> _frameValues;  // Each particle has as many as there are frames.
    size_t _count = 0;
    float _elapsed = 0;
    float _emitCounter = 0;  // Time that hasn't become particles yet.
    bool _isActive = true;
    bool _hasToFinish = false;
};

}  // namespace engine
