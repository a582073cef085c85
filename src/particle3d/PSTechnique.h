#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "math/BlendFunc.h"
#include "particle3d/PSParticlePools.h"

namespace engine {

class Mat4;
class PSAffector;
class PSListener;
class PSObserver;
class PSRender;
class ParticleSystem3D;
struct PSDrawing;

/// What a script says of a technique, apart from its parts.
struct PSTechniqueSettings {
    static constexpr uint32_t mostParticles = 65536;
    /// Of the emitters, or of the techniques, that one emitter emits.
    static constexpr uint32_t mostCarried = 1024;

    std::string name;
    /// Else it stands still and isn't drawn.
    bool enabled = true;
    /// Its particles move along with it.
    bool keepLocal = false;
    /// Another technique emits it: it is only a template, and copies of it run.
    bool markedForEmission = false;
    /// Multiplies every move of a particle. Techniques take their system's when they start.
    float scaleVelocity = 1;
    std::optional<float> maxVelocity;
    /// Of particles without a size of their own.
    Vec3 defaultSize{50, 50, 50};

    std::string materialName;
    BlendFunc blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    /// Pictures are loaded as sprites load theirs, their colours multiplied by their alpha.
    bool useOldTexture = false;
    bool opacityModifyRGB = false;
    /// Higher ones are drawn over the system's others.
    std::optional<int> queueGroup;

    void setEnabled(bool on) { enabled = on; }

    uint32_t particleQuota = 500;
    uint32_t emittedEmitterQuota = 50;
    uint32_t emittedSystemQuota = 10;
    void setParticleQuota(uint32_t quota) { particleQuota = std::min(quota, mostParticles); }
    void setEmittedEmitterQuota(uint32_t quota) { emittedEmitterQuota = std::min(quota, mostCarried); }
    void setEmittedSystemQuota(uint32_t quota) { emittedSystemQuota = std::min(quota, mostCarried); }
};

/// One sort of particles: its emitters, affectors, observers and its renderer, and the particles they work on. A node
/// of the scene places it, or a particle of another technique that carries it.
class PSTechnique : public PSTechniqueSettings {
public:
    explicit PSTechnique(ParticleSystem3D& node);
    /// A copy for a particle of the other technique to carry.
    PSTechnique(const PSTechnique& original, const PSTechnique& carrier);
    ~PSTechnique();

    // --- Parts. Null is ignored; of a name the first is found ---
    void addEmitter(std::unique_ptr<PSEmitter> emitter);
    void addAffector(std::unique_ptr<PSAffector> affector);
    void addObserver(std::unique_ptr<PSObserver> observer);
    void addBehaviourTemplate(std::unique_ptr<PSBehaviour> behaviour);
    void setRender(std::unique_ptr<PSRender> render);
    const auto& getEmitters() const { return _emitters; }
    const auto& getBehaviourTemplates() const { return _behaviourTemplates; }
    PSRender* getRender() const { return _render.get(); }
    PSEmitter* getEmitter(const std::string& name) const;
    PSAffector* getAffector(const std::string& name) const;
    PSObserver* getObserver(const std::string& name) const;
    void addListener(PSListener& listener) { _listeners.push_back(&listener); }
    void removeListener(PSListener& listener) { std::erase(_listeners, &listener); }

    // --- The system it belongs to ---
    /// Null when it is in none.
    ParticleSystem3D* getParentParticleSystem() const;
    /// The system's technique of that name.
    PSTechnique* findTechnique(const std::string& name) const;
    /// A part of this technique, or else of the first in the system that has one of the name.
    template <typename Part>
    Part* findPart(Part* (PSTechnique::*get)(const std::string&) const, const std::string& name) const {
        if (Part* own = (this->*get)(name)) return own;
        for (const PSTechnique* sibling : getSiblings()) {
            if (Part* part = (sibling->*get)(name)) return part;
        }
        return nullptr;
    }

    // --- Running ---
    /// From the beginning.
    void start();
    /// The particles that are there live out their lives.
    void stop() { _emits = false; }
    /// Without its particles.
    void forceStop();
    void pause();
    void resume();
    bool hasEmitted() const { return _hasEmitted; }
    /// Any emitter that is on.
    bool willEmit() const;
    float getTimeElapsedSinceStart() const { return _timeElapsedSinceStart; }

    /// Takes its local particles along to where the node is now, whether time passes or not.
    void followNode();
    /// One step of the simulation.
    void forceUpdate(float dt);
    /// At once, whatever the emitter's rate and state.
    void forceEmission(PSEmitter& emitter, unsigned count);
    void draw(const PSDrawing& drawing);

    // --- Its particles ---
    /// With those of the techniques that they carry.
    int getAliveParticleCount() const { return _pools.getActiveCount(); }
    const PSParticlePools::Pool::Records& getVisualParticles() const { return _pools.getVisualParticles(); }
    /// A link to one of its records that is cut when the technique goes.
    std::weak_ptr<const PSParticle3D> watch(const PSParticle3D& particle) const {
        return std::shared_ptr<const PSParticle3D>(_life, &particle);
    }
    void clearAllParticles();

    // --- Its place in the world ---
    const Vec3& getDerivedPosition() const { return _derivedPosition; }
    const Quaternion& getDerivedOrientation() const { return _derivedOrientation; }
    const Vec3& getDerivedScale() const { return _derivedScale; }
    /// Turns a point as the technique has turned since the step before.
    void rotationOffset(Vec3& position) const;

private:
    struct Step;

    std::vector<PSTechnique*> getSiblings() const;
    void tellParts(void (PSEmitter::*toEmitter)(), void (PSAffector::*toAffector)());

    void prepared();
    void unPrepared();
    void moveTo(const Vec3& position, const Quaternion& orientation, const Vec3& scale);
    void takeAlong();
    void calculateRotationOffset();
    void notifyRescaled(const Vec3& scale);

    void emitParticles(PSEmitter& emitter, float dt);
    void executeEmitParticles(PSEmitter& emitter, unsigned requested, float dt);
    void initParticleForEmission(PSEmitter& emitter, PSParticle3D& particle);
    void initParticleForExpiration(PSParticle3D& particle, float dt);
    void placeCarried(const PSParticle3D& carrier) const;
    void startCarried(const PSParticle3D& carrier) const;

    void preUpdator(float dt);
    void updator(float dt);
    void postUpdator(float dt);
    void processParticles(PSParticlePools::Pool& pool, Step& step);
    void processLiveParticle(PSParticle3D& particle, Step& step);
    void processMotion(PSParticle3D& particle, const Step& step) const;

    std::vector<std::unique_ptr<PSEmitter>> _emitters;
    std::vector<std::unique_ptr<PSAffector>> _affectors;
    std::vector<std::unique_ptr<PSObserver>> _observers;
    std::vector<std::unique_ptr<PSBehaviour>> _behaviourTemplates;
    std::unique_ptr<PSRender> _render;
    std::vector<PSListener*> _listeners;
    PSParticlePools _pools;
    std::shared_ptr<void> _life = std::make_shared<bool>();

    /// It is the node's; or else a particle of the other technique carries it.
    ParticleSystem3D* _node = nullptr;
    const PSTechnique* _carrier = nullptr;

    bool _emits = false;
    bool _hasEmitted = false;
    bool _prepared = false;
    float _timeElapsedSinceStart = 0;

    Vec3 _derivedPosition;
    Quaternion _derivedOrientation;
    Vec3 _derivedScale{1, 1, 1};
    /// Of what its local particles go along with.
    Vec3 _latestPosition;
    /// In the step before.
    Quaternion _latestOrientation;
    Quaternion _rotationOffset;
    Vec3 _rotationCentre;
};

}  // namespace engine
