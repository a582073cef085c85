#include "math/Mat4.h"

#include <gtest/gtest.h>

#include <numbers>
#include <random>

#include "math/Quaternion.h"

using namespace engine;

namespace {

constexpr float pi = std::numbers::pi_v<float>;

Mat4 translation(float x, float y, float z) {
    Mat4 result;
    Mat4::createTranslation(x, y, z, &result);
    return result;
}

Vec3 moved(const Mat4& matrix, const Vec3& point) {
    Vec3 result;
    matrix.transformPoint(point, &result);
    return result;
}

void expectNear(const Vec3& actual, const Vec3& expected, float tolerance = 1e-5f) {
    EXPECT_LE(actual.distance(expected), tolerance) << actual.x << ' ' << actual.y << ' ' << actual.z;
}

void expectNear(const Mat4& actual, const Mat4& expected, float tolerance = 1e-5f) {
    for (int i = 0; i < 16; ++i) EXPECT_NEAR(actual.m[i], expected.m[i], tolerance) << "element " << i;
}

}  // namespace

TEST(Mat4, KeepsColumnsThoughItIsWrittenInRows) {
    const Mat4 matrix(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16);
    const float columns[] = {1, 5, 9, 13, 2, 6, 10, 14, 3, 7, 11, 15, 4, 8, 12, 16};
    for (int i = 0; i < 16; ++i) EXPECT_EQ(matrix.m[i], columns[i]);
    EXPECT_EQ(matrix.getTransposed().m[1], 2);
}

// The sums are rounded in a fixed order, whatever instructions compute them.
TEST(Mat4, ProductsAreExactToTheLastBit) {
    std::mt19937 random(7);
    std::uniform_real_distribution<float> number(-100, 100);
    Mat4 a, b;
    for (int i = 0; i < 16; ++i) a.m[i] = number(random), b.m[i] = number(random);
    Mat4 fast;
    Mat4::fastMultiply(a, b, &fast);
    const Mat4 product = a * b;
    for (int i = 0; i < 16; ++i) {
        const float *row = a.m + i % 4, *column = b.m + i / 4 * 4;
        const float t0 = row[0] * column[0], t1 = row[4] * column[1], t2 = row[8] * column[2], t3 = row[12] * column[3];
        EXPECT_EQ(product.m[i], (t0 + t1) + (t2 + t3));
        EXPECT_EQ(fast.m[i], ((t0 + t1) + t2) + t3);
    }
    Mat4 inPlace = b;
    Mat4::multiply(a, inPlace, &inPlace);
    EXPECT_EQ(std::memcmp(inPlace.m, product.m, sizeof product.m), 0);
}

TEST(Mat4, TheRightFactorActsFirst) {
    Mat4 quarterTurn;
    Mat4::createRotationZ(pi / 2, &quarterTurn);
    expectNear(moved(quarterTurn * translation(1, 0, 0), {}), {0, 1, 0});
    expectNear(moved(translation(1, 0, 0) * quarterTurn, {}), {1, 0, 0});

    Mat4 node = quarterTurn;
    node.translate(1, 0, 0);
    expectNear(node, quarterTurn * translation(1, 0, 0));
}

TEST(Mat4, MovesPointsButNotDirections) {
    const Mat4 matrix = translation(1, 2, 3);
    EXPECT_EQ(moved(matrix, {}), Vec3(1, 2, 3));
    Vec3 direction(1, 0, 0);
    matrix.transformVector(&direction);
    EXPECT_EQ(direction, Vec3(1, 0, 0));
    Vec4 homogeneous(1, 1, 1, 2);
    matrix.transformVector(&homogeneous);
    EXPECT_EQ(homogeneous, Vec4(3, 5, 7, 2));
}

TEST(Mat4, RotationsAgree) {
    const Vec3 axes[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    const auto createAbout = {Mat4::createRotationX, Mat4::createRotationY, Mat4::createRotationZ};
    for (int i = 0; i < 3; ++i) {
        Mat4 byName, byAxis, byQuaternion;
        createAbout.begin()[i](0.7f, &byName);
        Mat4::createRotation(axes[i] * 2, 0.7f, &byAxis);
        Mat4::createRotation(Quaternion(axes[i], 0.7f), &byQuaternion);
        expectNear(byAxis, byName);
        expectNear(byQuaternion, byName);
    }
    // Too short to be stretched to a unit axis: what is left is cos(angle).
    Mat4 shortAxis, third;
    Mat4::createRotation({0, 0, 1e-7f}, pi / 3, &shortAxis);
    Mat4::createScale(0.5f, 0.5f, 0.5f, &third);
    expectNear(shortAxis, third);
}

TEST(Mat4, InvertsWhatCanBeInverted) {
    Mat4 matrix = translation(4, -5, 6);
    matrix.rotate({1, 2, 3}, 0.8f);
    matrix.scale(2, 3, -4);
    matrix.m[3] = 0.25f;
    expectNear(matrix * matrix.getInversed(), Mat4::IDENTITY);

    Mat4 flat;
    Mat4::createScale(1, 0, 1, &flat);
    const Mat4 before = flat;
    EXPECT_FALSE(flat.inverse());
    EXPECT_EQ(std::memcmp(flat.m, before.m, sizeof flat.m), 0);
}

TEST(Mat4, ComesApartIntoWhatItWasMadeOf) {
    // One rotation for each way to find the largest component of the quaternion.
    const Quaternion rotations[] = {
        {Vec3(1, 2, 3), 0.5f}, {Vec3(1, 0, 0), pi}, {Vec3(0, 1, 0), pi}, {Vec3(0, 0, 1), pi}};
    for (const Quaternion& expected : rotations) {
        Mat4 matrix = translation(1, 2, 3);
        matrix.rotate(expected);
        matrix.scale(2, 3, -4);
        Vec3 scale, position;
        Quaternion rotation;
        ASSERT_TRUE(matrix.decompose(&scale, &rotation, &position));
        expectNear(scale, {2, 3, -4});
        expectNear(position, {1, 2, 3});
        EXPECT_NEAR(std::abs(rotation.dot(expected)), 1, 1e-5f);
    }

    Mat4 flat;
    Mat4::createScale(0, 1, 1, &flat);
    Vec3 scale;
    Quaternion rotation(1, 2, 3, 4);
    EXPECT_FALSE(flat.decompose(&scale, &rotation, nullptr));
    EXPECT_EQ(scale, Vec3(0, 1, 1));
    EXPECT_EQ(rotation, Quaternion(1, 2, 3, 4));
}

TEST(Mat4, ProjectsTheFrustumToTheCube) {
    Mat4 perspective;
    Mat4::createPerspective(60, 1, 1, 3, &perspective);
    EXPECT_FLOAT_EQ(perspective.m[0], std::sqrt(3.0f));
    EXPECT_FLOAT_EQ(perspective.m[10], -2);
    EXPECT_FLOAT_EQ(perspective.m[14], -3);
    for (const float impossible : {0.0f, 180.0f, 360.0f}) {
        Mat4 untouched = translation(1, 2, 3);
        Mat4::createPerspective(impossible, 1, 1, 3, &untouched);
        EXPECT_EQ(untouched.m[12], 1) << impossible;
    }

    Mat4 orthographic;
    Mat4::createOrthographicOffCenter(0, 960, 0, 640, -1, 1, &orthographic);
    expectNear(moved(orthographic, {960, 0, 1}), {1, -1, -1});
}

TEST(Mat4, LooksAtTheTarget) {
    Mat4 view;
    Mat4::createLookAt({5, 0, 0}, {0, 0, 0}, {0, 2, 0}, &view);
    expectNear(moved(view, {5, 0, 0}), {});
    expectNear(moved(view, {0, 0, 0}), {0, 0, -5});
    expectNear(moved(view, {5, 1, 0}), {0, 1, 0});
}

TEST(Mat4, BillboardFacesTheCamera) {
    Mat4 billboard;
    Mat4::createBillboard({1, 0, 0}, {9, 0, 0}, {0, 1, 0}, &billboard);
    expectNear(moved(billboard, {0, 0, -1}), {2, 0, 0});

    Mat4::createBillboard({1, 0, 0}, {1, 0, 0}, {0, 1, 0}, &billboard);
    expectNear(billboard, translation(1, 0, 0));
    Mat4::createBillboard({1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {-1, 0, 0}, &billboard);
    expectNear(moved(billboard, {0, 0, -1}), {2, 0, 0});
}

TEST(Mat4, IdentityIsExact) {
    Mat4 matrix;
    EXPECT_TRUE(matrix.isIdentity());
    matrix.negate();
    matrix.negate();
    EXPECT_TRUE(matrix.isIdentity());
    matrix.m[1] = -0.0f;
    EXPECT_FALSE(matrix.isIdentity());
}
