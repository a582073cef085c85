#include <gmock/gmock.h>

#include "actions/ActionCamera.h"
#include "actions/CardinalSpline.h"
#include "actions/Sequence.h"
#include "base/Scheduler.h"
#include "drawing/ClippingNode.h"
#include "drawing/LayerColor.h"
#include "renderer/gl.h"
#include "scene/Director.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerCustom.h"
#include "support/GLTest.h"
#include "support/PlainView.h"
#include "transitions/grids/AmplitudeAction.h"
#include "transitions/grids/surfaceEffects.h"
#include "transitions/transitionKinds.h"

using namespace engine;

namespace {

constexpr uint32_t red = 0xFF0000, blue = 0x0000FF, black = 0;
std::string events;

struct Stage : Scene {
    void onEnter() override { Scene::onEnter(), events += getName() + " enters, "; }
    void onExit() override { Scene::onExit(), events += getName() + " leaves, "; }
    void cleanup() override { Scene::cleanup(), events += getName() + " is cleaned, "; }
};

/// The game has 960 x 640 points, in a window a third as large.
class TransitionsTest : public GLTest {
protected:
    void SetUp() override {
        const RefPtr<PlainView> view = PlainView::ofSize(width, height);
        director->setOpenGLView(view);
        view->setDesignResolutionSize(960, 640, ResolutionPolicy::STRETCH);
        director->setWinSize({960, 640});
        director->setProjection(Director::PROJECTION_3D);
        run(stage("red", red));
    }
    void TearDown() override {
        director->reset();
        director->initValues();
        EXPECT_EQ(glGetError(), unsigned(GL_NO_ERROR));
    }

    static LayerColor* box(uint32_t color, float wide = 960, float high = 640) {
        return LayerColor::create(Color4B(color >> 16, color >> 8, color, 255), wide, high);
    }
    static Scene* stage(const std::string& name, uint32_t color) {
        auto* scene = new Stage;
        scene->autorelease();
        scene->init();
        scene->setName(name);
        scene->addChild(box(color));
        return scene;
    }
    void run(Scene* scene) {
        director->replaceScene(scene);
        step(0);
        step(0);
        events.clear();
    }
    void step(float seconds) {
        director->getScheduler()->update(seconds);
        director->setNextDeltaTimeZero(true);
        director->drawScene();
    }
    /// In points from the lower left corner, as 0xRRGGBB.
    static uint32_t at(int x, int y) {
        uint8_t pixel[4];
        glReadPixels(x * width / 960, y * height / 640, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
        return static_cast<uint32_t>(pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
    }
    bool inputArrives() {
        bool arrived = false;
        EventDispatcher* dispatcher = director->getEventDispatcher();
        auto* listener = dispatcher->addCustomEventListener("input", [&](EventCustom*) { arrived = true; });
        dispatcher->dispatchCustomEvent("input");
        dispatcher->removeEventListener(listener);
        return arrived;
    }
    /// A grid node with a blue picture, over the red scene.
    NodeGrid* addGrid() {
        NodeGrid* node = NodeGrid::create();
        node->addChild(box(blue));
        director->getRunningScene()->addChild(node);
        return node;
    }
    template <typename Grid>
    static Grid& playUntil(NodeGrid* node, ActionInterval* effect, float time) {
        effect = effect->clone();
        effect->startWithTarget(node);
        effect->update(time);
        return dynamic_cast<Grid&>(*node->getGrid());
    }

    Director* director = Director::getInstance();
};

template <typename Kind>
Scene* make(Scene* scene) {
    return Kind::create(1, scene);
}

}  // namespace

TEST_F(TransitionsTest, EveryKindGoesItsOwnWayToTheNewScene) {
    struct Case {
        Scene* (*create)(Scene*);
        float time;
        const char* look;  // at the left, right, bottom, top and in the middle: red, blue, black or mixed
    };
    const Case cases[] = {
        {make<TransitionRotoZoom>, 0.4f, "....r"},
        {make<TransitionJumpZoom>, 0.76f, "....b"},
        {make<TransitionShrinkGrow>, 0.25f, "....b"},
        {make<TransitionMoveInL>, 0.1f, "brrrr"},
        {make<TransitionMoveInR>, 0.1f, "rbrrr"},
        {make<TransitionMoveInB>, 0.1f, "rrbrr"},
        {make<TransitionMoveInT>, 0.1f, "rrrbr"},
        {make<TransitionSlideInL>, 0.1f, "brrrr"},
        {make<TransitionSlideInR>, 0.1f, "rbrrr"},
        {make<TransitionSlideInB>, 0.1f, "rrbrr"},
        {make<TransitionSlideInT>, 0.1f, "rrrbr"},
        {make<TransitionFlipX>, 0.4f, ".rrrr"},
        {make<TransitionFlipY>, 0.6f, "....b"},
        {make<TransitionFlipAngular>, 0.45f, "...rr"},
        {make<TransitionZoomFlipX>, 0.6f, "....b"},
        {make<TransitionZoomFlipY>, 0.4f, "....r"},
        {make<TransitionZoomFlipAngular>, 0.55f, "....b"},
        {make<TransitionFade>, 0.5f, "....."},
        {make<TransitionCrossFade>, 0.5f, "mmmmm"},
        {make<TransitionTurnOffTiles>, 0.999f, "bbbbb"},
        {make<TransitionFadeTR>, 0.45f, "brbrr"},
        {make<TransitionFadeBL>, 0.45f, "rbrbr"},
        {make<TransitionFadeUp>, 0.3f, "rrbrr"},
        {make<TransitionFadeDown>, 0.3f, "rrrbr"},
        {make<TransitionSplitCols>, 0.35f, "rr.rr"},
        {make<TransitionSplitRows>, 0.65f, ".bbbb"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        run(stage("red", red));
        const RefPtr<Scene> next = stage("blue", blue);
        run(c.create(next));
        step(c.time);
        std::string look;
        for (const uint32_t color : {at(15, 335), at(945, 335), at(495, 15), at(495, 625), at(481, 321)}) {
            look += color == red ? 'r' : color == blue ? 'b' : color == black ? '.' : 'm';
        }
        EXPECT_EQ(look, c.look);
        EXPECT_FALSE(inputArrives());

        for (int i = 0; i < 3; ++i) step(1);
        EXPECT_EQ(director->getRunningScene(), next.get());
        EXPECT_EQ(events, "red leaves, red is cleaned, ");
        EXPECT_TRUE(inputArrives());
        EXPECT_EQ(at(2, 2), blue);
        EXPECT_EQ(at(958, 638), blue);
    }
}

TEST_F(TransitionsTest, OneThatIsCutShortIsFinishedFirst) {
    EXPECT_EQ(TransitionFade::create(1, director->getRunningScene()), nullptr);
    run(TransitionFlipX::create(1, stage("first", blue)));
    director->replaceScene(TransitionMoveInL::create(1, stage("second", red)));
    step(0.1f);
    EXPECT_EQ(std::exchange(events, ""), "red leaves, red is cleaned, second enters, ");
    EXPECT_EQ(at(900, 320), blue);

    director->pushScene(stage("third", blue));
    step(2);
    EXPECT_EQ(std::exchange(events, ""), "first leaves, first is cleaned, second leaves, third enters, ");
    EXPECT_TRUE(inputArrives());
    director->popScene();
    step(0);
    EXPECT_EQ(std::exchange(events, ""), "third leaves, third is cleaned, second enters, ");
    EXPECT_EQ(at(900, 320), red);

    run(TransitionFade::create(1, stage("last", blue)));
    director->reset();
    EXPECT_EQ(events, "second leaves, second is cleaned, last leaves, last is cleaned, ");
    EXPECT_TRUE(inputArrives());
}

TEST_F(TransitionsTest, RowsSplitAndAreWholeAgainWithTheirMasks) {
    NodeGrid* node = addGrid();
    ClippingNode* masked = ClippingNode::create(box(black, 60, 60));
    masked->addChild(box(0x00FF00));
    masked->setPosition(600, 30);
    node->addChild(masked);
    node->runAction(Sequence::create({SplitRows::create(1, 3), StopGrid::create()}));
    step(0);
    EXPECT_EQ(at(630, 60), 0x00FF00u);
    EXPECT_EQ(at(700, 60), blue);
    step(0.5f);
    for (const int y : {120, 320, 540}) {
        EXPECT_EQ(at(470, y), y == 320 ? red : blue) << y;
        EXPECT_EQ(at(490, y), y == 320 ? blue : red) << y;
    }
    EXPECT_EQ(at(150, 60), 0x00FF00u);
    step(0.6f);
    EXPECT_EQ(at(950, 630), blue);
    EXPECT_EQ(at(630, 60), 0x00FF00u);
}

TEST_F(TransitionsTest, EffectsMoveThePointsOfASurface) {
    const Size cells(4, 4);
    // The point (1, 1) lies at (240, 160).
    const std::pair<ActionInterval*, Vec3> cases[] = {
        {Waves3D::create(1, cells, 1, 10), {240, 160, -6.536f}},
        {AccelAmplitude::create(Waves3D::create(9, cells, 1, 10), 1), {240, 160, -1.634f}},
        {Liquid::create(1, cells, 1, 10), {232.626f, 159.708f, 0}},
        {Waves::create(1, cells, 1, 10, true, true), {239.708f, 152.646f, 0}},
        {Ripple3D::create(1, cells, {240, 110}, 100, 1, 10), {240, 160, 0.709f}},
        {Twirl::create(1, cells, {240, 60}, 1, 10), {141.223f, 75.594f, 0}},
        {Lens3D::create(1, cells, {240, 110}, 100), {240, 160, 43.090f}},
        {Shaky3D::create(1, cells, 0, true), {240, 160, 0}},
        {FlipX3D::create(1), {886.924f, 640, -169}},
        {FlipY3D::create(1), {960, 591.283f, -113}},
    };
    NodeGrid* node = addGrid();
    for (const auto& c : cases) {
        const Vec3 point = playUntil<Grid3D>(node, c.first, 0.25f).getVertex({1, 1});
        EXPECT_LT(point.distance(c.second), 0.01) << &c - cases << ": " << point.x << " " << point.y << " " << point.z;
    }
}

TEST_F(TransitionsTest, TilesAreShuffledShakenAndTurnedOff) {
    NodeGrid* node = addGrid();
    const auto corners = [&](ActionInterval* effect, float time) {
        const auto& grid = playUntil<TiledGrid3D>(node, effect, time);
        std::vector<float> places;
        for (int tile = 0; tile < 12; ++tile) {
            const Vec3 corner = grid.getTile(Vec2(tile / 4, tile % 4))[3];
            places.push_back(corner.x * 1000 + corner.y + corner.z);
        }
        return places;
    };
    const Size cells(3, 4);
    const auto atRest = corners(ShakyTiles3D::create(1, cells, 0, true), 1);
    EXPECT_NE(corners(ShatteredTiles3D::create(1, cells, 5, true), 1), atRest);
    const auto shuffled = corners(ShuffleTiles::create(1, cells, 7), 1);
    EXPECT_NE(shuffled, atRest);
    EXPECT_THAT(shuffled, testing::UnorderedElementsAreArray(atRest));
    EXPECT_EQ(corners(ShuffleTiles::create(1, cells, 7), 1), shuffled);
    EXPECT_EQ(std::ranges::count(corners(TurnOffTiles::create(1, cells), 0.5f), 0.0f), 6);
    const auto jumped = corners(JumpTiles3D::create(1, cells, 1, 10), 0.25f);
    EXPECT_EQ(jumped[0] - atRest[0], 10);
    EXPECT_EQ(jumped[1] - atRest[1], -10);
    EXPECT_EQ(corners(WavesTiles3D::create(1, cells, 1, 10), 0.25f)[0] - atRest[0], 10);
}

TEST_F(TransitionsTest, AGridIsReusedOnlyByEffectsThatFitIt) {
    NodeGrid* node = addGrid();
    const auto height = [&](const Size& cells) {
        return playUntil<Grid3D>(node, Waves3D::create(1, cells, 1, 10), 0.25f).getVertex({0, 0}).z;
    };
    EXPECT_EQ(height({2, 2}), 10);
    ReuseGrid::create(1)->startWithTarget(node);
    EXPECT_EQ(height({2, 2}), 20);
    EXPECT_EQ(height({2, 2}), 10);
    ReuseGrid::create(1)->startWithTarget(node);
    EXPECT_EQ(height({30, 30}), 10);
    for (const Size& impossible : {Size(0, 4), Size(256, 255), Size(NAN, 1), Size(1e20f, 1)}) {
        playUntil<Grid3D>(node, Waves3D::create(1, impossible, 1, 10), 0.75f);
        EXPECT_EQ(node->getGrid()->getColumns(), 30);
    }
}

TEST_F(TransitionsTest, AnOrbitTurnsANodeOverAboutItsAnchor) {
    Node* card = box(blue, 200, 100);
    card->setAnchorPoint({0.25f, 0.5f});
    director->getRunningScene()->addChild(card);
    const auto cornerIsAt = [&](const Vec2& place) {
        return card->convertToWorldSpace({0, 0}).fuzzyEquals(place, 0.01f);
    };
    // What is not a number starts where the eye is: straight in front.
    OrbitCamera* orbit = OrbitCamera::create(1, NAN, 0, NAN, 180, NAN, 0);
    card->runAction(Sequence::create({orbit, orbit->reverse()}));
    step(0);
    for (const Vec2& place : {Vec2(50, 0), Vec2(100, 0), Vec2(50, 0), Vec2(0, 0)}) {
        step(0.5f);
        EXPECT_TRUE(cornerIsAt(place)) << place.x;
    }
}

TEST_F(TransitionsTest, ASplineAndItsReverseBringANodeBack) {
    Node* node = addGrid();
    node->setPosition(5, 7);
    auto* forth = CardinalSplineBy::create(1, PointArray::create({{0, 0}, {100, 0}, {100, 100}}), 0);
    node->runAction(Sequence::create({forth, forth->reverse()}));
    step(0);
    for (const Vec2& place : {Vec2(105, 7), Vec2(105, 107), Vec2(105, 7), Vec2(5, 7)}) {
        step(0.5f);
        EXPECT_EQ(node->getPosition(), place);
    }

    CatmullRomBy* back = CatmullRomBy::create(1, forth->getPoints())->clone()->reverse();
    EXPECT_EQ(back->getPoints()->getControlPoints(), (std::vector<Vec2>{{0, 0}, {0, -100}, {-100, -100}}));

    node->runAction(CatmullRomTo::create(1, PointArray::create({{1, 2}})));
    step(0);
    node->setPositionX(11);
    step(0.5f);
    EXPECT_EQ(node->getPosition(), Vec2(11, 2)) << "what others moved it by stays";
    EXPECT_EQ(CatmullRomBy::create(1, PointArray::create()), nullptr);
}
