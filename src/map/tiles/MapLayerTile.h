#pragma once

#include <string>

#include "map/tiles/KvMapLayerTarget.h"

namespace engine {

/// One picture of a layer: where it lies, and how far it is on its way to the screen.
struct MapLayerTile {
    /// On one axis, in the layer's pixels.
    struct Span {
        int centre = 0;
        int length = 0;

        int64_t low() const { return int64_t{centre} - length / 2; }
        int64_t high() const { return int64_t{centre} + length / 2; }
        bool holds(int64_t coordinate) const { return coordinate >= low() && coordinate < high(); }
    };
    enum class Status { NOT_LOADED, REQUESTED, ATTACHED };
    /// The visibility of a tile in view: above that of all others.
    static constexpr int inView = 1 << 28;

    std::string name;
    Span horizontal;
    Span vertical;  // y counts upwards,
    int row = 0;    // and rows downwards.
    int column = 0;
    int z = 0;

    /// Outside the view: how many pixels of its neighbour are inside, on the axis where that is least.
    int visibility = 0;
    Status status = Status::NOT_LOADED;
    RefPtr<KvMapLayerTarget> target;  // While it is attached.
};

}  // namespace engine
