#include "scene/Camera.h"

#include "drawing/LayerColor.h"
#include "renderer/Renderer.h"
#include "renderer/targets/FrameBuffer.h"
#include "renderer/targets/RenderTarget.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "support/GLTest.h"

using namespace engine;
using namespace engine::experimental;

using CameraTest = GLTest;

TEST_F(CameraTest, DrawsIntoItsFrameBufferBeforeTheWindow) {
    Director* director = Director::getInstance();
    director->setWinSize({width, height});
    director->getRenderer()->initGLView();
    Scene* scene = Scene::create();
    RenderTarget* target = RenderTarget::create(8, 8);
    FrameBuffer* frameBuffer = FrameBuffer::create(0, 8, 8);
    frameBuffer->attachRenderTarget(target);
    frameBuffer->setClearColor({0, 0, 1, 1});
    Camera* camera = Camera::create();
    camera->setCameraFlag(2);
    scene->addChild(camera);
    LayerColor* half = LayerColor::create({255, 0, 0, 255}, width / 2.f, height);
    half->setCameraMask(2);
    scene->addChild(half);

    scene->onEnter();
    EXPECT_EQ(scene->getCameras().back(), camera);
    camera->setFrameBuffer(frameBuffer);
    EXPECT_EQ(scene->getCameras().front(), camera);
    scene->render(director->getRenderer());
    scene->onExit();
    // The first row of the texture is the lowest.
    EXPECT_EQ(target->getTexture()->getPixel(1, 4), Color4B::RED);
    EXPECT_EQ(target->getTexture()->getPixel(6, 4), Color4B::BLUE);
}
