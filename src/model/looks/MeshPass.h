#pragma once

namespace engine {

/// What a mesh is drawn for.
enum MeshPass {
    PASS_COLOR,
    PASS_CUSTOM,  // Its colours, by a script's program.
    PASS_OVERLAY,
    PASS_OUTLINE,
    PASS_BLACK,  // Its shape alone, to hide what glows behind it.
    PASS_SHADOW_MAP,
    PASS_PLANAR_SHADOW,
    MESH_PASS_COUNT,
};

}  // namespace engine
