#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "skeleton/runtime/Atlas.h"

namespace engine::spine {

/// Red, green, blue and alpha, from 0 to 1.
using Tint = std::array<float, 4>;
inline constexpr Tint untinted = {1, 1, 1, 1};

/// The shape of a mesh or a bounding box.
struct Geometry {
    struct Weight {
        size_t bone;
        float share;
    };

    std::vector<Vec2> uvs;  // Of each vertex: fractions of the upright, untrimmed picture, v downwards.
    std::vector<uint16_t> triangles;
    /// Without weights a point for each vertex, in the space of the slot's bone; else one for each weight, in the space
    /// of the weight's bone.
    std::vector<Vec2> points;
    std::vector<Weight> weights;
    std::vector<size_t> weightCounts;  // Of each vertex; empty without weights.
};

/// What a slot can show.
struct Attachment {
    enum class Type { REGION, BOUNDING_BOX, MESH, PATH };

    Type type = Type::REGION;
    size_t index = 0;  // Among all attachments of its skeleton.
    std::string name;
    std::string path;                     // The name of its picture.
    const AtlasRegion* region = nullptr;  // In the atlas it was read with; null for the types without a picture.
    Tint color = untinted;

    // A region: its untrimmed picture, stretched to the size and centred on the position.
    Vec2 position;
    Vec2 scale{1, 1};
    Size size;
    float rotation = 0;

    // A linked mesh shares the geometry of its parent, and may follow the deform timelines of that.
    std::shared_ptr<const Geometry> geometry = std::make_shared<Geometry>();
    const Attachment* deformedWith = nullptr;

    /// Where a region has a point of its picture, which is given in pixels from the centre, y upwards.
    Vec2 toBoneSpace(const Vec2& fromCenter) const;
};

}  // namespace engine::spine
