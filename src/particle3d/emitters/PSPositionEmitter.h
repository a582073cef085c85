#pragma once

#include "particle3d/emitters/PSEmitter.h"

namespace engine {

/// Particles begin at listed points: at any, or at each once in turn. The points don't turn with the system.
class PSPositionEmitter : public PSEmitter {
public:
    bool randomized = true;

    void addPosition(const Vec3& point) { _positionList.push_back(point); }
    void removeAllPositions() {
        _positionList.clear();
        _index = 0;
    }

    void notifyStart() override {
        PSEmitter::notifyStart();
        _index = 0;
    }
    bool hasRunOut() const override { return _index >= _positionList.size() || PSEmitter::hasRunOut(); }
    uint16_t calculateRequestedParticles(float dt) override {
        const uint16_t count = PSEmitter::calculateRequestedParticles(dt);
        return randomized ? count : std::min<size_t>(count, _positionList.size() - _index);
    }

protected:
    void initParticlePosition(PSParticle3D& particle) override {
        const size_t index = randomized ? static_cast<size_t>(ps::randomUnit() * _positionList.size()) : _index++;
        // A handler may ask for more than the list has.
        const Vec3 point = index < _positionList.size() ? _positionList[index] : Vec3::ZERO;
        place(particle, getDerivedPosition() + scaled(point, _emitterScale));
    }

private:
    std::vector<Vec3> _positionList;
    size_t _index = 0;
};

}  // namespace engine
