#include "scene/Scene.h"

#include "drawing/LayerColor.h"
#include "drawing/ParallaxNode.h"
#include "drawing/RenderTexture.h"
#include "platform/GLView.h"
#include "renderer/GraphicsCard.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/targets/FrameBuffer.h"
#include "renderer/targets/RenderTarget.h"
#include "scene/BaseLight.h"
#include "scene/Director.h"
#include "scene/SceneDrawing.h"
#include "scene/ViewportCamera.h"
#include "sprites/Sprite.h"
#include "support/GLTest.h"

using namespace engine;
using namespace engine::experimental;

namespace {

/// A scene of 16 x 16 points, whose cameras draw into a texture of as many pixels.
class SceneTest : public GLTest {
protected:
    static constexpr int size = 16;

    void SetUp() override {
        director->setWinSize({size, size});
        director->getRenderer()->initGLView();
        director->setProjection(Director::PROJECTION_2D);
        target = makeTarget();
        target->applyFBO();
        Camera::setDefaultViewport({0, 0, size, size});
        scene = Scene::create();
        director->runWithScene(scene);
        director->updateWithoutDrawing();
    }
    void TearDown() override {
        target->restoreFBO();
        director->reset();
        director->initValues();
        EXPECT_EQ(glGetError(), unsigned(GL_NO_ERROR));
    }

    static FrameBuffer* makeTarget() {
        FrameBuffer* frameBuffer = FrameBuffer::create(0, size, size);
        frameBuffer->attachRenderTarget(RenderTarget::create(size, size));
        return frameBuffer;
    }
    /// Counted from the lower left corner, as in the scene.
    static Color4B pixel(const FrameBuffer& frameBuffer, int x, int y) {
        return frameBuffer.getRenderTarget()->getTexture()->getPixel(x, size - 1 - y);
    }
    Color4B pixel(int x, int y) const { return pixel(*target, x, y); }

    Node* addSquare(const Color4B& color, float x, float y, unsigned short cameraMask = 1) {
        LayerColor* square = LayerColor::create(color, 4, 4);
        square->setPosition(x, y);
        square->setCameraMask(cameraMask);
        scene->addChild(square);
        return square;
    }
    /// Sees the scene moved to the left.
    Camera* addCamera(unsigned short flag, float x) {
        Camera* camera = Camera::create();
        camera->setCameraFlag(flag);
        camera->setPosition(x, 0);
        scene->addChild(camera);
        return camera;
    }

    Director* director = Director::getInstance();
    Renderer* renderer = director->getRenderer();
    RefPtr<FrameBuffer> target;
    RefPtr<Scene> scene;
};

}  // namespace

TEST_F(SceneTest, EachCameraDrawsWhatItSees) {
    addSquare(Color4B::RED, 0, 0);
    addSquare(Color4B::BLUE, 8, 0, 2);
    addCamera(2, 4);
    const auto expectBoth = [&](const char* how) {
        EXPECT_EQ(pixel(1, 1), Color4B::RED) << how;
        EXPECT_EQ(pixel(5, 1), Color4B::BLUE) << how;
        EXPECT_EQ(pixel(9, 1), Color4B::BLACK) << how;
    };
    renderer->clear();
    scene->render(renderer);
    expectBoth("at once");
    renderer->clear();
    scene->queueRender();
    EXPECT_EQ(pixel(1, 1), Color4B::BLACK);
    renderer->render(false);
    expectBoth("queued");

    EXPECT_TRUE(scene->renderWithCameraFlag(2));
    EXPECT_EQ(pixel(1, 1), Color4B::BLACK);
    EXPECT_EQ(pixel(5, 1), Color4B::BLUE);
    EXPECT_FALSE(scene->renderWithCameraFlag(3));
}

TEST_F(SceneTest, ACaptureWithinItsOwnCamerasPassLeavesTargetAndViewportAsTheyWere) {
    addSquare(Color4B::RED, 0, 0);
    addCamera(2, 0)->setFrameBuffer(makeTarget());
    RenderTexture* capture = RenderTexture::create(size, size, PixelFormat::RGBA8888, 0);
    capture->begin();
    scene->queueRender();
    capture->end();
    glViewport(1, 2, 3, 4);
    scene->render(renderer);

    std::array<int, 4> viewport;
    glGetIntegerv(GL_VIEWPORT, viewport.data());
    EXPECT_EQ(viewport, (std::array{1, 2, 3, 4}));
    EXPECT_EQ(pixel(1, 1), Color4B::RED);
    EXPECT_EQ(capture->getSprite()->getTexture()->getPixel(1, size - 2), Color4B::RED);
}

TEST_F(SceneTest, CamerasWithOneFlagEachSeeTheirOwnPart) {
    const RefPtr<FrameBuffer> red = makeTarget();
    red->setClearColor({1, 0, 0, 1});
    red->clearFBO(true);
    scene->addChild(Sprite::createWithTexture(red->getRenderTarget()->getTexture()));
    addCamera(1, 1000);  // Draws last, and sees nothing.
    for (int frame = 0; frame < 2; ++frame) {
        renderer->clear();
        scene->render(renderer);
        EXPECT_EQ(pixel(1, 1), Color4B::RED) << frame;
    }
}

TEST_F(SceneTest, AMovedSceneIsWhereItIsDrawn) {
    Node* square = addSquare(Color4B::RED, 0, 0);
    scene->setPosition(5, 0);
    for (int frame = 0; frame < 2; ++frame) {
        renderer->clear();
        scene->render(renderer);
        EXPECT_EQ(pixel(4, 1), Color4B::BLACK);
        EXPECT_EQ(pixel(5, 1), Color4B::RED);
        EXPECT_EQ(square->convertToWorldSpace({0, 0}).x, 5);
    }
}

TEST_F(SceneTest, KeepsItsCamerasInOrder) {
    Camera* first = scene->getDefaultCamera();
    Camera* second = addCamera(2, 0);
    Camera* third = addCamera(4, 0);
    EXPECT_EQ(scene->getCameras(), std::vector({first, second, third}));
    third->setOrder(-2);
    EXPECT_EQ(scene->getCameras(), std::vector({third, first, second}));
    scene->removeAllChildren();
    EXPECT_EQ(scene->getCameras(), std::vector({first}));
}

TEST_F(SceneTest, CamerasFollowTheWindow) {
    director->setWinSize({2 * size, size});
    director->setProjection(Director::PROJECTION_2D);
    EXPECT_NEAR(scene->getDefaultCamera()->project({size, size, 0}).x, size, 1e-3);

    struct View : GLView {
        void end() override {}
        bool isOpenGLReady() const override { return true; }
        void swapBuffers() override {}
    };
    const auto view = RefPtr<View>::adopt(new View);
    view->setFrameSize(100, 50);
    director->setOpenGLView(view);
    const RefPtr<ViewportCamera> camera = ViewportCamera::create();
    camera->setViewport({0.5f, 0, 0.5f, 1});
    int viewport[4];
    camera->apply();
    glGetIntegerv(GL_VIEWPORT, viewport);
    EXPECT_EQ(std::vector(viewport, viewport + 4), std::vector({50, 0, 50, 50}));
    camera->restore();
    director->setOpenGLView(nullptr);
}

TEST_F(SceneTest, LightsAreKnownWhileTheyAreOn) {
    struct Watcher : Node {
        void draw(Renderer*, const Mat4&, uint32_t) override {
            changed = static_cast<Scene*>(getParent())->getChangedLightMask();
        }
        uint32_t changed = 0;
    };
    const auto watcher = RefPtr<Watcher>::adopt(new Watcher);
    scene->addChild(watcher);
    const auto changes = [&] {
        scene->render(renderer);
        return watcher->changed;
    };
    const auto first = RefPtr<BaseLight>::adopt(new BaseLight), second = RefPtr<BaseLight>::adopt(new BaseLight);
    second->setLightFlag(4);
    second->setEnabled(false);
    scene->addChild(first);
    scene->addChild(second);
    EXPECT_EQ(scene->getLightMask(), 1u);
    EXPECT_EQ(changes(), 1u);
    EXPECT_EQ(changes(), 0u);
    second->setEnabled(true);
    EXPECT_EQ(scene->getLightMask(), 5u);
    EXPECT_EQ(changes(), 4u);
    first->removeFromParent();
    EXPECT_EQ(scene->getLightMask(), 4u);
    second->setEnabled(false);
    EXPECT_EQ(scene->getLightMask(), 0u);
}

TEST_F(SceneTest, ShadowMapsAreDrawnWhenTheyFit) {
    struct Shadow : ShadowTexture {
        bool update(Camera&) override {
            ++updates;
            needsFit = false;
            return valid = true;
        }
        int updates = 0;
    };
    const RefPtr<FrameBuffer> map = makeTarget();
    map->setClearColor({1, 1, 1, 1});
    const auto shadow = RefPtr<Shadow>::adopt(new Shadow);
    shadow->lightCamera = Camera::create();
    shadow->lightCamera->setFrameBuffer(map);
    shadow->lightCamera->setCameraFlag(8);
    ShadowMaps& shadowMaps = director->getSceneDrawing().shadowMaps;
    shadowMaps = {.active = true, .targetCameraFlag = 2, .textures = {shadow}};
    addSquare(Color4B::RED, 0, 0, 8);

    scene->render(renderer);
    EXPECT_EQ(shadow->updates, 0) << "no camera wants shadows";
    shadowMaps.targetCameraFlag = 1;
    GraphicsCard::getInstance()->setSupportsOESDepthTexture(false);  // So that there are colours to look at.
    scene->render(renderer);
    EXPECT_EQ(pixel(*map, 1, 1), Color4B::RED);
    EXPECT_EQ(pixel(*map, 9, 9), Color4B::WHITE);
    EXPECT_TRUE(shadow->updatedThisFrame);
    scene->render(renderer);
    EXPECT_FALSE(shadow->updatedThisFrame) << "nothing has moved";
    EXPECT_EQ(shadow->updates, 1);
    scene->getDefaultCamera()->setPosition(1, 0);
    scene->queueRender();
    EXPECT_EQ(shadow->updates, 2);
    renderer->render(false);
    shadowMaps = {};
}

TEST_F(SceneTest, ParallaxLayersSlide) {
    ParallaxNode* parallax = ParallaxNode::create();
    scene->addChild(parallax);
    Node* near = Node::create();
    Node* far = Node::create();
    parallax->addChild(near, 0, {1, 1}, {0, 0});
    parallax->addChild(far, -1, {0.5f, 0}, {3, 4});
    parallax->addChild(far, -1, {9, 9}, {0, 0});  // Refused, and forgotten.
    parallax->addChild(Node::create());
    EXPECT_EQ(parallax->getChildrenCount(), 2);
    parallax->setPosition(10, 20);
    scene->render(renderer);
    EXPECT_TRUE(near->convertToWorldSpace({0, 0}).equals({10, 20}));
    EXPECT_TRUE(far->convertToWorldSpace({0, 0}).equals({8, 4}));

    // Added while the node is elsewhere for a moment.
    Node* late = Node::create();
    parallax->setPosition(0, 0);
    parallax->addChild(late, 0, {0, 0}, {1, 2});
    parallax->setPosition(10, 20);
    scene->render(renderer);
    EXPECT_TRUE(late->convertToWorldSpace({0, 0}).equals({1, 2}));
}
