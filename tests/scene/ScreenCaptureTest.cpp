#include "scene/screenCapture.h"

#include "base/AsyncTaskPool.h"
#include "base/Scheduler.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "support/GLTest.h"
#include "support/Picture.h"
#include "support/PlainView.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

struct ScreenCaptureTest : GLTest {
    void SetUp() override { Director::getInstance()->setOpenGLView(PlainView::ofSize(width, height)); }
    void TearDown() override {
        Director::getInstance()->setOpenGLView(nullptr);
        Director::getInstance()->reset();
        Director::getInstance()->initValues();
    }

    void capture(const std::string& name) { utils::onCaptureScreen(note, name); }
    void finish() {
        AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
        Director::getInstance()->getScheduler()->update(0);
    }

    std::string results;
    std::string lastPath;
    const utils::AfterCaptured note = [this](bool succeeded, const std::string& path) {
        results += succeeded ? "saved " : "failed ";
        lastPath = path;
    };
};

}  // namespace

TEST_F(ScreenCaptureTest, SavesTheFrameTheRightWayUp) {
    glClearColor(0, 0, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 0, 10, 20);
    glClearColor(1, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);

    const std::string path = tempFolder() + "capture.png";
    capture(path);
    capture("second.png");
    EXPECT_EQ(results, "failed ") << "one at a time";
    finish();
    EXPECT_EQ(results, "failed saved ");
    EXPECT_EQ(lastPath, path);

    const Picture picture = Picture::readPng(path);
    EXPECT_EQ(picture.width, width);
    EXPECT_EQ(picture.height, height);
    EXPECT_EQ(picture.count(0xff0000), 10 * 20);
    EXPECT_EQ(picture.at(0, height - 1), 0xff0000u);
    EXPECT_EQ(picture.at(0, 0), 0x0000ffu);
}

TEST_F(ScreenCaptureTest, WaitsForTheNextFrame) {
    Director* director = Director::getInstance();
    director->setWinSize({width, height});
    director->getRenderer()->setClearColor({0, 1, 0, 1});
    director->runWithScene(Scene::create());
    const std::string path = tempFolder() + "frame.png";
    utils::captureScreen(note, path);
    utils::captureScreen(note, path);
    finish();
    EXPECT_EQ(results, "");
    for (int i = 0; i < 2; ++i) {
        director->mainLoop();
        finish();
    }
    EXPECT_EQ(results, "saved ");
    EXPECT_EQ(Picture::readPng(path).count(0x00ff00), width * height);
}

TEST_F(ScreenCaptureTest, FailsForOtherKindsOfFiles) {
    capture(tempFolder() + "capture.bmp");
    finish();
    capture(tempFolder() + "missing/capture.png");
    finish();
    EXPECT_EQ(results, "failed failed ");
}
