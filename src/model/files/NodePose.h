#pragma once

#include "math/Mat4.h"
#include "math/Quaternion.h"
#include "math/Vec3.h"

namespace engine {

/// Where a node of a model stands in its parent, in the three parts that animations move.
struct NodePose {
    Vec3 translation;
    Quaternion rotation;
    Vec3 scale{1, 1, 1};

    Mat4 getMatrix() const {
        Mat4 matrix;
        Mat4::createRotation(rotation, &matrix);
        const float* m = matrix.m;
        matrix.setColumn(0, m[0] * scale.x, m[1] * scale.x, m[2] * scale.x, 0);
        matrix.setColumn(1, m[4] * scale.y, m[5] * scale.y, m[6] * scale.y, 0);
        matrix.setColumn(2, m[8] * scale.z, m[9] * scale.z, m[10] * scale.z, 0);
        matrix.setColumn(3, translation.x, translation.y, translation.z, 1);
        return matrix;
    }

    /// Goes this share of the way to the other.
    void mix(const NodePose& other, float share) {
        translation = translation.lerp(other.translation, share);
        scale = scale.lerp(other.scale, share);
        const Quaternion from = rotation;
        Quaternion::slerp(from, other.rotation, share, &rotation);
    }
};

}  // namespace engine
