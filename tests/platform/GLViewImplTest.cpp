#include "platform/glfw/GLViewImpl.h"

#include <GLFW/glfw3.h>
#include <gtest/gtest.h>

#include <chrono>
#include <functional>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/RefPtr.h"
#include "base/Scheduler.h"
#include "platform/WindowListener.h"
#include "support/GLTest.h"
#include "support/VirtualDisplay.h"

using namespace engine;

namespace {

struct Listener : WindowListener {
    std::vector<KeyCode> keys;
    int resizes = 0;
    void onKey(KeyCode key, bool) override { keys.push_back(key); }
    void onWindowResized() override { ++resizes; }
};

class GLViewImplTest : public GLTest {
protected:
    void SetUp() override {
        setWindowListener(&listener);
        view = GLViewImpl::createWithRect("view", {0, 0, 300, 200}, true, 1);
        ASSERT_TRUE(view);
        window = glfwGetCurrentContext();
    }
    void TearDown() override {
        view = nullptr;
        Scheduler::getMain()->update(0);
        PoolManager::getInstance()->getCurrentPool()->clear();
        DeleteQueue::getInstance().flush();
        setWindowListener(nullptr);
        SetUpTestSuite();
    }
    /// The X server answers when it likes.
    bool pollUntil(const std::function<bool()>& reached) {
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!reached() && std::chrono::steady_clock::now() < deadline) view->pollEvents();
        return reached();
    }
    Size windowSize() const {
        int width = 0;
        int height = 0;
        glfwGetWindowSize(window, &width, &height);
        return Size(width, height);
    }

    Listener listener;
    RefPtr<GLViewImpl> view;
    GLFWwindow* window = nullptr;
};

}  // namespace

TEST_F(GLViewImplTest, WindowFollowsFrameSizeAndZoom) {
    view->enableRetina(false);
    EXPECT_TRUE(windowSize().equals({300, 200}));
    view->setFrameSize(320, 240);
    EXPECT_TRUE(pollUntil([this] { return windowSize().equals({320, 240}); }));
    view->setFrameZoomFactor(0.5f);
    EXPECT_TRUE(pollUntil([this] { return windowSize().equals({160, 120}); }));
    EXPECT_TRUE(view->getFrameSize().equals({320, 240}));
}

TEST_F(GLViewImplTest, DesignResolutionStaysWhenThePlayerResizesTheWindow) {
    view->setDesignResolutionSize(150, 100, ResolutionPolicy::STRETCH);
    glfwSetWindowSize(window, 600, 400);
    ASSERT_TRUE(pollUntil([this] { return listener.resizes > 0; }));
    EXPECT_TRUE(view->getFrameSize().equals({600, 400}));
    EXPECT_TRUE(view->getDesignResolutionSize().equals({150, 100}));
    EXPECT_FLOAT_EQ(view->getScaleX(), 4);
    // However often the size changes within a frame, it is one notice.
    Scheduler::getMain()->update(0);
    EXPECT_EQ(listener.keys, std::vector{KeyCode::FRAMEBUFFER_CHANGED});
}

TEST_F(GLViewImplTest, FillsTheScreenAndComesBack) {
    view->setDesignResolutionSize(150, 100, ResolutionPolicy::CONTAIN);
    view->setFullscreen(-1);
    view->setFullscreen(GLViewImpl::getMonitorCount());
    EXPECT_FALSE(view->isFullscreen());
    view->setFullscreen();
    const Size screen = view->getMonitorSize();
    EXPECT_TRUE(pollUntil([&] { return view->getFrameSize().equals(screen); }));
    view->setWindowed(240, 160);
    EXPECT_FALSE(view->isFullscreen());
    EXPECT_TRUE(pollUntil([this] { return view->getFrameSize().equals({240, 160}); }));
    EXPECT_TRUE(view->getDesignResolutionSize().equals({150, 100}));
}

TEST_F(GLViewImplTest, AnEndedViewKeepsItsContext) {
    view->end();
    EXPECT_TRUE(view->windowShouldClose());
    EXPECT_FALSE(view->isOpenGLReady());
    EXPECT_EQ(glfwGetCurrentContext(), window);
}

TEST_F(GLViewImplTest, AHangingProgramHoldsNoPasteUp) {
    view->setClipboardText("copied");
    EXPECT_EQ(view->getClipboardText(), "copied");
    view->setClipboardText(std::string(20 << 20, 'x'));
    EXPECT_EQ(view->getClipboardText(), "copied");

    auto hanging = VirtualDisplay("").takeClipboardAndHang();
    EXPECT_EQ(view->getClipboardText(), "");
    hanging.reset();
    EXPECT_EQ(view->getClipboardText(), "");
}
