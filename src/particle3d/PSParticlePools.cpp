#include "particle3d/PSParticlePools.h"

#include <utility>

#include "particle3d/PSTemplateMarker.h"
#include "particle3d/emitters/PSEmitter.h"
#include "particle3d/script/PSManager.h"

namespace engine {

PSParticlePools::PSParticlePools(PSTechnique& technique)
    : _technique(technique), _allowance(std::make_shared<Allowance>()) {}
PSParticlePools::PSParticlePools(PSTechnique& technique, const PSParticlePools& carriers)
    : _technique(technique), _allowance(carriers._allowance), _depth(carriers._depth + 1) {}
PSParticlePools::~PSParticlePools() = default;

void PSParticlePools::fill() {
    if (std::exchange(_isFilled, true)) return;
    for (const auto& emitter : _technique.getEmitters()) {
        if (emitter->emitsType == PT_EMITTER) addCarriedEmitters(*emitter);
        if (emitter->emitsType == PT_TECHNIQUE) addCarriedTechniques(*emitter);
    }
}

void PSParticlePools::addCarriedEmitters(const PSEmitter& emitter) {
    PSEmitter* original = _technique.getEmitter(emitter.emitsName);
    if (!original) return;
    original->markedForEmission = true;
    Pool& pool = _carriers[{PT_EMITTER, emitter.emitsName}];
    for (uint32_t i = 0; i < _technique.emittedEmitterQuota && _allowance->copies > 0; ++i, --_allowance->copies) {
        auto& copy = _carriedEmitters.emplace_back(PSEmitterManager::getInstance().clone(*original));
        addRecord(pool, PT_EMITTER).carriedEmitter = copy.get();
    }
}

void PSParticlePools::addCarriedTechniques(const PSEmitter& emitter) {
    const PSTechnique* original = _technique.findTechnique(emitter.emitsName);
    if (!original || !original->markedForEmission) return;
    if (emitter.closesRing || _depth >= PSTemplateMarker::deepestCarrying) return;
    Pool& pool = _carriers[{PT_TECHNIQUE, emitter.emitsName}];
    for (uint32_t i = 0; i < _technique.emittedSystemQuota && _allowance->copies > 0; ++i) {
        --_allowance->copies;
        auto& copy = _carriedTechniques.emplace_back(std::make_unique<PSTechnique>(*original, _technique));
        addRecord(pool, PT_TECHNIQUE).carriedTechnique = copy.get();
    }
}

PSParticle3D& PSParticlePools::addRecord(Pool& pool, PSParticleType type) {
    PSParticle3D& record = pool.addData();
    record.particleType = type;
    for (const auto& behaviour : _technique.getBehaviourTemplates()) {
        record.behaviours.push_back(PSBehaviourManager::getInstance().clone(*behaviour));
    }
    return record;
}

bool PSParticlePools::mayAddVisualRecord() {
    if (_depth == 0) return true;
    return _allowance->visualRecords > 0 && _allowance->visualRecords--;
}

PSParticle3D* PSParticlePools::take(const PSEmitter& emitter) {
    if (emitter.emitsType != PT_VISUAL) {
        const auto found = _carriers.find({emitter.emitsType, emitter.emitsName});
        return found == _carriers.end() ? nullptr : found->second.createData();
    }
    if (getVisualParticles().size() >= _technique.particleQuota) return nullptr;
    if (_visual.getUnActiveDataList().empty() && mayAddVisualRecord()) addRecord(_visual, PT_VISUAL);
    return _visual.createData();
}

int PSParticlePools::getActiveCount() const {
    int count = static_cast<int>(getVisualParticles().size());
    forEachCarrier([&](const PSParticle3D& carrier) {
        count += 1 + (carrier.carriedTechnique ? carrier.carriedTechnique->getAliveParticleCount() : 0);
    });
    return count;
}

}  // namespace engine
