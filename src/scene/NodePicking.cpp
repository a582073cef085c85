#include "math/Ray.h"
#include "scene/Node.h"

namespace engine {

// Does a segment of the world meet a node's rectangle?

static constexpr float missed = Ray::NO_HIT;
// A segment counts one percent beyond its end.
static constexpr float reach = 1.01f;

bool Node::checkIntersectWithRay(const Vec3& start, const Vec3& end, Vec3& hit, bool recursive, bool returnIfFound,
                                 int type, const Rect& localRect) {
    const Rect rect = localRect.size.equals(Size::ZERO) ? Rect({0, 0}, _contentSize) : localRect;
    Vec3 c0, c1, c2, c3;
    if (!rect.size.equals(Size::ZERO)) {
        const float x = rect.origin.x, y = rect.origin.y, w = rect.size.width, h = rect.size.height;
        if (type == 0) {
            c0 = {x, y + h, 0}, c1 = {x, y, 0}, c2 = {x + w, y, 0}, c3 = {x + w, y + h, 0};
        } else if (type == 1) {
            c0 = {x + w * 0.5f, y + h, 0}, c1 = {x, y + h * 0.5f, 0};
            c2 = {x + w * 0.5f, y, 0}, c3 = {x + w, y + h * 0.5f, 0};
        }
    }
    hit = Vec3();
    const Ray ray(start, end - start);
    const bool hasParent = _parent && !_parent->isPendingDelete();
    const Mat4 parentWorld = hasParent ? _parent->getNodeToWorldTransform() : Mat4();
    return checkIntersectWithRayRecursive(ray, parentWorld, hit, recursive, returnIfFound, missed, c0, c1, c2, c3) <=
           reach;
}

float Node::checkIntersectWithRayRecursive(const Ray& ray, const Mat4& parentWorld, Vec3& hit, bool recursive,
                                           bool returnIfFound, float best, const Vec3& c0, const Vec3& c1,
                                           const Vec3& c2, const Vec3&) {
    const Mat4 world = parentWorld * getNodeToParentTransform();
    const Vec3 zero;
    best = missed;
    if (c0 != zero || c1 != zero || c2 != zero) {
        Vec3 corners[3];
        world.transformPoint(c0, &corners[0]);
        world.transformPoint(c1, &corners[1]);
        world.transformPoint(c2, &corners[2]);
        Vec3 point;
        const float distance = ray.intersectsTriangle(corners[0], corners[1], corners[2], &point, true);
        if (distance <= reach) {
            hit = point;
            if (returnIfFound) return distance;
            best = distance;
        }
    }
    if (!recursive) return best;
    for (Node* child : _children) {
        const Size& size = child->getContentSize();
        Vec3 point;
        const float distance =
            child->checkIntersectWithRayRecursive(ray, world, point, true, returnIfFound, best, {0, size.height, 0},
                                                  zero, {size.width, 0, 0}, {size.width, size.height, 0});
        if (distance > reach) continue;
        hit = point;
        if (returnIfFound) return distance;
        best = distance;
    }
    return best;
}

}  // namespace engine
