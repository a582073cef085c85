#include "particle3d/PSListener.h"
#include "particle3d/PSParticleSystem3D.h"
#include "particle3d/affectors/PSAffector.h"
#include "particle3d/emitters/PSEmitter.h"
#include "particle3d/observers/PSObserver.h"
#include "particle3d/renderers/PSRender.h"

namespace engine {

/// What holds for all particles of a step.
struct PSParticleSystem3D::Walk {
    float dt;
    /// What a direction is multiplied by to give the move.
    Vec3 stride;
    /// How far particles are taken along with the node; an emitter may take its own ones along instead.
    Vec3 drift;
    /// The system that they turn along with, if any.
    const PSParticleSystem3D* turnsWith = nullptr;
    bool first = true;
    bool firstAlive = true;
};

void PSParticleSystem3D::forceUpdate(float dt) {
    updateDerivedTransform();
    if (!_emitters.empty()) calculateRotationOffset();
    prepared();
    _latestPositionDiff = _derivedPosition - std::exchange(_latestPosition, _derivedPosition);
    _latestOrientation = _derivedOrientation;

    if (!_emitters.empty()) {
        notifyRescaled(_derivedScale);
        for (const auto& emitter : _emitters) {
            if (!emitter->markedForEmission) emitParticles(*emitter, dt);
        }
        preUpdator(dt);
        updator(dt);
        postUpdator(dt);
    }
    _timeElapsedSinceStart += dt;
}

// --- The system's place ---

void PSParticleSystem3D::updateDerivedTransform() {
    if (_carrier) return;  // Its particle places it.
    const Mat4 world = getNodeToWorldTransform();
    world.decompose(&_derivedScale, nullptr, &_derivedPosition);
    _derivedOrientation = ps::rotationOf(world);
}

void PSParticleSystem3D::calculateRotationOffset() {
    const PSParticleSystem3D* parent = getParentParticleSystem();
    _rotationCentre = _carrier && parent ? parent->_derivedPosition : _derivedPosition;
    _rotationOffset = ps::product(_derivedOrientation, _latestOrientation.getInversed());
}

void PSParticleSystem3D::rotationOffset(Vec3& position) const {
    position = _rotationCentre + ps::rotated(position - _rotationCentre, _rotationOffset);
}

void PSParticleSystem3D::notifyRescaled(const Vec3& scale) {
    if (_render) _render->notifyRescaled(scale);
    for (const auto& emitter : _emitters) emitter->notifyRescaled(scale);
    forEachAffector([&](PSAffector& affector) { affector.onRescaled(scale); });
    for (const auto& observer : _observers) observer->notifyRescaled(scale);
    forEachCarrier(_emittedEmitterParticlePool,
                   [&](const PSParticle3D& carrier) { carrier.carriedEmitter->notifyRescaled(scale); });
}

// --- Emission ---

void PSParticleSystem3D::forceEmission(PSEmitter& emitter, unsigned count) {
    // A template takes no steps: its particles would stay for ever.
    const bool isTemplate = _markedForEmission && !_carrier;
    if (!isEnabled() || isTemplate || _state == State::STOP) return;
    updateDerivedTransform();
    prepared();
    executeEmitParticles(emitter, count, 0);
}

void PSParticleSystem3D::emitParticles(PSEmitter& emitter, float dt) {
    executeEmitParticles(emitter, emitter.calculateRequestedParticles(dt), dt);
}

void PSParticleSystem3D::executeEmitParticles(PSEmitter& emitter, unsigned requested, float dt) {
    if (requested == 0 || _state == State::STOP || emitter.emitting || emitter.closesRing) return;
    Pool* pool = poolFor(emitter);
    if (!pool) return;
    _hasEmitted = true;

    // They are spread along their ways, as if they had come one by one during the step.
    const Vec3 stride = _derivedScale * (_settings.scaleVelocity * dt / requested);
    emitter.emitting = true;
    for (unsigned i = 0; i < requested; ++i) {
        PSParticle3D* particle = takeRecord(*pool);
        if (!particle) break;
        initParticleForEmission(emitter, *particle);
        particle->position += scaled(particle->direction, stride) * i;
        if (particle->particleType != PT_VISUAL) startCarried(*particle);
    }
    emitter.emitting = false;
}

void PSParticleSystem3D::initParticleForEmission(PSEmitter& emitter, PSParticle3D& particle) {
    particle.initForEmission();
    emitter.initParticleForEmission(particle);
    particle.direction = ps::rotated(particle.direction, _derivedOrientation);
    forEachAffector([&](PSAffector& affector) {
        if (affector.enabled) affector.initParticle(particle);
    });
    // By index: what a listener emits may bring more listeners.
    for (size_t i = 0; i < _listeners.size(); ++i) _listeners[i]->particleEmitted(*this, particle);
}

// --- The particles ---

void PSParticleSystem3D::preUpdator(float dt) {
    for (const auto& emitter : _emitters) {
        if (!emitter->isEmitterDone()) emitter->preUpdateEmitter(dt);
    }
    forEachAffector([&](PSAffector& affector) {
        if (affector.enabled) affector.preUpdate(dt);
    });
    for (const auto& observer : _observers) {
        if (observer->isEnabled()) observer->preUpdateObserver(dt);
    }
    forEachCarrier(_emittedEmitterParticlePool, [&](auto& carrier) { carrier.carriedEmitter->preUpdateEmitter(dt); });
    forEachCarrier(_emittedSystemParticlePool, [&](auto& carrier) { carrier.carriedSystem->preUpdator(dt); });
}

void PSParticleSystem3D::postUpdator(float dt) {
    for (const auto& emitter : _emitters) {
        if (emitter->isEnabled()) emitter->postUpdateEmitter(dt);
    }
    forEachAffector([&](PSAffector& affector) {
        if (affector.enabled) affector.postUpdate(dt);
    });
    for (const auto& observer : _observers) {
        if (observer->isEnabled()) observer->postUpdateObserver(dt);
    }
    forEachCarrier(_emittedEmitterParticlePool, [&](auto& carrier) { carrier.carriedEmitter->postUpdateEmitter(dt); });
    forEachCarrier(_emittedSystemParticlePool, [&](auto& carrier) { carrier.carriedSystem->postUpdator(dt); });
}

void PSParticleSystem3D::updator(float dt) {
    Walk walk{dt, _derivedScale * (_settings.scaleVelocity * dt), {}};
    const PSParticleSystem3D* parent = getParentParticleSystem();
    if (isKeepLocal()) {
        walk.drift = _latestPositionDiff;
    } else if (parent && parent->isKeepLocal()) {
        walk.drift = parent->_latestPositionDiff;
        if (_render && !getRender()->isAutoRotate() && !parent->_rotationOffset.isIdentity()) walk.turnsWith = parent;
    }
    processParticles(_visualPool, walk);
    for (auto& [name, pool] : _emittedEmitterParticlePool) processParticles(pool, walk);
    for (auto& [name, pool] : _emittedSystemParticlePool) processParticles(pool, walk);
    if (_render) getRender()->postUpdateRender(dt);
}

void PSParticleSystem3D::processParticles(Pool& pool, Walk& walk) {
    // Those born on the way don't expire before the next step, or each could make room for another without end.
    const size_t bornBefore = pool.getActiveDataList().size();
    size_t seen = 0;
    for (PSParticle3D* particle = pool.getFirst(); particle; particle = pool.getNext()) {
        if (seen++ < bornBefore && walk.dt > particle->timeToLive) {
            initParticleForExpiration(*particle, walk.dt);
            pool.lockLatestData();
        } else {
            processLiveParticle(*particle, walk);
        }
        for (const auto& observer : _observers) {
            if (observer->isEnabled()) observer->updateObserver(*particle, walk.dt, walk.first);
        }
        particle->eventFlags &= PEF_EXPIRED;
        particle->timeToLive -= walk.dt;
        walk.first = false;
    }
}

void PSParticleSystem3D::processLiveParticle(PSParticle3D& particle, Walk& walk) {
    particle.process(walk.dt);
    for (const auto& emitter : _emitters) {
        if (emitter->isEnabled() && !emitter->markedForEmission) emitter->updateEmitter(particle, walk.dt);
    }
    const bool first = std::exchange(walk.firstAlive, false);
    forEachAffector([&](PSAffector& affector) {
        if (affector.enabled) affector.processParticle(particle, walk.dt, first);
    });
    if (particle.particleType != PT_VISUAL && isEnabled()) {
        placeCarried(particle);
        if (particle.carriedEmitter) emitParticles(*particle.carriedEmitter, walk.dt);
        if (particle.carriedSystem) particle.carriedSystem->forceUpdate(walk.dt);
    }
    particle.latestPosition = particle.position;
    if (!particle.freezed) processMotion(particle, walk);
    if (_render) getRender()->updateRender(particle, walk.dt);
}

void PSParticleSystem3D::processMotion(PSParticle3D& particle, const Walk& walk) const {
    const bool newborn = particle.eventFlags & PEF_EMITTED;
    if (!newborn && !particle.parentEmitter->makeParticleLocal(particle)) particle.position += walk.drift;
    if (walk.turnsWith) walk.turnsWith->rotationOffset(particle.position);
    if (newborn) return;

    if (_settings.maxVelocity && particle.calculateVelocity() > *_settings.maxVelocity) {
        particle.direction = particle.direction.getNormalized() * *_settings.maxVelocity;
    }
    particle.position += scaled(particle.direction, walk.stride);
}

}  // namespace engine
