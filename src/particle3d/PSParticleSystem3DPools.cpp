#include "particle3d/PSListener.h"
#include "particle3d/PSParticleSystem3D.h"
#include "particle3d/PSTemplateMarker.h"
#include "particle3d/affectors/PSAffector.h"
#include "particle3d/emitters/PSEmitter.h"
#include "particle3d/renderers/PSRender.h"
#include "particle3d/script/PSManager.h"

namespace engine {

/// Quotas multiply where what is carried carries in its turn. This many copies are made for a technique in all.
static constexpr int mostCopies = 16384;
/// And the copies have records for this many visual particles between them.
static constexpr int mostCarriedRecords = 2 * ParticleSystem3D::mostParticles;

void PSParticleSystem3D::prepared() {
    if (_prepared) return;
    _prepared = true;
    _timeElapsedSinceStart = 0;
    _latestPosition = _derivedPosition;
    if (const auto* parent = getParentParticleSystem()) _settings.scaleVelocity = parent->_settings.scaleVelocity;

    int allowance = mostCopies;
    fillPools(0, allowance);
    if (_render) getRender()->prepare();
    for (const auto& emitter : _emitters) emitter->prepare();
    forEachAffector([](PSAffector& affector) { affector.prepare(); });
    notifyRescaled(_derivedScale);
}

void PSParticleSystem3D::unPrepared() {
    if (!_prepared) return;
    clearAllParticles();
    if (_render) getRender()->unPrepare();
    for (const auto& emitter : _emitters) {
        if (emitter->isEnabled()) emitter->unPrepare();
    }
    forEachAffector([](PSAffector& affector) {
        if (affector.enabled) affector.unPrepare();
    });
    _prepared = false;
}

// --- Records ---

/// Makes the copies that particles will carry. Visual particles get their records when they are first needed.
void PSParticleSystem3D::fillPools(int depth, int& allowance) {
    if (std::exchange(_poolPrepared, true)) return;
    for (const auto& emitter : _emitters) {
        if (emitter->emitsType == PT_EMITTER) addCarriedEmitters(*emitter, allowance);
        if (emitter->emitsType == PT_TECHNIQUE) addCarriedSystems(*emitter, depth, allowance);
    }
}

void PSParticleSystem3D::addCarriedEmitters(const PSEmitter& emitter, int& allowance) {
    PSEmitter* original = getEmitter(emitter.emitsName);
    if (!original) return;
    original->markedForEmission = true;
    for (uint32_t i = 0; i < _settings.emittedEmitterQuota && allowance > 0; ++i, --allowance) {
        _carriedEmitters.push_back(PSEmitterManager::getInstance().clone(*original));
        addRecord(_emittedEmitterParticlePool[original->name], PT_EMITTER).carriedEmitter =
            _carriedEmitters.back().get();
    }
}

void PSParticleSystem3D::addCarriedSystems(const PSEmitter& emitter, int depth, int& allowance) {
    const PSParticleSystem3D* original = findTechnique(emitter.emitsName);
    if (!original || !original->_markedForEmission) return;
    if (emitter.closesRing || depth >= PSTemplateMarker::deepestCarrying) return;
    for (uint32_t i = 0; i < _settings.emittedSystemQuota && allowance > 0; ++i) {
        --allowance;
        PSParticleSystem3D* copy = _carriedSystems.emplace_back(original->clone());
        copy->_carrier = this;
        copy->setCameraDepthKey(_cameraDepthKey, false);
        copy->setGlobalZOrder(_globalZOrder);
        copy->setColor(_displayedColor);
        copy->setOpacity(_displayedOpacity);
        copy->fillPools(depth + 1, allowance);
        addRecord(_emittedSystemParticlePool[emitter.emitsName], PT_TECHNIQUE).carriedSystem = copy;
    }
}

PSParticle3D& PSParticleSystem3D::addRecord(Pool& pool, PSParticleType type) {
    PSParticle3D& record = pool.addData();
    record.particleType = type;
    for (const auto& behaviour : _behaviourTemplates) {
        record.behaviours.push_back(PSBehaviourManager::getInstance().clone(*behaviour));
    }
    return record;
}

PSParticleSystem3D::Pool* PSParticleSystem3D::poolFor(const PSEmitter& emitter) {
    if (emitter.emitsType == PT_VISUAL) return &_visualPool;
    if (emitter.emitsType != PT_EMITTER && emitter.emitsType != PT_TECHNIQUE) return nullptr;
    Pools& pools = emitter.emitsType == PT_EMITTER ? _emittedEmitterParticlePool : _emittedSystemParticlePool;
    return &pools[emitter.emitsName];
}

bool PSParticleSystem3D::allowVisualRecord() {
    if (!_carrier) return true;
    PSParticleSystem3D* outermost = _carrier;
    while (outermost->_carrier) outermost = outermost->_carrier;
    if (outermost->_carriedRecords == mostCarriedRecords) return false;
    ++outermost->_carriedRecords;
    return true;
}

PSParticle3D* PSParticleSystem3D::takeRecord(Pool& pool) {
    if (&pool == &_visualPool) {
        if (pool.getActiveDataList().size() >= getParticleQuota()) return nullptr;
        if (pool.getUnActiveDataList().empty() && allowVisualRecord()) addRecord(pool, PT_VISUAL);
    }
    return pool.createData();
}

std::weak_ptr<const PSParticle3D> PSParticleSystem3D::watch(const PSParticle3D& particle) const {
    return std::shared_ptr<const PSParticle3D>(_recordsToken, &particle);
}

int PSParticleSystem3D::getAliveParticleCount() const {
    size_t count = getVisualParticles().size();
    for (const auto& [name, pool] : _emittedEmitterParticlePool) count += pool.getActiveDataList().size();
    forEachCarrier(_emittedSystemParticlePool,
                   [&](const PSParticle3D& carrier) { count += 1 + carrier.carriedSystem->getAliveParticleCount(); });
    return static_cast<int>(count);
}

void PSParticleSystem3D::clearAllParticles() {
    const auto clear = [&](Pool& pool) {
        for (PSParticle3D& particle : pool.getActiveDataList()) initParticleForExpiration(particle, 0);
        pool.lockAllData();
    };
    clear(_visualPool);
    for (auto& [name, pool] : _emittedEmitterParticlePool) clear(pool);
    for (auto& [name, pool] : _emittedSystemParticlePool) clear(pool);
}

// --- What particles carry ---

void PSParticleSystem3D::placeCarried(const PSParticle3D& carrier) {
    if (carrier.carriedEmitter) carrier.carriedEmitter->position = carrier.position;
    if (PSParticleSystem3D* system = carrier.carriedSystem) {
        system->_derivedPosition = carrier.position;
        system->_derivedOrientation = carrier.orientation;
        system->_derivedScale = _derivedScale;
    }
}

/// A copy serves one particle after the other, and begins anew with each.
void PSParticleSystem3D::startCarried(const PSParticle3D& carrier) {
    placeCarried(carrier);
    if (PSEmitter* emitter = carrier.carriedEmitter) {
        emitter->notifyRescaled(_derivedScale);
        emitter->notifyStart();
        emitter->prepare();
    }
    if (PSParticleSystem3D* system = carrier.carriedSystem) {
        system->notifyStart();
        system->prepared();
    }
}

void PSParticleSystem3D::initParticleForExpiration(PSParticle3D& particle, float dt) {
    if (particle.carriedEmitter) particle.carriedEmitter->unPrepare();
    if (PSParticleSystem3D* system = particle.carriedSystem) {
        system->_state = State::STOP;
        system->unPrepared();
    }
    particle.initForExpiration(dt);
    for (size_t i = 0; i < _listeners.size(); ++i) _listeners[i]->particleExpired(*this, particle);
}

}  // namespace engine
