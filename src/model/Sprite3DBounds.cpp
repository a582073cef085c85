#include <algorithm>

#include "math/Ray.h"
#include "model/Sprite3D.h"
#include "model/nodeIn3D.h"

// The room that a model takes: boxes, the camera's view, and rays.

namespace engine {

/// A box that is empty has bounds of its own, which must not count.
static void grow(AABB& box, const AABB& other) {
    if (other.isEmpty()) return;
    box.isEmpty() ? void(box = other) : box.merge(other);
}

static AABB transformed(const AABB& box, const Mat4& matrix) {
    if (box.isEmpty()) return box;
    Vec3 corners[8];
    box.getCorners(corners);
    for (Vec3& corner : corners) matrix.transformPoint(&corner);
    AABB result(corners[0], corners[0]);
    result.updateMinMax(corners, std::size(corners));
    return result;
}

// --- Boxes ---

void Sprite3D::updateBox() {
    _box.reset();
    for (const Mesh* mesh : _meshes) grow(_box, mesh->getAABB());
}

AABB Sprite3D::getAABB() const {
    return transformed(getLocalAABB(), getNodeToWorldTransform());
}

namespace {

struct BoxSearch {
    const Sprite3D::Names& included;
    const Sprite3D::Names& excluded;
    AABB box;

    static bool names(const Sprite3D::Names& list, const std::string& name) {
        return std::ranges::find(list, name) != list.end();
    }

    /// What is said of a node holds for all below it.
    void addNode(const Node& node, bool isIncluded) {
        if (names(excluded, node.getName())) return;
        isIncluded |= names(included, node.getName());
        if (const auto* model = dynamic_cast<const Sprite3D*>(&node)) addModel(*model, isIncluded);
        for (const Node* child : node.getChildren()) addNode(*child, isIncluded);
    }

    void addModel(const Sprite3D& model, bool isIncluded) {
        const auto counts = [&](const Mesh* mesh) {
            return (isIncluded || names(included, mesh->getName())) && !names(excluded, mesh->getName());
        };
        // Only a whole model has its custom box.
        if (isIncluded && std::ranges::all_of(model.getMeshes(), counts)) return grow(box, model.getAABB());
        for (const Mesh* mesh : model.getMeshes()) {
            if (counts(mesh)) grow(box, transformed(mesh->getAABB(), model.getNodeToWorldTransform()));
        }
    }
};

}  // namespace

AABB Sprite3D::getAABB(const Names& included, const Names& excluded) const {
    BoxSearch search{included, excluded, {}};
    search.addNode(*this, included.empty());
    return search.box;
}

// --- The camera's view ---

void Sprite3D::enableCheckAABBVisible(bool enabled, bool withChildren) {
    _boxCheck = {enabled, enabled && withChildren};
}

void Sprite3D::enableCheckBoundingSphereVisible(bool enabled, bool withChildren, float radius) {
    _sphereCheck = {enabled, enabled && withChildren};
    _sphereRadius = radius;
}

bool Sprite3D::isInView(Camera& camera) const {
    const AABB& box = getLocalAABB();
    if (box.isEmpty()) return true;
    if (_sphereCheck.enabled) {
        Vec3 center = box.getCenter();
        const float radius = _sphereRadius < 0 ? center.distance(box.max) : _sphereRadius;
        _modelViewTransform.transformPoint(&center);
        if (!camera.isSphereVisibleInFrustum(center, radius * largestScale(_modelViewTransform))) return false;
    }
    return !_boxCheck.enabled || camera.isVisibleInFrustum(transformed(box, _modelViewTransform));
}

/// Settles whether the model is drawn, and gives the flags for what hangs on it.
uint32_t Sprite3D::checkView(uint32_t flags) {
    if (flags & (FLAGS_INSIDE_VIEW | FLAGS_OUTSIDE_VIEW)) {
        _inView = flags & FLAGS_INSIDE_VIEW;
        return flags;
    }
    Camera* camera = Camera::getVisitingCamera();
    _inView = !camera || isInView(*camera);
    if (!_boxCheck.withChildren && !_sphereCheck.withChildren) return flags;
    return flags | (_inView ? FLAGS_INSIDE_VIEW : FLAGS_OUTSIDE_VIEW);
}

// --- Rays ---

float Sprite3D::intersectMeshes(const Ray& ray, const Mat4& world, Vec3& hit) const {
    float nearest = Ray::NO_HIT;
    for (const Mesh* mesh : _meshes) {
        AABB box = transformed(mesh->getAABB(), world);
        // A flat mesh has a box without thickness, which rounding could miss.
        const float margin = box.min.distance(box.max) * 1e-3f;
        box.set(box.min - Vec3(margin, margin, margin), box.max + Vec3(margin, margin, margin));
        if (!mesh->isVisible() || !ray.intersects(box)) continue;

        std::vector<Vec3> points = mesh->placeAtRest();
        for (Vec3& point : points) world.transformPoint(&point);
        const std::vector<uint32_t>& indices = mesh->getMeshData().indices;
        for (size_t i = 0; i < indices.size(); i += 3) {
            Vec3 point;
            const float distance =
                ray.intersectsTriangle(points[indices[i]], points[indices[i + 1]], points[indices[i + 2]], &point);
            if (distance >= nearest) continue;
            nearest = distance;
            hit = point;
        }
    }
    return nearest;
}

float Sprite3D::checkIntersectWithRayRecursive(const Ray& ray, const Mat4& parentWorld, Vec3& hit, bool recursive,
                                               bool returnIfFound, float best, const Vec3&, const Vec3&, const Vec3&,
                                               const Vec3&) {
    Vec3 ownHit;
    const float own = intersectMeshes(ray, parentWorld * getNodeToParentTransform(), ownHit);
    const bool isOnSegment = own <= 1;
    const bool searchesChildren = recursive && !(returnIfFound && isOnSegment);
    // With no rectangle of its own, that is a search of the children alone.
    const float others = Node::checkIntersectWithRayRecursive(ray, parentWorld, hit, searchesChildren, returnIfFound,
                                                              best, {}, {}, {}, {});
    if (!isOnSegment || others < own) return others;
    hit = ownHit;
    return own;
}

}  // namespace engine
