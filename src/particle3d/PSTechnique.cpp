#include "particle3d/PSTechnique.h"

#include "particle3d/PSListener.h"
#include "particle3d/ParticleSystem3D.h"
#include "particle3d/affectors/PSAffector.h"
#include "particle3d/emitters/PSEmitter.h"
#include "particle3d/observers/PSObserver.h"
#include "particle3d/renderers/PSRender.h"
#include "particle3d/script/PSManager.h"

namespace engine {

PSTechnique::PSTechnique(ParticleSystem3D& node) : _pools(*this), _node(&node) {}

PSTechnique::PSTechnique(const PSTechnique& original, const PSTechnique& carrier)
    : PSTechniqueSettings(original), _pools(*this, carrier._pools), _carrier(&carrier) {
    if (original._render) setRender(PSRenderManager::getInstance().clone(*original._render));
    for (const auto& emitter : original._emitters) addEmitter(PSEmitterManager::getInstance().clone(*emitter));
    for (const auto& observer : original._observers) addObserver(PSObserverManager::getInstance().clone(*observer));
    for (const auto& behaviour : original._behaviourTemplates) {
        addBehaviourTemplate(PSBehaviourManager::getInstance().clone(*behaviour));
    }
    for (const auto& affector : original._affectors) {
        addAffector(PSAffectorManager::getInstance().clone(*affector));
        _affectors.back()->mass = 1;  // Scripts are tuned to copies that have no mass of their own.
    }
}

PSTechnique::~PSTechnique() {
    while (!_listeners.empty()) _listeners.back()->listenTo(nullptr);
}

// --- Parts ---

template <typename Part>
static void addPart(std::vector<std::unique_ptr<Part>>& parts, std::unique_ptr<Part> part, PSTechnique* technique) {
    if (part) parts.emplace_back(std::move(part))->technique = technique;
}

void PSTechnique::addEmitter(std::unique_ptr<PSEmitter> emitter) {
    addPart(_emitters, std::move(emitter), this);
}

void PSTechnique::addAffector(std::unique_ptr<PSAffector> affector) {
    addPart(_affectors, std::move(affector), this);
}

void PSTechnique::addObserver(std::unique_ptr<PSObserver> observer) {
    addPart(_observers, std::move(observer), this);
}

void PSTechnique::addBehaviourTemplate(std::unique_ptr<PSBehaviour> behaviour) {
    if (behaviour) _behaviourTemplates.push_back(std::move(behaviour));
}

void PSTechnique::setRender(std::unique_ptr<PSRender> render) {
    unPrepared();
    _render = std::move(render);
    if (_render) _render->technique = this;
}

template <typename Part>
static Part* firstNamed(const std::vector<std::unique_ptr<Part>>& parts, const std::string& name) {
    const auto found = std::ranges::find_if(parts, [&](const auto& part) { return part->name == name; });
    return found == parts.end() ? nullptr : found->get();
}

PSEmitter* PSTechnique::getEmitter(const std::string& name) const {
    return firstNamed(_emitters, name);
}

PSAffector* PSTechnique::getAffector(const std::string& name) const {
    return firstNamed(_affectors, name);
}

PSObserver* PSTechnique::getObserver(const std::string& name) const {
    return firstNamed(_observers, name);
}

// --- The system ---

ParticleSystem3D* PSTechnique::getParentParticleSystem() const {
    if (_carrier) return _carrier->getParentParticleSystem();
    return _node ? dynamic_cast<ParticleSystem3D*>(_node->getParent()) : nullptr;
}

std::vector<PSTechnique*> PSTechnique::getSiblings() const {
    const ParticleSystem3D* system = getParentParticleSystem();
    return system ? system->getTechniques() : std::vector<PSTechnique*>();
}

PSTechnique* PSTechnique::findTechnique(const std::string& name) const {
    for (PSTechnique* technique : getSiblings()) {
        if (technique->name == name) return technique;
    }
    return nullptr;
}

// --- Running ---

void PSTechnique::tellParts(void (PSEmitter::*toEmitter)(), void (PSAffector::*toAffector)()) {
    for (const auto& emitter : _emitters) (emitter.get()->*toEmitter)();
    for (const auto& affector : _affectors) (affector.get()->*toAffector)();
}

void PSTechnique::start() {
    _emits = true;
    _hasEmitted = false;
    _timeElapsedSinceStart = 0;
    for (const auto& observer : _observers) observer->notifyStart();
    tellParts(&PSEmitter::notifyStart, &PSAffector::onSystemStart);
}

void PSTechnique::forceStop() {
    stop();
    for (const auto& observer : _observers) observer->notifyStop();
    tellParts(&PSEmitter::notifyStop, &PSAffector::onSystemStop);
    unPrepared();
}

void PSTechnique::pause() {
    tellParts(&PSEmitter::notifyPause, &PSAffector::onSystemPause);
}

void PSTechnique::resume() {
    tellParts(&PSEmitter::notifyResume, &PSAffector::onSystemResume);
}

void PSTechnique::prepared() {
    if (std::exchange(_prepared, true)) return;
    _timeElapsedSinceStart = 0;
    if (const ParticleSystem3D* system = getParentParticleSystem())
        scaleVelocity = system->getTechnique().scaleVelocity;
    _pools.fill();
    if (_render) _render->prepare();
    tellParts(&PSEmitter::prepare, &PSAffector::prepare);
}

void PSTechnique::unPrepared() {
    if (!std::exchange(_prepared, false)) return;
    clearAllParticles();
    if (_render) _render->unPrepare();
    for (const auto& emitter : _emitters) {
        if (emitter->isEnabled()) emitter->unPrepare();
    }
    for (const auto& affector : _affectors) {
        if (affector->enabled) affector->unPrepare();
    }
}

void PSTechnique::clearAllParticles() {
    const auto clear = [&](PSParticlePools::Pool& pool) {
        for (PSParticle3D& particle : pool.getActiveDataList()) initParticleForExpiration(particle, 0);
        pool.lockAllData();
    };
    clear(_pools.getVisualPool());
    _pools.forEachCarrierPool(clear);
}

bool PSTechnique::willEmit() const {
    // A template rests, and so do the emitters that only particles carry.
    if (!enabled || markedForEmission || !_emits) return false;
    return std::ranges::any_of(_emitters, [](const auto& emitter) {
        return emitter->isEnabled() && !emitter->markedForEmission && !emitter->hasRunOut();
    });
}

void PSTechnique::draw(const PSDrawing& drawing) {
    if (!enabled || getAliveParticleCount() == 0) return;
    if (_render) _render->render(drawing);
    _pools.forEachCarrier([&](const PSParticle3D& carrier) {
        if (carrier.carriedTechnique) carrier.carriedTechnique->draw(drawing);
    });
}

// --- Its place ---

void PSTechnique::followNode() {
    if (!_node) return;
    const Mat4 world = _node->getNodeToWorldTransform();
    Vec3 position, scale;
    world.decompose(&scale, nullptr, &position);
    moveTo(position, ps::rotationOf(world), scale);
}

void PSTechnique::moveTo(const Vec3& position, const Quaternion& orientation, const Vec3& scale) {
    _derivedPosition = position;
    _derivedOrientation = orientation;
    _derivedScale = scale;
    notifyRescaled(scale);
    takeAlong();
}

void PSTechnique::notifyRescaled(const Vec3& scale) {
    if (_render) _render->notifyRescaled(scale);
    for (const auto& emitter : _emitters) emitter->notifyRescaled(scale);
    for (const auto& affector : _affectors) affector->onRescaled(scale);
    for (const auto& observer : _observers) observer->notifyRescaled(scale);
    _pools.forEachCarrier([&](const PSParticle3D& carrier) {
        if (carrier.carriedEmitter) carrier.carriedEmitter->notifyRescaled(scale);
    });
}

/// Local particles go along with their emitter, with the technique or with the whole system. Frozen ones stay.
void PSTechnique::takeAlong() {
    const ParticleSystem3D* system = getParentParticleSystem();
    const PSTechnique& leader = keepLocal || !system ? *this : system->getTechnique();
    const Vec3 move = leader._derivedPosition - std::exchange(_latestPosition, leader._derivedPosition);
    const Vec3 drift = leader.keepLocal ? move : Vec3::ZERO;

    bool moves = drift != Vec3::ZERO;
    for (const auto& emitter : _emitters) moves |= emitter->follow();
    const auto take = [&](PSParticlePools::Pool& pool) {
        if (!moves) return;
        for (PSParticle3D& particle : pool.getActiveDataList()) {
            if (!particle.freezed && !particle.parentEmitter->makeParticleLocal(particle)) particle.position += drift;
        }
    };
    _pools.forEachCarrierPool(take);
    _pools.forEachCarrier([&](const PSParticle3D& carrier) {
        placeCarried(carrier);
        moves |= carrier.carriedEmitter && carrier.carriedEmitter->follow();
    });
    take(_pools.getVisualPool());
}

void PSTechnique::placeCarried(const PSParticle3D& carrier) const {
    if (carrier.carriedEmitter) carrier.carriedEmitter->position = carrier.position;
    if (carrier.carriedTechnique)
        carrier.carriedTechnique->moveTo(carrier.position, carrier.orientation, _derivedScale);
}

void PSTechnique::calculateRotationOffset() {
    const ParticleSystem3D* system = getParentParticleSystem();
    _rotationCentre = _carrier && system ? system->getTechnique()._derivedPosition : _derivedPosition;
    _rotationOffset = ps::product(_derivedOrientation, _latestOrientation.getInversed());
    _latestOrientation = _derivedOrientation;
}

void PSTechnique::rotationOffset(Vec3& position) const {
    position = _rotationCentre + ps::rotated(position - _rotationCentre, _rotationOffset);
}

// --- The step ---

/// What holds for all particles of a step.
struct PSTechnique::Step {
    float dt;
    /// What a direction is multiplied by to give the move.
    Vec3 stride;
    bool first = true;
    bool firstAlive = true;
};

void PSTechnique::forceUpdate(float dt) {
    if (_emitters.empty()) return;
    calculateRotationOffset();
    prepared();
    for (const auto& emitter : _emitters) {
        if (!emitter->markedForEmission) emitParticles(*emitter, dt);
    }
    preUpdator(dt);
    updator(dt);
    postUpdator(dt);
    _timeElapsedSinceStart += dt;
}

void PSTechnique::forceEmission(PSEmitter& emitter, unsigned count) {
    // A template takes no steps: its particles would stay for ever.
    if (!enabled || (markedForEmission && !_carrier) || !_emits) return;
    followNode();
    prepared();
    executeEmitParticles(emitter, count, 0);
}

void PSTechnique::emitParticles(PSEmitter& emitter, float dt) {
    executeEmitParticles(emitter, emitter.calculateRequestedParticles(dt), dt);
}

void PSTechnique::executeEmitParticles(PSEmitter& emitter, unsigned requested, float dt) {
    if (requested == 0 || !_emits || emitter.emitting || emitter.closesRing) return;
    _hasEmitted = true;

    // They are spread along their ways, as if they had come one by one during the step.
    const Vec3 stride = _derivedScale * (scaleVelocity * dt / requested);
    emitter.emitting = true;
    for (unsigned i = 0; i < requested; ++i) {
        PSParticle3D* particle = _pools.take(emitter);
        if (!particle) break;
        initParticleForEmission(emitter, *particle);
        particle->position += scaled(particle->direction, stride) * i;
        startCarried(*particle);
    }
    emitter.emitting = false;
}

void PSTechnique::initParticleForEmission(PSEmitter& emitter, PSParticle3D& particle) {
    particle.initForEmission();
    emitter.initParticleForEmission(particle);
    particle.direction = ps::rotated(particle.direction, _derivedOrientation);
    for (const auto& affector : _affectors) {
        if (affector->enabled) affector->initParticle(particle);
    }
    // By index: what a listener emits may bring more listeners.
    for (size_t i = 0; i < _listeners.size(); ++i) _listeners[i]->particleEmitted(*this, particle);
}

void PSTechnique::initParticleForExpiration(PSParticle3D& particle, float dt) {
    if (particle.carriedEmitter) particle.carriedEmitter->unPrepare();
    if (particle.carriedTechnique) particle.carriedTechnique->forceStop();
    particle.initForExpiration(dt);
    for (size_t i = 0; i < _listeners.size(); ++i) _listeners[i]->particleExpired(*this, particle);
}

/// A copy serves one particle after the other, and begins anew with each.
void PSTechnique::startCarried(const PSParticle3D& carrier) const {
    placeCarried(carrier);
    if (PSEmitter* emitter = carrier.carriedEmitter) {
        emitter->notifyRescaled(_derivedScale);
        emitter->notifyStart();
        emitter->prepare();
    }
    if (PSTechnique* technique = carrier.carriedTechnique) {
        technique->start();
        technique->prepared();
    }
}

void PSTechnique::preUpdator(float dt) {
    for (const auto& affector : _affectors) {
        if (affector->enabled) affector->preUpdate(dt);
    }
    for (const auto& observer : _observers) {
        if (observer->isEnabled()) observer->preUpdateObserver(dt);
    }
    _pools.forEachCarrier([&](const PSParticle3D& carrier) {
        if (carrier.carriedTechnique) carrier.carriedTechnique->preUpdator(dt);
    });
}

void PSTechnique::updator(float dt) {
    Step step{dt, _derivedScale * (scaleVelocity * dt)};
    processParticles(_pools.getVisualPool(), step);
    _pools.forEachCarrierPool([&](PSParticlePools::Pool& pool) { processParticles(pool, step); });
    if (_render) _render->postUpdateRender(dt);
}

void PSTechnique::postUpdator(float dt) {
    for (const auto& affector : _affectors) {
        if (affector->enabled) affector->postUpdate(dt);
    }
    for (const auto& observer : _observers) {
        if (observer->isEnabled()) observer->postUpdateObserver(dt);
    }
    _pools.forEachCarrier([&](const PSParticle3D& carrier) {
        if (carrier.carriedTechnique) carrier.carriedTechnique->postUpdator(dt);
    });
}

void PSTechnique::processParticles(PSParticlePools::Pool& pool, Step& step) {
    // Those born on the way don't expire before the next step, or each could make room for another without end.
    const size_t bornBefore = pool.getActiveDataList().size();
    size_t seen = 0;
    for (PSParticle3D* particle = pool.getFirst(); particle; particle = pool.getNext()) {
        if (seen++ < bornBefore && step.dt > particle->timeToLive) {
            initParticleForExpiration(*particle, step.dt);
            pool.lockLatestData();
        } else {
            processLiveParticle(*particle, step);
        }
        for (const auto& observer : _observers) {
            if (observer->isEnabled()) observer->updateObserver(*particle, step.dt, step.first);
        }
        particle->eventFlags &= PEF_EXPIRED;
        particle->timeToLive -= step.dt;
        step.first = false;
    }
}

void PSTechnique::processLiveParticle(PSParticle3D& particle, Step& step) {
    particle.process(step.dt);
    const bool first = std::exchange(step.firstAlive, false);
    for (const auto& affector : _affectors) {
        if (affector->enabled) affector->processParticle(particle, step.dt, first);
    }
    if (particle.particleType != PT_VISUAL && enabled) {
        placeCarried(particle);
        if (particle.carriedEmitter) emitParticles(*particle.carriedEmitter, step.dt);
        if (particle.carriedTechnique) particle.carriedTechnique->forceUpdate(step.dt);
    }
    processMotion(particle, step);
    if (_render) _render->updateRender(particle, step.dt);
}

void PSTechnique::processMotion(PSParticle3D& particle, const Step& step) const {
    if (particle.freezed || particle.eventFlags & PEF_EMITTED) return;
    if (maxVelocity && particle.calculateVelocity() > *maxVelocity) {
        particle.direction = particle.direction.getNormalized() * *maxVelocity;
    }
    particle.position += scaled(particle.direction, step.stride);
}

}  // namespace engine
