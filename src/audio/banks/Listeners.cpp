#include "audio/banks/Listeners.h"

#include <cmath>

#include "math/cross.h"

namespace engine::wwise {

Result Listeners::setPlacement(unsigned index, const Placement& placement) {
    if (index >= _listeners.size()) return UNKNOWN;
    _listeners[index].placement = {placement.position, placement.front.getNormalized(), placement.top.getNormalized()};
    return DONE;
}

Result Listeners::setSpatialization(unsigned index, bool spatialized, float decibels) {
    if (index >= _listeners.size()) return UNKNOWN;
    _listeners[index].spatialized = spatialized;
    _listeners[index].gain = std::pow(10.0f, decibels / 20);
    return DONE;
}

static Vec3 directionFrom(const Placement& listener, const Vec3& way) {
    const Vec3 right = cross(listener.top, listener.front);
    return Vec3(way.dot(right), way.dot(listener.top), way.dot(listener.front)).getNormalized();
}

Listeners::Hearing Listeners::hear(std::span<const Vec3> positions, uint32_t mask, float range) const {
    const Listener* nearest = nullptr;
    Vec3 shortestWay;
    float leastSquared = range * range;
    for (size_t index = 0; index < _listeners.size(); ++index) {
        if (!(mask >> index & 1)) continue;
        for (const Vec3& position : positions) {
            const Vec3 way = position - _listeners[index].placement.position;
            if (!(way.lengthSquared() < leastSquared)) continue;
            nearest = &_listeners[index];
            shortestWay = way;
            leastSquared = way.lengthSquared();
        }
    }
    if (!nearest) return {};
    return {nearest->gain * (1 - std::sqrt(leastSquared) / range),
            nearest->spatialized ? directionFrom(nearest->placement, shortestWay) : Vec3()};
}

}  // namespace engine::wwise
