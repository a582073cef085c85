#pragma once

#include <array>
#include <string>
#include <vector>

#include "math/Vec2.h"

namespace engine::spine {

class Skeleton;
struct Attachment;

/// How one thing of a skeleton changes over time. It does nothing before its first key and holds its last.
struct Timeline {
    enum class Kind { ROTATE, TRANSLATE, SCALE, SHEAR, COLOR, IK, TRANSFORM, ATTACHMENT, DEFORM, DRAW_ORDER };
    using Values = std::array<float, 4>;

    struct Key {
        static constexpr int linear = -1, stepped = -2;

        float time = 0;
        /// The angle; x and y; the colour; mix and bend direction; or the four mixes.
        Values values = {};
        int curve = linear;  // The way to the next key; from 0 on it is one of `beziers`.
    };
    /// The ends of ten straight pieces.
    using Bezier = std::array<Vec2, 10>;
    /// What is added to a stretch of the mesh's numbers, of which a point has two.
    struct Deform {
        size_t start = 0;
        std::vector<float> offsets;
    };
    /// A slot that isn't drawn in its turn. The others keep their order in the places that are left.
    struct Move {
        size_t slot;
        size_t place;
    };

    Kind kind = Kind::ROTATE;
    size_t target = 0;  // The bone, slot or constraint.
    std::vector<Key> keys = {};
    std::vector<Bezier> beziers = {};

    // The last three kinds have an item for each key in one of these.
    std::vector<std::string> attachmentNames = {};  // Empty for none.
    std::vector<Deform> deforms = {};
    std::vector<std::vector<Move>> moves = {};  // In the order of the slots.
    const Attachment* mesh = nullptr;

    /// Leaves the last key so far on a curve from (0, 0) to (1, 1) with these control points.
    void addBezier(const Vec2& first, const Vec2& second);
    /// Moves its values towards those at the time: all the way with a weight of 1. It must have a key.
    void apply(Skeleton& skeleton, float time, float weight) const;
};

}  // namespace engine::spine
