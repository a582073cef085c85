#pragma once

#include "math/Mat4.h"
#include "script/scriptResults.h"

namespace engine {

/// (translation, rotation, scale), each a tuple. What the matrix doesn't tell is zero, or no turn.
inline PyObject* transformParts(const Mat4& matrix) {
    Vec3 translation, scale;
    Quaternion rotation;
    matrix.decompose(&scale, &rotation, &translation);
    return makeTuple(toScript(translation), toScript(rotation), toScript(scale));
}

}  // namespace engine
