#include "base/log.h"
#include "bindings/math/transformParts.h"
#include "bindings/modules/modules.h"
#include "math/AABB.h"
#include "math/Matrix.h"
#include "math/Ray.h"
#include "scene/Node.h"
#include "script/ScriptModule.h"
#include "script/ScriptType.h"

// Vectors, transforms and hit tests for scripts. Points, turns and matrices come and go as tuples. None, or a node that
// is gone, counts as no node.

namespace engine {

extern ScriptType cMatrix;

template <>
struct ScriptValueParts<Vec3D> : PartsInOrder<Vec3D, double, 3> {};
template <>
struct ScriptValueParts<AABB> {
    using Part = float;
    static constexpr int count = 6;
    static AABB join(const std::array<float, 6>& p) { return {{p[0], p[1], p[2]}, {p[3], p[4], p[5]}}; }
};

static Mat4 worldTransform(Node* node) {
    return node ? node->getNodeToWorldTransform() : Mat4::IDENTITY;
}

static Vec3 toNodeSpace(Node* node, Vec3 vector) {
    if (node) node->getWorldToNodeTransform().transformVector(&vector);
    return vector;
}

static Vec3 toWorldSpace(Node* node, Vec3 vector) {
    if (node) node->getNodeToWorldTransform().transformVector(&vector);
    return vector;
}

static Vec3 cross(Grouped<Vec3> a, Grouped<Vec3> b) {
    Vec3 result;
    Vec3::cross(a, b, &result);
    return result;
}

template <void (Mat4::*GetAxis)(Vec3*) const>
static Vec3 worldAxis(Node* node) {
    Vec3 axis(0, 0, 1);
    if (node) (node->getNodeToWorldTransform().*GetAxis)(&axis);
    return axis;
}

static PyObject* setNodeToParentTransform(Node* node, Matrix* matrix) {
    if (!matrix) {
        logDebugError("C_math.SetNodeToParentTransform Matrix must not be None!");
        refuseMissingObject();
        return nullptr;
    }
    if (node) node->setNodeToParentTransformByDecompose(matrix->value);
    Py_RETURN_NONE;
}

static PyObject* convertNodeToOtherNodeTransform(Node* node, Node* other) {
    if (!node || !other) return transformParts(worldTransform(node));
    return transformParts(other->getWorldToNodeTransform() * node->getNodeToWorldTransform());
}

// --- Hit tests: from one point to another, with one per cent to spare behind it ---

static PyObject* hitOrNone(float distance, const Vec3& hit) {
    if (distance <= 1.01f) return toScript(hit);
    Py_RETURN_NONE;
}

template <typename T>
static bool readPlace(PyObject* item, const char* name, T& result) {
    ArgumentCursor cursor{&item, &item + 1, nullptr};
    Grouped<T> place;
    if (!Argument<Grouped<T>>::read(cursor, place)) {
        logDebugError("C_math.IntersectRayWithTriangle %s format error!", name);
        return false;
    }
    result = place;
    return true;
}

/// In the precision of the points.
template <typename Point>
static PyObject* intersectRayWithTriangle(PyObject*, PyObject* arguments, PyObject* keywords) {
    static const char* names[] = {"", "", "", "", "", "node", "checkSymmetry", nullptr};
    PyObject* items[5];
    PyObject* nodeItem = Py_None;
    unsigned char checkSymmetry = 0;
    if (!PyArg_ParseTupleAndKeywords(arguments, keywords, "OOOOO|OB", const_cast<char**>(names), &items[0], &items[1],
                                     &items[2], &items[3], &items[4], &nodeItem, &checkSymmetry)) {
        logDebugError("C_math.IntersectRayWithTriangle params error!");
        return nullptr;
    }
    static constexpr const char* places[] = {"raySrc", "rayDst", "triP1", "triP2", "triP3"};
    Point points[5];
    for (int i = 0; i < 5; ++i) {
        if (!readPlace(items[i], places[i], points[i])) return nullptr;
    }
    Node* node = nullptr;
    ArgumentCursor cursor{&nodeItem, &nodeItem + 1, nullptr};
    if (!Argument<Node*>::read(cursor, node)) return nullptr;
    const Point zero;
    if (points[2] == zero && points[3] == zero && points[4] == zero) Py_RETURN_NONE;

    Vec3 corners[3];
    for (int i = 0; i < 3; ++i) {
        const Point& corner = points[i + 2];
        corners[i] = Vec3(static_cast<float>(corner.x), static_cast<float>(corner.y), static_cast<float>(corner.z));
        if (node) node->getNodeToWorldTransform().transformPoint(&corners[i]);
    }
    const Ray ray(points[0], points[1] - points[0]);
    constexpr auto intersects = std::is_same_v<Point, Vec3> ? &Ray::intersectsTriangle : &Ray::intersectsTriangleD;
    Vec3 hit;
    return hitOrNone((ray.*intersects)(corners[0], corners[1], corners[2], &hit, checkSymmetry != 0), hit);
}

static PyObject* intersectRayWithAABB(PyObject*, PyObject* arguments) {
    PyObject *startItem, *endItem, *boxItem;
    if (!PyArg_ParseTuple(arguments, "OOO", &startItem, &endItem, &boxItem)) {
        logDebugError("C_math.IntersectRayWithAABB params error!");
        return nullptr;
    }
    Vec3 start, end, hit;
    AABB box;
    if (!readPlace(startItem, "raySrc", start) || !readPlace(endItem, "rayDst", end) ||
        !readPlace(boxItem, "pyAABB", box)) {
        return nullptr;
    }
    const float distance = Ray(start, end - start).intersectsAABB(box, &hit, Ray::NO_HIT);
    return hitOrNone(distance, hit);
}

// --- The module ---

static constexpr ScriptMethod mathFunctions[] = {
    function<[](Node* node, Grouped<Vec3> vector) { return toNodeSpace(node, vector); }>(
        "Vec3ConvertToNodeSpace(node, vector)"),
    function<[](Node* node, Grouped<Vec3> vector) { return toWorldSpace(node, vector); }>(
        "Vec3ConvertToWorldSpace(node, vector)"),
    function<worldAxis<&Mat4::getForwardVector>>("GetNodeWorldForwardVec(node)"),
    function<worldAxis<&Mat4::getRightVector>>("GetNodeWorldRightVec(node)"),
    function<worldAxis<&Mat4::getUpVector>>("GetNodeWorldUpVec(node)"),
    function<cross>("Vec3Cross(first, second)"),
    function<[](Grouped<Vec3> a, Grouped<Vec3> b) { return Vec3::dot(a, b); }>("Vec3Dot(first, second)"),
    function<[](Vec3 vector) { return vector.getNormalized(); }>("Vec3Normalize(x, y, z)"),
    function<[](Node* node) { return node ? node->getRotationQuat() : Quaternion(); }>("GetNodeRotationQuat(node)"),
    function<[](Node* node, Quaternion rotation) {
        if (node) node->setRotationQuat(rotation);
    }>("SetNodeRotationQuat(node, x, y, z, w)"),
    function<[](Node* node) { return node ? node->getNodeToParentTransform() : Mat4::IDENTITY; }>(
        "GetNodeToParentTransform(node)"),
    function<setNodeToParentTransform>("SetNodeToParentTransform(node, matrix)"),
    function<worldTransform>("GetNodeToWorldTransform(node)"),
    function<convertNodeToOtherNodeTransform>("ConvertNodeToOtherNodeTransform(node, other)"),
    plainFunction("IntersectRayWithTriangle(start, end, corner1, corner2, corner3, node=None, checkSymmetry=0)",
                  intersectRayWithTriangle<Vec3>),
    plainFunction("IntersectRayWithTriangleD(start, end, corner1, corner2, corner3, node=None, checkSymmetry=0)",
                  intersectRayWithTriangle<Vec3D>),
    plainMethod("IntersectRayWithAABB(start, end, box)", intersectRayWithAABB, METH_VARARGS),
};

void makeMathModule() {
    PyObject* module = makeScriptModule("C_math", mathFunctions);
    if (module) cMatrix.addTo(module);
}

}  // namespace engine
