#include "platform/GLView.h"

#include <gtest/gtest.h>

#include "platform/WindowListener.h"
#include "renderer/gl.h"
#include "support/GLTest.h"
#include "support/PlainView.h"

using namespace engine;

namespace {

/// A view without a window, on a screen with two pixels to a point.
struct DenseView : PlainView {
    int density = 1;

    int getRetinaFactor() const override { return density; }
};

void expectRect(const Rect& rect, float x, float y, float width, float height) {
    EXPECT_FLOAT_EQ(rect.origin.x, x);
    EXPECT_FLOAT_EQ(rect.origin.y, y);
    EXPECT_FLOAT_EQ(rect.size.width, width);
    EXPECT_FLOAT_EQ(rect.size.height, height);
}

}  // namespace

class GLViewTest : public GLTest {
protected:
    DenseView view;
};

TEST_F(GLViewTest, FitsTheDesignIntoTheWindow) {
    const struct {
        ResolutionPolicy policy;
        Size frame;
        float scaleX, scaleY;
        Rect viewPort;
        Size design;
    } cases[] = {
        {ResolutionPolicy::STRETCH, {1920, 1080}, 2, 1.6875f, {0, 0, 1920, 1080}, {960, 640}},
        {ResolutionPolicy::COVER, {1920, 1080}, 2, 2, {0, -100, 1920, 1280}, {960, 640}},
        {ResolutionPolicy::CONTAIN, {1920, 1080}, 1.6875f, 1.6875f, {150, 0, 1620, 1080}, {960, 640}},
        {ResolutionPolicy::FIXED_HEIGHT, {1136, 640}, 1, 1, {0, 0, 1136, 640}, {1136, 640}},
        {ResolutionPolicy::FIXED_WIDTH, {960, 320}, 1, 1, {0, 0, 960, 320}, {960, 320}},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(static_cast<int>(expected.policy));
        view.setFrameSize(expected.frame.width, expected.frame.height);
        view.setDesignResolutionSize(960, 640, expected.policy);
        EXPECT_FLOAT_EQ(view.getScaleX(), expected.scaleX);
        EXPECT_FLOAT_EQ(view.getScaleY(), expected.scaleY);
        const Rect& rect = expected.viewPort;
        expectRect(view.getViewPortRect(), rect.origin.x, rect.origin.y, rect.size.width, rect.size.height);
        expectRect({{}, view.getDesignResolutionSize()}, 0, 0, expected.design.width, expected.design.height);
        expectRect({{}, view.getRequestedDesignResolutionSize()}, 0, 0, 960, 640);
    }
}

TEST_F(GLViewTest, CoveringCutsTheVisiblePartDown) {
    view.setFrameSize(1920, 1080);
    view.setDesignResolutionSize(960, 640, ResolutionPolicy::COVER);
    expectRect(view.getVisibleRect(), 0, 50, 960, 540);
    view.setDesignResolutionSize(960, 640, ResolutionPolicy::CONTAIN);
    expectRect(view.getVisibleRect(), 0, 0, 960, 640);
    view.setDesignResolutionSize(0, 600, ResolutionPolicy::COVER);
    expectRect(view.getVisibleRect(), 0, 0, 960, 640);
}

TEST_F(GLViewTest, ANewFrameSizeIsTheDesignSizeUnlessKept) {
    view.setFrameSize(800, 600);
    expectRect({{}, view.getDesignResolutionSize()}, 0, 0, 800, 600);
    view.setKeepDesignSize(true);
    view.setFrameSize(400, 300);
    expectRect({{}, view.getDesignResolutionSize()}, 0, 0, 800, 600);
}

TEST_F(GLViewTest, ClipsInPixelsAndAnswersInDesignUnits) {
    struct : WindowListener {
        Rect viewport;
        void onDefaultViewportChanged(float left, float bottom, float width, float height) override {
            viewport = {left, bottom, width, height};
        }
    } listener;
    setWindowListener(&listener);
    view.density = 2;
    view.setFrameSize(200, 150);
    view.setDesignResolutionSize(100, 100, ResolutionPolicy::CONTAIN);  // 1.5 times, 25 points from the left
    view.setScissorInPoints(10, 20, 40, 60);
    view.setViewPortInPoints(10, 20, 40, 60);
    setWindowListener(nullptr);

    GLint box[4];
    glGetIntegerv(GL_SCISSOR_BOX, box);
    expectRect(Rect(box[0], box[1], box[2], box[3]), 80, 60, 120, 180);
    expectRect(listener.viewport, 80, 60, 120, 180);
    expectRect(view.getScissorRect(), 10, 20, 40, 60);
}
