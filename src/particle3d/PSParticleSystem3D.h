#pragma once

#include <map>
#include <optional>

#include "particle3d/PSParticle3D.h"
#include "particle3d/ParticleSystem3D.h"

namespace engine {

class PSAffector;
class PSListener;
class PSObserver;
class PSRender;

/// The particles that a script describes. The loaded node has a child of this class for each technique, and those have
/// the emitters, affectors, observers and renderers. A technique that another one emits is only a template: copies of
/// it, which are in no scene, are carried by that one's particles.
///
/// Time passes in the visit: what no camera comes to stands still. A running system has finished when it has emitted,
/// no particle is left, and no emitter will emit again.
class PSParticleSystem3D : public ParticleSystem3D {
public:
    using Pool = ParticlePool<PSParticle3D>;
    /// Of the emitters, or of the techniques, that one emitter emits.
    static constexpr uint32_t mostCarried = 1024;

    static PSParticleSystem3D* create();
    // Null when the script can't be loaded.
    static PSParticleSystem3D* create(const std::string& filePath);
    static PSParticleSystem3D* create(const std::string& filePath, const std::string& materialPath);
    /// With all the materials in the folder "materials" beside the script's.
    bool initWithFilePath(const std::string& filePath);
    bool initWithFilePathAndMaterialPath(const std::string& filePath, const std::string& materialPath);
    /// Where the next load looks for pictures and models; empty for the script's own folder.
    void setTextureFolder(const std::string& folder);
    /// Stopped, without particles, and without a finish target.
    PSParticleSystem3D* clone() const;

    // --- Running. The children follow ---
    /// From the beginning, also when it runs.
    void startParticleSystem() override;
    /// The particles that are there live out their lives.
    void stopParticleSystem() override;
    void pauseParticleSystem() override;
    void resumeParticleSystem() override;
    void setPlaySpeed(float speed);

    void forceUpdate(float dt) override;
    /// At once, whatever the emitter's rate and state.
    void forceEmission(PSEmitter& emitter, unsigned count);
    void clearAllParticles();
    /// With those of the systems it carries, without those of its children.
    int getAliveParticleCount() const override;
    const Pool::Records& getVisualParticles() const { return _visualPool.getActiveDataList(); }
    /// A link to a record of this system that is cut when the system goes.
    std::weak_ptr<const PSParticle3D> watch(const PSParticle3D& particle) const;
    float getTimeElapsedSinceStart() const { return _timeElapsedSinceStart; }

    // --- Parts. Null is ignored; of a name the first is found ---
    void addEmitter(std::unique_ptr<PSEmitter> emitter);
    void addAffector(std::unique_ptr<PSAffector> affector);
    void addObserver(std::unique_ptr<PSObserver> observer);
    void addBehaviourTemplate(std::unique_ptr<PSBehaviour> behaviour);
    void setRender(std::unique_ptr<PSRender> render);
    PSRender* getRender() const;
    PSEmitter* getEmitter(const std::string& name) const;
    PSAffector* getAffector(const std::string& name) const;
    PSObserver* getObserver(const std::string& name) const;
    /// Their particles go with them.
    void removeAllEmitter();
    void removeAllObserver();
    void removeAllBehaviourTemplate() { _behaviourTemplates.clear(); }
    void removeAllListener();

    /// The loaded system, for its techniques and all that they carry.
    PSParticleSystem3D* getParentParticleSystem() const;
    /// The parent system's technique of that name.
    PSParticleSystem3D* findTechnique(const std::string& name) const;
    /// A part of this technique, or else of the first of the parent system's that has one of the name.
    template <typename Part>
    Part* findPart(Part* (PSParticleSystem3D::*get)(const std::string&) const, const std::string& name) const {
        Part* part = (this->*get)(name);
        const PSParticleSystem3D* parent = getParentParticleSystem();
        if (part || !parent) return part;
        parent->forEachSubsystem([&](const auto& technique) { part = part ? part : (technique.*get)(name); });
        return part;
    }

    // --- Steering. The children follow; an empty name means every emitter ---
    /// "colour", "position", or the "end" of a line emitter.
    void setEmitterParam(const std::string& emitterName, const std::string& paramName, const Vec4& value);
    /// Does such an emitter start again by itself?
    bool isRepeat(const std::string& emitterName) const;
    void enableCheckAABBVisible(bool check);
    // Particle3DRender's flags.
    void addPostEffectFlag(uint16_t flags);
    void removePostEffectFlag(uint16_t flags);

    // --- Settings ---
    /// Multiplies every move of a particle. Techniques take their system's when they start.
    float getParticleSystemScaleVelocity() const { return _settings.scaleVelocity; }
    void setParticleSystemScaleVelocity(float scale) { _settings.scaleVelocity = scale; }
    const Vec3& getDefaultSize() const { return _settings.defaultSize; }
    void setDefaultWidth(float width) { _settings.defaultSize.x = width; }
    void setDefaultHeight(float height) { _settings.defaultSize.y = height; }
    void setDefaultDepth(float depth) { _settings.defaultSize.z = depth; }
    void setMaxVelocity(float velocity) { _settings.maxVelocity = velocity; }
    const std::string& getMaterialName() const { return _settings.materialName; }
    void setMaterialName(const std::string& name) { _settings.materialName = name; }
    uint32_t getEmittedEmitterQuota() const { return _settings.emittedEmitterQuota; }
    void setEmittedEmitterQuota(uint32_t quota) { _settings.emittedEmitterQuota = std::min(quota, mostCarried); }
    uint32_t getEmittedSystemQuota() const { return _settings.emittedSystemQuota; }
    void setEmittedSystemQuota(uint32_t quota) { _settings.emittedSystemQuota = std::min(quota, mostCarried); }
    /// A template, or a copy of one.
    bool isMarkedForEmission() const { return _markedForEmission; }

    // --- Its place in the world, as of the last step ---
    const Vec3& getDerivedPosition() const { return _derivedPosition; }
    const Quaternion& getDerivedOrientation() const { return _derivedOrientation; }
    const Vec3& getDerivedScale() const { return _derivedScale; }
    /// Turns a point as the system has turned since the step before.
    void rotationOffset(Vec3& position) const;

    // --- Node ---
    void onEnter() override;
    void update(float dt) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;
    void setParent(Node* parent) override;
    void setGlobalZOrder(float z) override;
    void setCameraMask(unsigned short mask, bool applyChildren = true) override;
    void setCameraDepthKey(uint32_t key, bool recursive) override;

protected:
    PSParticleSystem3D();
    ~PSParticleSystem3D() override;
    void updateColor() override;

private:
    friend class PSListener;
    friend class PSTemplateMarker;

    struct Settings {
        float scaleVelocity = 1;
        Vec3 defaultSize{50, 50, 50};
        std::optional<float> maxVelocity;
        uint32_t emittedEmitterQuota = 50;
        uint32_t emittedSystemQuota = 10;
        std::string materialName;
    };
    /// By the name of what their particles carry.
    using Pools = std::map<std::string, Pool>;
    struct Walk;

    template <typename Function>
    void forEachSubsystem(Function function) const {
        forEachChild<PSParticleSystem3D>(function);
    }
    /// Over the children, and over the copies that are carried now or will be.
    template <typename Function>
    void forEachFollower(Function function) const;
    template <typename Function, typename Affector = PSAffector>
    void forEachAffector(Function function) const {
        for (const auto& affector : _affectors) function(static_cast<Affector&>(*affector));
    }
    template <typename Function>
    static void forEachCarrier(const Pools& pools, Function function) {
        for (const auto& [name, pool] : pools) {
            for (const PSParticle3D& carrier : pool.getActiveDataList()) function(carrier);
        }
    }

    bool initSystem(const std::string& fullPath);
    void copyAttributesTo(PSParticleSystem3D& copy) const;
    void notifyStart();
    void forceStopParticleSystem();
    /// Its own and its children's.
    bool hasParticles() const;
    /// Any emitter that is on.
    bool willEmit() const;
    bool hasFinished() const;
    void finish();

    // Records and what they carry: PSParticleSystem3DPools.cpp
    void prepared();
    void unPrepared();
    void fillPools(int depth, int& allowance);
    void addCarriedEmitters(const PSEmitter& emitter, int& allowance);
    void addCarriedSystems(const PSEmitter& emitter, int depth, int& allowance);
    PSParticle3D& addRecord(Pool& pool, PSParticleType type);
    Pool* poolFor(const PSEmitter& emitter);
    /// Counts one more, unless this is a copy and the copies have had their share.
    bool allowVisualRecord();
    PSParticle3D* takeRecord(Pool& pool);
    void placeCarried(const PSParticle3D& carrier);
    void startCarried(const PSParticle3D& carrier);
    void initParticleForExpiration(PSParticle3D& particle, float dt);

    // The step: PSParticleSystem3DStep.cpp
    void updateDerivedTransform();
    void calculateRotationOffset();
    void notifyRescaled(const Vec3& scale);
    void emitParticles(PSEmitter& emitter, float dt);
    void executeEmitParticles(PSEmitter& emitter, unsigned requested, float dt);
    void initParticleForEmission(PSEmitter& emitter, PSParticle3D& particle);
    void preUpdator(float dt);
    void updator(float dt);
    void postUpdator(float dt);
    void processParticles(Pool& pool, Walk& walk);
    void processLiveParticle(PSParticle3D& particle, Walk& walk);
    void processMotion(PSParticle3D& particle, const Walk& walk) const;

    Settings _settings;
    std::string _textureFolder;
    float _playSpeed = 1;

    std::vector<PSListener*> _listeners;
    std::vector<std::unique_ptr<PSEmitter>> _emitters;
    std::vector<std::unique_ptr<PSObserver>> _observers;
    std::vector<std::unique_ptr<PSBehaviour>> _behaviourTemplates;

    Pool _visualPool;
    Pools _emittedEmitterParticlePool;
    Pools _emittedSystemParticlePool;
    std::vector<std::unique_ptr<PSEmitter>> _carriedEmitters;
    std::vector<RefPtr<PSParticleSystem3D>> _carriedSystems;
    /// Of a carried copy: the technique that owns it.
    PSParticleSystem3D* _carrier = nullptr;
    int _carriedRecords = 0;  // Visual ones, of all copies below the outermost carrier.
    /// Goes when the records go.
    std::shared_ptr<void> _recordsToken = std::make_shared<bool>();

    bool _parentIsSystem = false;
    bool _markedForEmission = false;
    bool _prepared = false;
    bool _poolPrepared = false;
    bool _hasEmitted = false;
    float _timeElapsedSinceStart = 0;

    Vec3 _derivedPosition;
    Quaternion _derivedOrientation;
    Vec3 _derivedScale{1, 1, 1};
    Vec3 _latestPosition;
    Vec3 _latestPositionDiff;
    Quaternion _latestOrientation;
    Quaternion _rotationOffset;
    Vec3 _rotationCentre;
};

}  // namespace engine
