#include <gtest/gtest.h>

#include <fstream>
#include <iterator>

#include "support/GameRun.h"
#include "support/files.h"
#include "support/tempFolder.h"

/// What the games begin with. The window is 320 x 240.
static const std::string beginning = R"(
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()
        kept = []

        def show(node, x, y, parent=None):
            node.SetPos(x, y)
            (parent or scene).AddChild(node)
            kept.append(node)
            return node

        def layer(colour, width, height):
            return CLayerColor(*(colour + (width, height)))
        red, green, blue, white = (255, 0, 0, 255), (0, 255, 0, 255), (0, 0, 255, 255), (255, 255, 255, 255)

        frames = 0
        def Loop(time):
            global frames
            frames += 1
            if frames == 10:
                print 'ready'

        scene = CScene()
)";

struct Pixel {
    int x, y;  // From the lower left corner.
    uint32_t colour;
};

static void expectPixels(const Picture& picture, std::initializer_list<Pixel> pixels) {
    for (const auto& [x, y, colour] : pixels) {
        EXPECT_EQ(picture.at(x, picture.height - 1 - y), colour)
            << std::hex << colour << std::dec << " at " << x << ", " << y;
    }
}

static std::string whitePng(int width, int height) {
    const std::string file = tempFolder() + "/white.png";
    Picture{width, height, std::vector<uint32_t>(static_cast<size_t>(width * height), 0xFFFFFF)}.writePng(file);
    return readFile(file);
}

TEST(Drawing, DrawNodesShowTheirShapes) {
    GameRun game(beginning + R"(
        def Start():
            node = show(CDrawNode(), 10, 20)
            node.DrawDot(30, 30, 20, *red)
            node.DrawSegment(80, 30, 120, 30, 10, *green)
            node.DrawTriangle(150, 10, 190, 10, 150, 50, *blue)
            node.DrawPolygon([(220, 10), (260, 10), (260, 50), (220, 50)], 255, 255, 0, 255, 4, 255, 0, 255, 255)
            node.DrawCircle(30, 100, 20, 64, 0, 255, 255, 255, solid=1, scaleX=0.5)
            node.DrawLine(80, 100, 120, 100, *white)
            node.DrawCircle(170, 100, 20, 4, 255, 0, 0, 255, drawLineToCenter=1)
            node.DrawCubicBezier(220, 90, 230, 90, 240, 90, 260, 90, 4000000000, 0, 255, 0, 255)
            faint = show(CDrawNode(), 0, 0)
            faint.DrawDot(40, 180, 20, *white)
            faint.SetOpacity(128)
            # Too few points, and what is no shape at all.
            faint.DrawPolygon([], 1, 2, 3, 4, 5, 6, 7, 8, 9)
            faint.DrawPolygon([(1, 2), (3, 4)], 1, 2, 3, 4, 5, 6, 7, 8, 9)
            faint.DrawCircle(0, 0, 10, 0, *white)
            faint.DrawDot('no number', 0, 10, *white)
            result = faint.DrawPolygon([(1, 2), 3], 1, 2, 3, 4, 5, 6, 7, 8, 9)
            print 'went on', result, faint.BoundingBox()
            director.RunWithScene(scene)
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    EXPECT_NE(game.log().find("went on None (20.0, 160.0, 40.0, 40.0)"), std::string::npos);
    const Picture picture = game.screen();
    expectPixels(picture, {{40, 68, 0xFF0000},
                           {55, 65, 0x000000},  // the dot and a corner of its square
                           {82, 50, 0x00FF00},
                           {81, 58, 0x000000},  // an end of the segment
                           {165, 35, 0x0000FF},
                           {195, 65, 0x000000},
                           {250, 50, 0xFFFF00},
                           {227, 50, 0xFF00FF},
                           {233, 50, 0xFF00FF},
                           {225, 50, 0x000000},
                           {48, 120, 0x00FFFF},
                           {52, 120, 0x000000},
                           {110, 119, 0xFFFFFF},
                           {190, 119, 0xFF0000},
                           {170, 119, 0x000000},
                           {250, 109, 0x00FF00},
                           {40, 180, 0x808080}});
    game.stop();
}

TEST(Drawing, MasksCutTheirChildrenOff) {
    GameRun game(beginning + R"(
        def Start():
            show(layer(white, 200, 200), 0, 0, show(CClippingNode(100, 50), 0, 0))
            # Nested: what both show.
            inner = show(CClippingNode(60, 60), 30, 30, show(CClippingNode(60, 60), 120, 0))
            show(layer(white, 200, 200), 0, 0, inner)
            # A hole, and something far outside of it.
            hole = show(CClippingNode(20, 20), 200, 20)
            hole.SetInverted(1)
            show(layer(red, 40, 40), -10, -10, hole)
            show(layer(green, 10, 10), 50, 50, hole)
            # The opaque part of a picture, which comes to the stencil later.
            masked = show(CClippingNode(), 40, 140)
            stencil = CNode()
            masked.SetStencil(stencil)
            picture = show(CRenderTexture(32, 32), 0, 0, stencil)
            picture.BeginWithClear(0, 0, 0, 0)
            half = layer(white, 16, 32)
            half.Visit()
            picture.End()
            masked.SetAlphaThreshold(0.5)
            show(layer(blue, 200, 200), -100, -100, masked)
            kept.extend([stencil, half])
            print masked.GetChildrenCount(), len(masked.GetChildren()), masked.GetStencil() is stencil
            # Scissors, alone, nested and switched off.
            show(layer(white, 200, 200), -20, -20, show(CScissorNode(50, 50), 100, 100))
            second = show(CScissorNode(50, 50), 25, 25, show(CScissorNode(50, 50), 200, 100))
            show(layer(white, 200, 200), -20, -20, second)
            off = show(CScissorNode(10, 10), 260, 180)
            off.SetEnabled(0)
            show(layer(blue, 30, 30), 0, 0, off)
            director.RunWithScene(scene)
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    EXPECT_NE(game.log().find("1 1 True"), std::string::npos);
    const Picture picture = game.screen();
    expectPixels(picture, {{99, 49, 0xFFFFFF},   {99, 51, 0x000000},   {101, 49, 0x000000},  {151, 31, 0xFFFFFF},
                           {149, 31, 0x000000},  {181, 31, 0x000000},  {151, 61, 0x000000},  {195, 30, 0xFF0000},
                           {210, 30, 0x000000},  {255, 75, 0x00FF00},  {30, 140, 0x0000FF},  {45, 140, 0x000000},
                           {20, 140, 0x000000},  {101, 149, 0xFFFFFF}, {101, 151, 0x000000}, {99, 149, 0x000000},
                           {226, 126, 0xFFFFFF}, {251, 126, 0x000000}, {224, 126, 0x000000}, {285, 205, 0x0000FF}});
    game.stop();
}

TEST(Drawing, ProgressTimersShowAPart) {
    GameRun game(beginning + R"(
        def timer(x, y, percentage, type=0, reverse=0, midpoint=(0.5, 0.5), rate=(1, 1)):
            node = show(CProgressTimer(), x, y)
            node.InitWithFile('white.png')
            node.SetType(type)
            node.SetReverseProgress(reverse)
            node.SetMidpoint(*midpoint)
            node.SetBarChangeRate(*rate)
            node.SetPercentage(percentage)
            return node

        def Start():
            timer(100, 100, 25)
            timer(40, 40, 60)
            timer(180, 40, 80, midpoint=(0.25, 0.5), reverse=1)
            timer(250, 40, 40, midpoint=(0.5, 1))
            timer(180, 120, 50, type=1, midpoint=(0, 0), rate=(1, 0))
            timer(250, 120, 50, type=1, reverse=1, rate=(1, 0))
            faint = timer(40, 180, 150)
            faint.SetOpacity(128)
            faint.SetColor(255, 0, 0)
            print faint.GetPercentage(), faint.GetSprite().GetColor(), show(CProgressTimer(), 0, 0).GetSprite()
            director.RunWithScene(scene)
    )");
    game.resource("Resources/white.png", whitePng(64, 64));
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    EXPECT_NE(game.log().find("100.0 (255, 0, 0) None"), std::string::npos);
    const Picture picture = game.screen();
    expectPixels(picture, {{110, 110, 0xFFFFFF},
                           {90, 110, 0x000000},
                           {110, 90, 0x000000},
                           {90, 90, 0x000000},
                           {60, 20, 0xFFFFFF},
                           {35, 12, 0xFFFFFF},
                           {20, 20, 0x000000},
                           {20, 60, 0x000000},
                           // Counter-clockwise round a point on the left.
                           {155, 65, 0xFFFFFF},
                           {205, 20, 0xFFFFFF},
                           {205, 65, 0x000000},
                           {170, 65, 0x000000},
                           // Round a point at the upper edge.
                           {275, 65, 0xFFFFFF},
                           {255, 40, 0x000000},
                           {230, 65, 0x000000},
                           {178, 120, 0xFFFFFF},
                           {182, 120, 0x000000},
                           {230, 120, 0xFFFFFF},
                           {250, 120, 0x000000},
                           {270, 120, 0xFFFFFF},
                           {40, 180, 0x800000}});
    game.stop();
}

TEST(Drawing, RenderTexturesShowAndSaveWhatWasVisited) {
    GameRun game(beginning + R"(
        def Start():
            global texture
            place = show(CNode(), 100, 50)
            square = show(layer(red, 20, 20), 20, 0, place)
            texture = show(CRenderTexture(64.9, 32.5), 200, 150)
            texture.Clear(*green)
            texture.SaveToFile('early.png', 0)
            texture.SaveToFile('early.jpeg', 0)
            texture.BeginWithClear(0, 0, 0, 0)
            square.Visit()
            # A mask, which counts in the texture's space.
            mask = CScissorNode(10, 10)
            show(layer(blue, 30, 30), 0, 0, mask)
            mask.Visit()
            texture.End()
            texture.SaveToFile('late.png', 1, callFunc=CCallFunc(saved))
            print texture.SaveToFile('late.gif', 1)
            # Half as large as what it shows.
            small = show(CRenderTexture(40, 20), 30, 200)
            small.SetDesignSize(0, 0, 80, 40)
            small.SetDesignSize(0, 0, 0, 40)
            small.BeginWithClear(*white)
            square.Visit()
            small.End()
            kept.append(mask)
            director.RunWithScene(scene)

        def saved():
            print 'saved'
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    EXPECT_NE(game.log().find("saved"), std::string::npos);
    EXPECT_NE(game.log().find("\n0\n"), std::string::npos) << "no .gif can be written";
    const Picture picture = game.screen();
    expectPixels(picture, {{125, 60, 0xFF0000},
                           {25, 10, 0x000000},  // in the scene
                           {190, 140, 0xFF0000},
                           {210, 140, 0x000000},  // in the texture
                           {172, 138, 0x0000FF},
                           {180, 138, 0x000000},  // behind the mask
                           {25, 195, 0xFF0000},
                           {15, 195, 0xFFFFFF},
                           {25, 205, 0xFFFFFF}});
    const std::string folder = game.home() + ".local/share/zuZezi/";
    const Picture early = Picture::readPng(folder + "early.png"), late = Picture::readPng(folder + "late.png");
    expectPixels(early, {{30, 10, 0x00FF00}, {60, 30, 0x00FF00}});
    expectPixels(late, {{30, 10, 0xFF0000}, {60, 30, 0x000000}, {5, 5, 0x0000FF}});
    EXPECT_EQ(std::ifstream(folder + "early.jpeg", std::ios::binary).get(), 0xFF);
    game.stop();
}

TEST(Drawing, AnErrorInACaptureLeavesTheSceneAlone) {
    GameRun game(beginning + R"(
        def Start():
            global texture
            texture = show(CRenderTexture(64, 32), 200, 150)
            show(layer(red, 50, 50), 0, 0)
            director.RunWithScene(scene)

        plainLoop = Loop
        def Loop(time):
            plainLoop(time)
            texture.BeginWithClear(*green)
            if frames != 3:
                texture.End()
            texture.End()
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    expectPixels(game.screen(), {{25, 25, 0xFF0000}, {200, 150, 0x00FF00}});
    game.stop();
}

TEST(Drawing, ScenesAreDrawnIntoTextures) {
    GameRun game(beginning + R"(
        other = CScene()

        def Start():
            global texture
            show(layer(blue, 320, 240), 0, 0, other)
            show(layer(red, 50, 50), 0, 0, other)
            texture = show(CRenderTexture(100, 100), 200, 150)
            show(layer(green, 50, 50), 0, 0)
            director.RunWithScene(scene)

        plainLoop = Loop
        def Loop(time):
            plainLoop(time)
            texture.Begin()
            other.Visit()
            texture.End()
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    expectPixels(game.screen(), {{25, 25, 0x00FF00}, {160, 110, 0xFF0000}, {240, 190, 0x0000FF}, {300, 190, 0x000000}});
    game.stop();
}

TEST(Drawing, ParallaxLayersSlidePastOneAnother) {
    GameRun game(beginning + R"(
        def Start():
            parallax = show(CParallaxNode(), 0, 0)
            near, far = layer(red, 20, 20), layer(green, 20, 20)
            parallax.AddLayerChild(near, 1, 1, 1, 10, 10)
            parallax.AddLayerChild(far, 0, 0.5, 1, 10, 50)
            parallax.AddChild(layer(blue, 300, 200))
            parallax.SetPos(100, 0)
            kept.extend([near, far])
            director.RunWithScene(scene)
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    expectPixels(game.screen(), {{111, 11, 0xFF0000}, {61, 51, 0x00FF00}, {81, 51, 0x000000}, {150, 100, 0x000000}});
    game.stop();
}
