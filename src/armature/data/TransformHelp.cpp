#include "armature/data/TransformHelp.h"

#include <cmath>
#include <numbers>

#include "math/Mat4.h"

namespace engine::armature {

static AffineTransform matrixOf(const BaseData& node, double scaleX, double scaleY) {
    const double sinX = std::sin(double{node.skewX});
    const double cosX = std::cos(double{node.skewX});
    const bool plainTurn = node.skewX == -node.skewY;
    const double sinY = plainTurn ? -sinX : std::sin(double{node.skewY});
    const double cosY = plainTurn ? cosX : std::cos(double{node.skewY});
    return {static_cast<float>(scaleX * cosY),
            static_cast<float>(scaleX * sinY),
            static_cast<float>(scaleY * sinX),
            static_cast<float>(scaleY * cosX),
            node.x,
            node.y};
}

static AffineTransform matrixOf(const BaseData& node) {
    return matrixOf(node, node.scaleX, node.scaleY);
}

static void append(BaseData& node, const AffineTransform& transform) {
    TransformHelp::matrixToNode(AffineTransformConcat(matrixOf(node), transform), node);
}

static void add(BaseData& target, const BaseData& source, float sign) {
    target.x += sign * source.x;
    target.y += sign * source.y;
    target.skewX += sign * source.skewX;
    target.skewY += sign * source.skewY;
    target.scaleX += sign * source.scaleX;
    target.scaleY += sign * source.scaleY;
}

void TransformHelp::nodeToMatrix(const BaseData& node, AffineTransform& matrix) {
    matrix = matrixOf(node);
}

void TransformHelp::nodeToMatrix(const BaseData& node, Mat4& matrix) {
    matrix = toMat4(matrixOf(node));
}

void TransformHelp::matrixToNode(const AffineTransform& matrix, BaseData& node) {
    node.skewX = std::numbers::pi_v<float> / 2 - std::atan2(matrix.d, matrix.c);
    node.skewY = std::atan2(matrix.b, matrix.a);
    node.scaleX = std::sqrt(matrix.a * matrix.a + matrix.b * matrix.b);
    node.scaleY = std::sqrt(matrix.c * matrix.c + matrix.d * matrix.d);
    node.x = matrix.tx;
    node.y = matrix.ty;
}

void TransformHelp::matrixToNode(const Mat4& matrix, BaseData& node) {
    matrixToNode(toAffineTransform(matrix), node);
}

void TransformHelp::transformFromParent(BaseData& node, const BaseData& parent) {
    append(node, AffineTransformInvert(matrixOf(parent)));
}

void TransformHelp::transformToParent(BaseData& node, const BaseData& parent) {
    append(node, matrixOf(parent));
}

void TransformHelp::transformFromParentWithoutScale(BaseData& node, const BaseData& parent) {
    append(node, AffineTransformInvert(matrixOf(parent, 1, 1)));
}

void TransformHelp::transformToParentWithoutScale(BaseData& node, const BaseData& parent) {
    append(node, matrixOf(parent, 1, 1));
}

void TransformHelp::nodeConcat(BaseData& target, const BaseData& source) {
    add(target, source, 1);
}

void TransformHelp::nodeSub(BaseData& target, const BaseData& source) {
    add(target, source, -1);
}

}  // namespace engine::armature
