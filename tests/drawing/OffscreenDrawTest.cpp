#include "drawing/ClippingNode.h"
#include "drawing/DrawPrimitives.h"
#include "drawing/GroupRenderNode.h"
#include "drawing/LayerColor.h"
#include "drawing/NodeGrid.h"
#include "drawing/ProgressTimer.h"
#include "drawing/RenderTexture.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/image/Image.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "sprites/Sprite.h"
#include "support/GLTest.h"
#include "ui/ScrollLayer.h"

using namespace engine;

namespace {

/// Nodes are drawn into a texture of 32 x 32 pixels, black at first.
class OffscreenDrawTest : public GLTest {
protected:
    void SetUp() override {
        director->setWinSize({width, height});
        director->getRenderer()->initGLView();
        texture = RenderTexture::create(32, 32, PixelFormat::RGBA8888, GL_DEPTH24_STENCIL8);
        ASSERT_NE(texture, nullptr);
    }
    void TearDown() override {
        texture = nullptr;
        director->reset();
        director->initValues();
    }

    template <typename Draw>
    void capture(Draw draw) {
        texture->beginWithClear(Color4F::BLACK, 1, 0);
        draw();
        texture->end();
        texture->render();
        image = RefPtr<Image>::adopt(texture->newImage(false));
    }
    static void visit(Node& node) { node.visit(); }
    /// From the lower left corner, as 0xRRGGBB.
    uint32_t at(int x, int y) const {
        const unsigned char* pixel = image->getData() + (y * 32 + x) * 4;
        return static_cast<uint32_t>(pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
    }

    Director* director = Director::getInstance();
    RefPtr<RenderTexture> texture;
    RefPtr<Image> image;
};

/// Whatever is drawn through it vanishes.
struct DarkGrid : GridBase {
    void set2DProjection() override {}
    void beforeDraw() override { glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE); }
    void afterDraw(Node*) override { glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE); }
};

}  // namespace

TEST_F(OffscreenDrawTest, PrimitivesAreDrawnAtOnce) {
    glEnable(GL_VERTEX_PROGRAM_POINT_SIZE);
    capture([&] {
        NodeGroup::addStep(*director->getRenderer(), *texture, 0, [] {
            DrawPrimitives::drawSolidRect({2, 2}, {10, 10}, Color4F::RED);
            DrawPrimitives::setDrawColor4B(0, 255, 0, 255);
            DrawPrimitives::drawSolidCircle({24, 8}, 6, 0, 32);
            DrawPrimitives::drawLine({0, 20.5f}, {32, 20.5f});
            DrawPrimitives::setPointSize(4);
            DrawPrimitives::drawPoint({8, 28});
        });
    });
    EXPECT_EQ(at(3, 3), 0xFF0000);
    EXPECT_EQ(at(11, 3), 0x000000);
    EXPECT_EQ(at(24, 3), 0x00FF00);
    EXPECT_EQ(at(19, 3), 0x000000);
    EXPECT_EQ(at(16, 20), 0x00FF00);
    EXPECT_EQ(at(7, 29), 0x00FF00);
    EXPECT_EQ(at(11, 28), 0x000000);
}

TEST_F(OffscreenDrawTest, AGridTakesAllThatItsNodeDraws) {
    NodeGrid* node = NodeGrid::create();
    Node* early = LayerColor::create({255, 0, 0, 255}, 16, 32);
    early->setGlobalZOrder(-5);
    Node* target = LayerColor::create({0, 255, 0, 255}, 32, 32);
    node->addChild(early);
    node->setTarget(target);
    const RefPtr<GridBase> grid = RefPtr<GridBase>::adopt(new DarkGrid);
    node->setGrid(grid);

    capture([&] { visit(*node); });
    EXPECT_EQ(at(20, 5), 0x00FF00) << "the grid isn't active";
    grid->setActive(true);
    capture([&] { visit(*node); });
    EXPECT_EQ(at(5, 5), 0x000000);
    EXPECT_EQ(at(20, 5), 0x000000);
}

TEST_F(OffscreenDrawTest, AGroupMayTestTheDepthOfFlatThings) {
    GroupRenderNode* group = GroupRenderNode::create();
    Node* near = LayerColor::create({255, 0, 0, 255}, 32, 32);
    near->setPositionZ(10);
    group->addChild(near);
    group->addChild(LayerColor::create({0, 0, 255, 255}, 32, 32));
    Node* after = LayerColor::create({0, 255, 0, 255}, 8, 8);
    const auto drawBoth = [&] {
        visit(*group);
        visit(*after);
    };
    capture(drawBoth);
    EXPECT_EQ(at(20, 20), 0x0000FF);
    group->enable2DDepthTest(true, true);
    capture(drawBoth);
    EXPECT_EQ(at(20, 20), 0xFF0000);
    EXPECT_EQ(at(4, 4), 0x00FF00) << "depth counts inside the group alone";
}

TEST_F(OffscreenDrawTest, AMaskThatStandsStillLetsOtherCamerasSeeItsChildren) {
    Camera* camera = Camera::create();
    camera->setCameraFlag(2);
    Node* const masks[] = {ScissorNode::createWithSize({8, 8}), ClippingNode::createWithLayerColorSize({8, 8})};
    for (Node* mask : masks) {
        Node* child = LayerColor::create({255, 0, 0, 255}, 8, 8);
        child->setCameraMask(2);
        mask->addChild(child);
        for (const char* frame : {"first", "second"}) {
            capture([&] {
                Camera::setVisitingCamera(camera);
                mask->visit(director->getRenderer(), Mat4::IDENTITY, 0);
                Camera::setVisitingCamera(nullptr);
            });
            EXPECT_EQ(at(4, 4), 0xFF0000) << frame;
        }
    }
}

TEST_F(OffscreenDrawTest, ATimerMayBeAChildOfItsOwnSprite) {
    Sprite* sprite = Sprite::create();
    sprite->setCascadeColorEnabled(true);
    ProgressTimer* timer = ProgressTimer::create(sprite);
    sprite->addChild(timer);
    timer->setColor({255, 0, 0});
    timer->setCameraMask(2, true);
    EXPECT_EQ(sprite->getDisplayedColor(), Color3B(255, 0, 0));
    EXPECT_EQ(sprite->getCameraMask(), 2);
    timer->removeFromParent();
}

TEST_F(OffscreenDrawTest, TimersWaitForThePicture) {
    static constexpr uint32_t white[] = {~0u, ~0u, ~0u, ~0u};
    const auto fill = [](Texture2D& picture) {
        picture.initWithData(white, sizeof white, PixelFormat::RGBA8888, 2, 2, {2, 2});
    };
    const auto first = RefPtr<Texture2D>::adopt(new Texture2D), second = RefPtr<Texture2D>::adopt(new Texture2D);
    ProgressTimer* timer = ProgressTimer::create(Sprite::createWithTexture(first, true));
    timer->setPercentage(100);
    timer->setScale(10);
    timer->setPosition(16, 16);
    const auto shows = [&] {
        capture([&] { visit(*timer); });
        return at(16, 16) == 0xFFFFFF;
    };
    EXPECT_FALSE(shows());
    fill(*first);
    EXPECT_TRUE(shows());
    timer->setSprite(Sprite::createWithTexture(second, true));
    EXPECT_FALSE(shows());
    fill(*second);
    EXPECT_TRUE(shows());

    const auto third = RefPtr<Texture2D>::adopt(new Texture2D);
    timer->setSprite(Sprite::createWithTexture(third, true));
    fill(*third);
    EXPECT_TRUE(shows());
    EXPECT_EQ(timer->getContentSize().width, 2) << "it came before the next frame";
}

TEST_F(OffscreenDrawTest, CapturesNest) {
    RenderTexture* inner = RenderTexture::create(16, 16);
    inner->setPosition(8, 8);
    capture([&] {
        inner->beginWithClear(Color4F::RED);
        inner->end();
        inner->end();  // One too many changes nothing.
        visit(*inner);
        visit(*texture);  // It isn't drawn into itself.
    });
    EXPECT_EQ(at(8, 8), 0xFF0000);
    EXPECT_EQ(at(20, 20), 0x000000);
    EXPECT_FALSE(director->getRenderer()->isTransientMode());
}

TEST_F(OffscreenDrawTest, ImpossibleTexturesAreRefused) {
    EXPECT_EQ(RenderTexture::create(0, 10), nullptr);
    EXPECT_EQ(RenderTexture::create(-5, 10), nullptr);
    EXPECT_EQ(RenderTexture::create(1 << 20, 10), nullptr);
    EXPECT_EQ(RenderTexture::create(8, 8, PixelFormat::ETC), nullptr);
}

TEST_F(OffscreenDrawTest, AScrollLayerDrawsOnlyThePagesWithinItsBounds) {
    const auto verticesOf = [&](int pageCount) {
        std::vector<Node*> pages(pageCount);
        for (Node*& page : pages) page = LayerColor::create({255, 0, 0, 255}, 16, 16);
        auto* layer = extension::ScrollLayer::create(pages, 0, false);
        layer->setContentSize({16, 16});
        layer->setShowPagesIndicator(false);
        layer->setAnimated(false);
        layer->setCurrentLayer(pageCount / 2, false);
        director->getRenderer()->drawnVertices = 0;
        capture([&] { visit(*layer); });
        return director->getRenderer()->drawnVertices;
    };
    const uint64_t ofThree = verticesOf(3);
    EXPECT_GT(ofThree, 0u);
    EXPECT_EQ(verticesOf(100), ofThree);
    EXPECT_EQ(at(8, 8), 0xFF0000u);
    EXPECT_EQ(at(24, 8), 0u) << "the next page is cut off";
}
