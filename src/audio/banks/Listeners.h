#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "audio/banks/bankTypes.h"
#include "math/Vec3.h"

namespace engine::wwise {

/// Where something is and which way it faces.
struct Placement {
    Vec3 position;
    Vec3 front{0, 0, 1};
    Vec3 top{0, 1, 0};
};

/// The eight ears of the game, and how a placed sound reaches them.
class Listeners {
public:
    struct Hearing {
        float gain = 0;
        /// To the right, up and ahead, of length 1; zero for a sound that isn't panned.
        Vec3 direction;
    };

    Result setPlacement(unsigned index, const Placement& placement);
    Result setSpatialization(unsigned index, bool spatialized, float decibels);
    const Vec3& position(unsigned index) const { return _listeners[index].placement.position; }

    /// By the nearest pair of a position and a listener whose bit is in the mask.
    Hearing hear(std::span<const Vec3> positions, uint32_t mask, float range) const;

private:
    struct Listener {
        Placement placement;
        bool spatialized = true;
        float gain = 1;
    };

    std::array<Listener, 8> _listeners;
};

}  // namespace engine::wwise
