#include "math/Ray.h"

#include <gtest/gtest.h>

#include "math/AABB.h"
#include "math/Mat4.h"
#include "math/OBB.h"
#include "math/Plane.h"

using namespace engine;

namespace {

const AABB cube({-1, -1, -1}, {1, 1, 1});

}  // namespace

TEST(AABB, HoldsWhatItTouches) {
    const AABB box({0, 0, 0}, {1, 1, 1});
    EXPECT_TRUE(box.intersects({{1, 0, 0}, {2, 1, 1}}));
    EXPECT_FALSE(box.intersects({{1.1f, 0, 0}, {2, 1, 1}}));
    EXPECT_TRUE(box.containPoint({1, 1, 1}));
    EXPECT_FALSE(box.containPoint({1, 1, 1.1f}));
}

TEST(AABB, FitsItsPointsAndItsTransform) {
    AABB box;
    EXPECT_TRUE(box.isEmpty());
    const Vec3 points[] = {{1, 5, 0}, {-1, 2, 3}};
    box.updateMinMax(points, 2);
    EXPECT_EQ(box.min, Vec3(-1, 2, 0));
    EXPECT_EQ(box.max, Vec3(1, 5, 3));

    // A quarter turn about z, and 10 up.
    box.transform({0, -1, 0, 0, 1, 0, 0, 0, 0, 0, 1, 10, 0, 0, 0, 1});
    EXPECT_EQ(box.min, Vec3(-5, -1, 10));
    EXPECT_EQ(box.max, Vec3(-2, 1, 13));
    box.merge(cube);
    EXPECT_EQ(box.min, Vec3(-5, -1, -1));
    EXPECT_EQ(box.max, Vec3(1, 1, 13));
}

TEST(Plane, KnowsItsSides) {
    const Plane byPoints({0, 0, 0}, {1, 0, 0}, {1, 1, 0});
    EXPECT_EQ(byPoints.getNormal(), Vec3(0, 0, 1));
    EXPECT_EQ(byPoints.getSide({0, 0, -1}), PointSide::BEHIND_PLANE);
    EXPECT_EQ(byPoints.getSide({5, 5, 0}), PointSide::IN_PLANE);

    const Plane byDistance({0, 0, 2}, 4);
    EXPECT_EQ(byDistance.getNormal(), Vec3(0, 0, 1));
    EXPECT_EQ(byDistance.dist2Plane({0, 0, 5}), 3);
    EXPECT_EQ(Plane({0, 3, 0}, Vec3(7, 2, 7)).getDist(), 2);
}

TEST(Ray, HitsBoxes) {
    struct Case {
        const char* what;
        Vec3 origin, direction;
        bool hit;
        float distance;
        // In raw directions, through the faces it enters by.
        float entry;
    };
    const Case cases[] = {
        {"from the front", {0, 0, -5}, {0, 0, 2}, true, 4, 2},
        {"from the right", {5, 0.5f, 0}, {-1, 0, 0}, true, 4, 4},
        {"slanting", {-3, 0, 0}, {2, 0.5f, 0}, true, std::sqrt(4.25f), 1},
        {"away from it", {0, 0, -5}, {0, 0, -1}, false, 0, Ray::NO_HIT},
        {"past it", {0, 2, -5}, {0, 0, 1}, false, 0, Ray::NO_HIT},
        {"along a face", {1, 0, -5}, {0, 0, 1}, true, 4, Ray::NO_HIT},
        {"from inside", {0, 0, 0}, {0, 0, 1}, true, -1, Ray::NO_HIT},
        {"without a direction", {0, 0, -5}, {0, 0, 0}, false, 0, Ray::NO_HIT},
    };
    for (const auto& [what, origin, direction, hit, expectedDistance, entry] : cases) {
        SCOPED_TRACE(what);
        const Ray ray(origin, direction);
        float distance = -1;
        EXPECT_EQ(ray.intersects(cube, &distance), hit);
        EXPECT_FLOAT_EQ(distance, expectedDistance);
        Vec3 point;
        EXPECT_FLOAT_EQ(ray.intersectsAABB(cube, &point, 100), entry);
    }

    const Ray ray(Vec3(0, 0, -5), Vec3(0, 0, 1));
    Vec3 point;
    EXPECT_EQ(ray.intersectsAABB(cube, &point, 4), Ray::NO_HIT);
    EXPECT_EQ(point, Vec3(0, 0, -1));
}

TEST(Ray, HitsABoxInItsOwnFrame) {
    // A cube on its edge: its corner reaches out to the square root of 2.
    OBB box(cube);
    const float half = std::sqrt(0.5f);
    box.center = {10, 0, 0};
    box.xAxis = {half, half, 0};
    box.yAxis = {-half, half, 0};
    float distance = 0;
    EXPECT_TRUE(Ray(Vec3(0, 0.25f, 0), Vec3(1, 0, 0)).intersects(box, &distance));
    EXPECT_NEAR(distance, 10.25f - std::sqrt(2.0f), 1e-4f);
    EXPECT_TRUE(Ray(Vec3(10, 5, 0), Vec3(0, -1, 0)).intersects(box));
    EXPECT_FALSE(Ray(Vec3(8.9f, 5, 0), Vec3(0, -1, 0)).intersects(OBB(AABB({9, -1, -1}, {11, 1, 1}))));
    EXPECT_TRUE(Ray(Vec3(8.9f, 5, 0), Vec3(0, -1, 0)).intersects(box));
}

TEST(Ray, MeetsAPlane) {
    const Plane plane({0, 0, 1}, 2);
    const Ray ray(Vec3(1, 1, 5), Vec3(0, 0, -3));
    EXPECT_EQ(ray.dist(plane), 3);
    EXPECT_EQ(ray.intersects(plane), Vec3(1, 1, 2));
    EXPECT_EQ(Ray(Vec3(1, 1, 5), Vec3(1, 0, 0)).intersects(plane), Vec3(1, 1, 5));
}

TEST(Ray, HitsTrianglesAndQuads) {
    const Vec3 A(0, 0, 0), B(1, 0, 0), C(0, 1, 0);
    struct Case {
        float x, y, direction;
        float triangle, quad;
    };
    const Case cases[] = {
        {0.2f, 0.2f, -2, 0.5f, 0.5f},         {0.2f, 0.2f, 2, Ray::NO_HIT, Ray::NO_HIT},
        {-0.5f, 0.6f, -2, Ray::NO_HIT, 0.5f}, {0.8f, 0.8f, -2, Ray::NO_HIT, Ray::NO_HIT},
        {0, 0, -2, 0.5f, Ray::NO_HIT},
    };
    for (const auto& [x, y, direction, triangle, quad] : cases) {
        SCOPED_TRACE(testing::Message() << x << ' ' << y << ' ' << direction);
        const Ray single(Vec3(x, y, 1), Vec3(0, 0, direction));
        const Ray precise(Vec3D(x, y, 1), Vec3D(0, 0, direction));
        Vec3 point;
        EXPECT_FLOAT_EQ(single.intersectsTriangle(A, B, C, &point, false), triangle);
        EXPECT_FLOAT_EQ(single.intersectsTriangle(A, B, C, &point, true), quad);
        EXPECT_FLOAT_EQ(precise.intersectsTriangleD(A, B, C, &point, false), triangle);
        EXPECT_FLOAT_EQ(precise.intersectsTriangleD(A, B, C, &point, true), quad);
    }

    Vec3 point;
    // Only the precise ray ends where its direction does.
    EXPECT_EQ(Ray(Vec3(0.2f, 0.2f, 1), Vec3(0, 0, -0.5f)).intersectsTriangle(A, B, C, &point), 2);
    EXPECT_EQ(Ray(Vec3D(0.2, 0.2, 1), Vec3D(0, 0, -0.5)).intersectsTriangleD(A, B, C, &point), Ray::NO_HIT);
    // Level rays have no way along z to reckon with.
    const Ray level(Vec3D(-1, 0.25, 0.25), Vec3D(4, 0, 0));
    EXPECT_FLOAT_EQ(level.intersectsTriangleD({1, 0, 0}, {0, 1, 0}, {0, 0, 1}, &point), 0.375f);
    EXPECT_EQ(point, Vec3(0.5f, 0.25f, 0.25f));
}

TEST(Ray, MovesWithAMatrix) {
    Ray ray(Vec3(1, 0, 0), Vec3(0, 0, 2));
    Mat4 matrix;
    Mat4::createTranslation(0, 0, 3, &matrix);
    matrix.scale(4);
    ray.transform(matrix);
    EXPECT_EQ(ray.origin, Vec3(4, 0, 3));
    EXPECT_EQ(ray.direction, Vec3(0, 0, 1));
    EXPECT_EQ(ray.rawDirection, Vec3(0, 0, 8));
}
