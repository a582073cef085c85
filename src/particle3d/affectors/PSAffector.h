#pragma once

#include "particle3d/emitters/PSEmitter.h"

namespace engine {

/// An affector of a scripted system. In each step it gets `preUpdate`, the live particles in the order of their birth,
/// and `postUpdate`.
class PSAffector {
public:
    virtual ~PSAffector() = default;

    /// Whether particles feel it more as they age, or less. Only some kinds heed this.
    enum AffectSpecialisation { SPECIAL_DEFAULT, SPECIAL_TTL_INCREASE, SPECIAL_TTL_DECREASE };
    friend PSWords wordsOf(AffectSpecialisation) {
        return {"special_default", "special_ttl_increase", "special_ttl_decrease"};
    }

    std::string name;
    bool enabled = true;
    /// In its technique.
    Vec3 position;
    float mass = 1;
    AffectSpecialisation affectSpecialisation = SPECIAL_DEFAULT;
    /// Owns it.
    PSTechnique* technique = nullptr;

    void setEnabled(bool on) { enabled = on; }

    /// It leaves that emitter's particles alone.
    void addExcludedEmitter(const std::string& emitterName) {
        if (!isExcluded(emitterName)) _excludedEmitters.push_back(emitterName);
    }
    void removeExcludedEmitter(const std::string& emitterName) { std::erase(_excludedEmitters, emitterName); }

    virtual void onSystemStart() {}
    virtual void onSystemStop() {}
    virtual void onSystemPause() {}
    virtual void onSystemResume() {}
    /// Before every step.
    virtual void onRescaled(const Vec3& scale) { _affectorScale = scale; }
    virtual void prepare() {}
    virtual void unPrepare() {}
    /// For every new particle.
    virtual void initParticle(PSParticle3D&) {}
    virtual void preUpdate(float /*dt*/) {}
    virtual void affectParticle(PSParticle3D&, float /*dt*/) {}
    virtual void postUpdate(float /*dt*/) {}

    void processParticle(PSParticle3D& particle, float dt, bool firstParticle) {
        if (firstParticle) onFirstParticle(particle);
        if (_excludedEmitters.empty() || !isExcluded(particle.parentEmitter->name)) affectParticle(particle, dt);
    }

    /// In the world.
    Vec3 getDerivedPosition() const {
        if (!technique) return position;
        return technique->getDerivedPosition() +
               ps::rotated(scaled(position, _affectorScale), technique->getDerivedOrientation());
    }

protected:
    /// Also when that one is excluded.
    virtual void onFirstParticle(PSParticle3D&) {}

    float specialisationFactor(const PSParticle3D& particle) const {
        if (affectSpecialisation == SPECIAL_DEFAULT) return 1;
        return affectSpecialisation == SPECIAL_TTL_INCREASE ? particle.timeFraction : 1 - particle.timeFraction;
    }
    /// Where an attribute is read: at the system's time, or at the share of the particle's life that is over.
    float timeFor(const PSParticle3D& particle, bool sinceStartSystem) const {
        return sinceStartSystem ? technique->getTimeElapsedSinceStart() : particle.timeFraction;
    }

    Vec3 _affectorScale{1, 1, 1};

private:
    bool isExcluded(const std::string& emitterName) const {
        return std::ranges::find(_excludedEmitters, emitterName) != _excludedEmitters.end();
    }

    std::vector<std::string> _excludedEmitters;
};

}  // namespace engine
