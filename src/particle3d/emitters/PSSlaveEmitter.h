#pragma once

#include "particle3d/PSListener.h"
#include "particle3d/behaviours/PSSlaveBehaviour.h"
#include "particle3d/emitters/PSEmitter.h"

namespace engine {

/// Emits a particle wherever and whenever another technique does.
class PSSlaveEmitter : public PSEmitter, public PSListener {
public:
    std::string masterTechniqueName;
    /// Without one, every emitter of that technique counts.
    std::optional<std::string> masterEmitterName;

    void notifyStart() override {
        PSEmitter::notifyStart();
        setEnabled(false);
        // Already now: the master may take its first step before this technique does.
        listenToMaster();
    }
    void prepare() override {
        PSEmitter::prepare();
        listenToMaster();
        _enabled = false;
    }
    void unPrepare() override { listenTo(nullptr); }

    void particleEmitted(PSTechnique& master, PSParticle3D& particle) override {
        if (emitting || (masterEmitterName && particle.parentEmitter->name != *masterEmitterName)) return;
        _masterPosition = particle.position;
        _masterDirection = particle.direction;
        _masterParticle = master.watch(particle);
        technique->forceEmission(*this, 1);
        _enabled = false;
    }

protected:
    void initParticlePosition(PSParticle3D& particle) override { place(particle, _masterPosition); }
    Vec3 initParticleDirection(PSParticle3D& particle) override {
        for (const auto& behaviour : particle.behaviours) {
            if (auto* slave = dynamic_cast<PSSlaveBehaviour*>(behaviour.get()))
                slave->setMasterParticle(_masterParticle);
        }
        return _masterDirection;
    }

private:
    void listenToMaster() { listenTo(technique->findTechnique(masterTechniqueName)); }

    Vec3 _masterPosition;
    Vec3 _masterDirection;
    std::weak_ptr<const PSParticle3D> _masterParticle;
};

}  // namespace engine
