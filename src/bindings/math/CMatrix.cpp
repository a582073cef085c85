#include "base/RefPtr.h"
#include "bindings/math/transformParts.h"
#include "math/Matrix.h"
#include "script/ScriptType.h"

namespace engine {

static Vec3 transformPoint(Matrix& matrix, Vec3 point) {
    matrix.value.transformPoint(&point);
    return point;
}

static Vec3 transformVector(Matrix& matrix, Vec3 vector) {
    matrix.value.transformVector(&vector);
    return vector;
}

static constexpr ScriptMethod matrixMethods[] = {
    method<"Matrix", "SetValue", [](Matrix& matrix, const Grouped<Mat4>& value) { matrix.value = value; }>(
        "SetValue(numbers)"),
    method<"Matrix", "GetValue", [](Matrix& matrix) { return matrix.value; }>("GetValue"),
    method<"Matrix", "TransformPoint", transformPoint>("TransformPoint(x, y, z)"),
    method<"Matrix", "TransformVector", transformVector>("TransformVector(x, y, z)"),
    method<"Matrix", "Multiply", [](Matrix& matrix, Matrix& other) { return matrix.value * other.value; }>(
        "Multiply(matrix)"),
    method<"Matrix", "GetInversed", [](Matrix& matrix) { return matrix.value.getInversed(); }>("GetInversed"),
    method<"Matrix", "Decompose", [](Matrix& matrix) { return transformParts(matrix.value); }>("Decompose"),
};

extern ScriptType cMatrix;
ScriptType cMatrix{
    .name = "CMatrix",
    .wraps = &scriptTypeOf<Matrix>,
    .methods = matrixMethods,
    .creator = creator<[] { return RefPtr<Matrix>::adopt(new Matrix); }>(),
};

}  // namespace engine
