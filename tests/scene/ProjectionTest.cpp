#include "scene/Projection.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Projection, PointsInWindowAndScene) {
    struct : Projection {
        void onProjectionChanged() override { ++changes; }
        int changes = 0;
    } projection;
    projection.setProjection(Projection::PROJECTION_2D);
    EXPECT_EQ(projection.changes, 0) << "there is no window yet";

    projection.setWinSize({960, 640});
    for (const int kind : {Projection::PROJECTION_2D, Projection::PROJECTION_3D}) {
        projection.setProjection(kind);
        // The 3D eye stands so near that a point in the corner is off by less than one.
        const float tolerance = kind == Projection::PROJECTION_3D ? 1 : 0.01f;
        EXPECT_TRUE(projection.convertToGL({10, 20}).fuzzyEquals({10, 620}, tolerance)) << kind;
        EXPECT_TRUE(projection.convertToUI({10, 620}).fuzzyEquals({10, 20}, tolerance)) << kind;
    }
    EXPECT_EQ(projection.changes, 2);
    EXPECT_NEAR(projection.getZEye(), 553.35, 0.01);
}
