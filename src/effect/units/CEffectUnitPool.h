#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "math/Color.h"
#include "math/Mat4.h"
#include "math/Vec2.h"
#include "math/Vec3.h"
#include "math/Vec4.h"

namespace engine {

/// A slot of a pool: one particle, trail, model or nested effect.
using EffectUnit = uint16_t;
using EffectUnits = std::span<const EffectUnit>;

/// The units of one emitter, an array for each thing that is known of them. Arrays that the emitter has no use for stay
/// empty. Nothing is allocated while it plays.
struct CEffectUnitPool {
    /// The quads of a full pool can just be drawn with indices of 16 bits.
    static constexpr int maxCapacity = 16384;

    struct TexGrid {
        uint16_t delay = 0;        // ms of age before the cells play
        uint16_t accumulator = 0;  // tenths of a ms
        uint8_t frame = 0;
    };
    /// What lying along the motion needs to remember.
    struct MotionTrack {
        uint8_t updateCount = 0;
        Vec3 lastDirection;
        Vec3 lastWorldPosition;
    };

    /// With life, age, random, position and scale.
    explicit CEffectUnitPool(size_t slots);
    /// Gives each slot an element in these arrays.
    template <typename... Arrays>
    void allocate(Arrays&... arrays) {
        (arrays.assign(capacity, {}), ...);
    }

    /// Makes as many units live as there is room for. They are the last of `active`.
    EffectUnits takeNewUnits(size_t count);
    /// For units that start over: they show nothing until an action gives them a scale.
    void ResetDeadUnits(EffectUnits units);

    const size_t capacity;
    /// The live units, the oldest first.
    std::vector<EffectUnit> active;
    /// New units come from its end.
    std::vector<EffectUnit> freeList;
    /// The next point of an area of points in turn.
    size_t areaCursor = 0;

    // --- In the emitter's space. Times are ms, angles radians ---
    std::vector<uint16_t> life;
    std::vector<uint16_t> age;
    /// Drawn at birth, each from 0 to 1: the unit's place in every range.
    std::vector<Vec3> random;
    std::vector<Vec3> position;
    std::vector<Vec3> scale;
    std::vector<Vec3> velocity;
    /// A direction, and the speed along it in w.
    std::vector<Vec4> heading;
    std::vector<float> spin;
    std::vector<Vec3> rotation;
    /// Given at birth.
    std::vector<Mat4> rotationMatrix;
    std::vector<Color4B> color;
    std::vector<TexGrid> texGrid;
    std::vector<Vec2> uvOffset;
    std::vector<float> alphaCull;

    // --- In the world ---
    /// The effect's transform when the unit was born, for units that stay behind.
    std::vector<Mat4> birthTransform;
    std::vector<MotionTrack> motionTrack;
    std::vector<Vec3> worldPosition;
    std::vector<Vec3> worldSize;
    std::vector<Mat4> worldTransform;

private:
    void ResetNewUnits(EffectUnits units);
};

}  // namespace engine
