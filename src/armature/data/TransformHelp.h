#pragma once

#include "armature/data/BaseData.h"
#include "math/AffineTransform.h"

namespace engine::armature {

/// Between transform records and matrices. Only position, skews and scales are read and written. Any thread may call.
class TransformHelp {
public:
    static void nodeToMatrix(const BaseData& node, AffineTransform& matrix);
    static void nodeToMatrix(const BaseData& node, Mat4& matrix);
    static void matrixToNode(const AffineTransform& matrix, BaseData& node);
    static void matrixToNode(const Mat4& matrix, BaseData& node);

    /// From the space that the parent is in into the parent's own.
    static void transformFromParent(BaseData& node, const BaseData& parent);
    static void transformToParent(BaseData& node, const BaseData& parent);
    static void transformFromParentWithoutScale(BaseData& node, const BaseData& parent);
    static void transformToParentWithoutScale(BaseData& node, const BaseData& parent);

    // Field by field, the scales too.
    static void nodeConcat(BaseData& target, const BaseData& source);
    static void nodeSub(BaseData& target, const BaseData& source);
};

}  // namespace engine::armature
