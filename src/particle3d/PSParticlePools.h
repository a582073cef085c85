#pragma once

#include <map>

#include "particle3d/PSParticle3D.h"
#include "particle3d/ParticlePool.h"

namespace engine {

/// The records of a technique's particles, those that are seen and those that carry something. Carriers are made in
/// advance, with the copies of emitters and techniques that they carry; the others as they are needed.
class PSParticlePools {
public:
    using Pool = ParticlePool<PSParticle3D>;

    explicit PSParticlePools(PSTechnique& technique);
    /// Of a technique that a particle of the others will carry.
    PSParticlePools(PSTechnique& technique, const PSParticlePools& carriers);
    ~PSParticlePools();

    /// Makes the carriers, once.
    void fill();
    /// For what the emitter emits; null when all are in use.
    PSParticle3D* take(const PSEmitter& emitter);

    /// With those of the techniques that are carried.
    int getActiveCount() const;
    const Pool::Records& getVisualParticles() const { return _visual.getActiveDataList(); }

    Pool& getVisualPool() { return _visual; }
    template <typename Function>
    void forEachCarrierPool(Function function) {
        for (auto& [carried, pool] : _carriers) function(pool);
    }
    /// Over those in use.
    template <typename Function>
    void forEachCarrier(Function function) const {
        for (const auto& [carried, pool] : _carriers) {
            for (const PSParticle3D& carrier : pool.getActiveDataList()) function(carrier);
        }
    }

private:
    /// Quotas multiply where what is carried carries in its turn. All copies below one technique share this.
    struct Allowance {
        int copies = 16384;
        int visualRecords = 2 * 65536;
    };

    void addCarriedEmitters(const PSEmitter& emitter);
    void addCarriedTechniques(const PSEmitter& emitter);
    PSParticle3D& addRecord(Pool& pool, PSParticleType type);
    bool mayAddVisualRecord();

    PSTechnique& _technique;
    Pool _visual;
    /// By the type and the name of what they carry.
    std::map<std::pair<PSParticleType, std::string>, Pool> _carriers;
    std::vector<std::unique_ptr<PSEmitter>> _carriedEmitters;
    std::vector<std::unique_ptr<PSTechnique>> _carriedTechniques;
    bool _isFilled = false;
    std::shared_ptr<Allowance> _allowance;
    /// How many techniques carry this one, each the next.
    int _depth = 0;
};

}  // namespace engine
