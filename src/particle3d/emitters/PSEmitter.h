#pragma once

#include "particle3d/PSTechnique.h"
#include "particle3d/attributes/PSDynamicAttribute.h"

namespace engine {

/// Says how many particles a step gets, and how each begins. The kinds differ in where they put them and which way they
/// send them. Attributes are read at the system's time.
class PSEmitter {
public:
    virtual ~PSEmitter() = default;

    /// What particles get: one value, or, once an end is set, one drawn between two ends.
    template <typename Value>
    struct Range {
        Value start;
        Value end;
        bool isSet = false;

        void setStart(const Value& value) { *this = {value, end, true}; }
        void setEnd(const Value& value) { *this = {start, value, true}; }
    };

    // --- Settings ---
    std::string name;
    /// In its technique; in the world while a particle carries it.
    Vec3 position;
    PSParticleType emitsType = PT_VISUAL;
    /// Of the emitter or technique that its particles carry.
    std::string emitsName;
    /// Particles a second.
    PSDynamicAttribute emissionRate = 10;
    /// The whole rate at once, and then no more.
    bool forceEmission = false;
    /// Seconds until it switches itself off, and then until it switches itself on again.
    std::optional<PSDynamicAttribute> duration, repeatDelay;
    /// Its particles move along with it.
    bool keepLocal = false;

    /// How far directions spread, in degrees.
    PSDynamicAttribute angle = 20;
    /// Away from the emitter's shape, for kinds that have one.
    bool autoDirection = false;
    PSDynamicAttribute velocity = 100;
    PSDynamicAttribute timeToLive = 3;
    PSDynamicAttribute mass = 1;
    std::optional<PSDynamicAttribute> allDimensions, particleWidth, particleHeight, particleDepth;
    Quaternion particleOrientation;
    Range<Quaternion> orientationRange;
    Vec4 particleColour = Vec4::ONE;
    Range<Vec4> colourRange{{0, 0, 0, 1}, Vec4::ONE};
    uint16_t textureCoords = 0;
    Range<uint16_t> textureCoordsRange{};

    void setParticleDirection(const Vec3& direction);
    /// The first call also says how every start finds it.
    void setEnabled(bool enabled);
    bool isEnabled() const { return _enabled; }
    /// Nothing more can come of it before the next start, however long it stays enabled.
    virtual bool hasRunOut() const;

    // --- Kept by its technique ---
    PSTechnique* technique = nullptr;
    /// Another emitter emits it: only copies of it emit.
    bool markedForEmission = false;
    /// The technique it emits leads back to its own.
    bool closesRing = false;
    /// Its particles are being made: no listener gets it to emit again meanwhile.
    bool emitting = false;

    virtual void notifyStart();
    virtual void notifyStop() {}
    virtual void notifyPause() {}
    virtual void notifyResume() {}
    void notifyRescaled(const Vec3& scale) { _emitterScale = scale; }
    virtual void prepare() { _latestPosition = getDerivedPosition(); }
    virtual void unPrepare() {}
    /// Notes how far it has moved since the last call; true when its particles go along.
    bool follow();

    /// For a step of that length, which also passes on its timers.
    virtual uint16_t calculateRequestedParticles(float dt);
    void initParticleForEmission(PSParticle3D& particle);
    /// Takes the particle along as far as the emitter has moved, if it keeps its particles local.
    bool makeParticleLocal(PSParticle3D& particle) const {
        if (keepLocal) particle.position += _latestPositionDelta;
        return keepLocal;
    }

    /// In the world.
    Vec3 getDerivedPosition() const;

protected:
    /// Sets the position, and where it counts as emitted.
    virtual void initParticlePosition(PSParticle3D& particle) { place(particle, getDerivedPosition()); }
    /// For the particle placed last. Before the system's rotation, and without the speed.
    virtual Vec3 initParticleDirection(PSParticle3D&) { return spread(_particleDirection); }

    static void place(PSParticle3D& particle, const Vec3& point) {
        particle.position = particle.emissionPosition = point;
    }
    /// A point of the emitter's shape in the world.
    Vec3 toWorld(const Vec3& point) const;
    /// Turned to a random side by the angle.
    Vec3 spread(const Vec3& direction) const;
    float now(const PSDynamicAttribute& attribute) const;

    bool _enabled = true;
    Vec3 _emitterScale{1, 1, 1};
    /// At right angles to the direction, once one is set.
    Vec3 _upVector;

private:
    uint16_t countFor(float dt);
    void initParticleLooks(PSParticle3D& particle) const;
    void initParticleDimensions(PSParticle3D& particle) const;

    Vec3 _particleDirection{0, 1, 0};
    Vec3 _latestPosition;
    Vec3 _latestPositionDelta;
    std::optional<bool> _initialEnabled;
    bool _forceEmissionExecuted = false;
    /// The fraction of a particle that the last step left over.
    float _remainder = 0;
    /// Of the duration while it is enabled, else of the repeat delay.
    float _timeRemaining = 0;
};

}  // namespace engine
