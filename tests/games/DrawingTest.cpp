#include <gtest/gtest.h>

#include <fstream>

#include "support/GameRun.h"
#include "support/files.h"
#include "support/tempFolder.h"

/// What the games begin with. The window is 320 x 240.
static const std::string beginning = R"(
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()
        kept = []

        def keep(node):
            kept.append(node)
            return node

        def show(node, x, y, parent=None):
            node.SetPos(x, y)
            (parent or scene).AddChild(node)
            return keep(node)

        def layer(colour, width, height):
            return CLayerColor(*(colour + (width, height)))
        red, green, blue, white = (255, 0, 0, 255), (0, 255, 0, 255), (0, 0, 255, 255), (255, 255, 255, 255)

        frames = 0
        later, evenLater = [], []
        def Loop(time):
            global frames
            frames += 1
            for function in {3: later, 6: evenLater}.get(frames, []):
                function()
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

TEST(Drawing, PlainShapesAreStencils) {
    GameRun game(beginning + R"(
        def Start():
            for x, threshold in (0, 1), (100, 0.5):
                dot = CDrawNode()
                dot.DrawDot(40, 40, 40, *white)
                mask = show(CClippingNode(), x, 0)
                mask.SetStencil(dot)
                mask.SetAlphaThreshold(threshold)
                show(layer(white, 80, 80), 0, 0, mask)
                kept.append(dot)
            # A threshold that is taken back, after another node's that nothing would pass.
            for x, threshold in (40, 0.9), (140, 0.5):
                picture = keep(CRenderTexture(32, 32))
                mask = show(CClippingNode(), x, 140)
                mask.SetStencil(picture)
                mask.SetAlphaThreshold(threshold)
                show(layer(blue, 80, 80), -40, -40, mask)
            later.append(lambda: mask.SetAlphaThreshold(1))
            # Stencils that hold their own clipping node.
            knot = show(CClippingNode(10, 10), 200, 0)
            show(layer(red, 10, 10), 0, 0, knot)
            knot.SetStencil(knot)
            knot.SetStencil(scene)
            loop, stencil = CClippingNode(), show(CNode(), 0, 0)
            loop.SetStencil(stencil)
            show(layer(red, 10, 10), 0, 0, show(loop, 0, 0, stencil))
            director.RunWithScene(scene)
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    expectPixels(game.screen(), {{40, 75, 0xFFFFFF},
                                 {75, 75, 0x000000},
                                 {140, 75, 0xFFFFFF},
                                 {175, 75, 0x000000},
                                 {40, 140, 0x000000},
                                 {140, 140, 0x0000FF},
                                 {205, 5, 0xFF0000}});
    game.stop();
}

TEST(Drawing, ScissorsFollowChanges) {
    GameRun game(beginning + R"(
        def Start():
            # Off at first, and moved while off.
            late, moved = show(CScissorNode(20, 20), 10, 10), show(CScissorNode(20, 20), 50, 10)
            for node in late, moved:
                show(layer(white, 30, 30), 0, 0, node)
            late.SetEnabled(0)
            later.extend([lambda: late.SetEnabled(1), lambda: moved.SetEnabled(0), lambda: moved.SetPos(100, 10)])
            evenLater.append(lambda: moved.SetEnabled(1))
            # A child that leaves, and a shape that is drawn into view.
            home = show(CScissorNode(20, 20), 10, 100)
            leaver, shapes = show(layer(red, 20, 20), 0, 0, home), show(CDrawNode(), -5, -5, home)
            later.extend([lambda: home.RemoveChild(leaver, 0), lambda: show(leaver, 100, 100)])
            evenLater.append(lambda: shapes.DrawDot(15, 15, 8, *green))
            # The outer one still cuts through a mask, whatever other masks have left in the stencil buffer.
            show(layer(blue, 1, 1), 0, 0, show(CClippingNode(100, 100), 200, 100))
            mask = show(CClippingNode(60, 60), 0, 0, show(CScissorNode(20, 20), 200, 100))
            show(layer(white, 60, 60), 0, 0, show(CScissorNode(60, 60), 0, 0, mask))
            director.RunWithScene(scene)
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    expectPixels(game.screen(), {{29, 29, 0xFFFFFF},
                                 {31, 29, 0x000000},
                                 {119, 29, 0xFFFFFF},
                                 {121, 29, 0x000000},
                                 {110, 110, 0xFF0000},
                                 {20, 110, 0x00FF00},
                                 {219, 119, 0xFFFFFF},
                                 {221, 119, 0x000000}});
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

TEST(Drawing, ProgressTimersSayOnceThatTheirPictureHasComeOrWillNot) {
    GameRun game(beginning + R"(
        heard = []

        class Late(CProgressTimer):
            def OnAsyncDone(self, *ignored):
                heard.append((self.GetResState(), self.GetContentSize()))

        def Start():
            for name in 'white.png', 'missing.png':
                timer, sprite = show(Late(), 0, 0), keep(CSprite())
                timer.EnableAsync(1)
                sprite.EnableAsync(1)
                sprite.InitWithFile(name)
                timer.InitWithSprite(sprite)
            director.RunWithScene(scene)

        def Loop(time):
            global frames
            frames += len(heard) >= 2
            if frames == 5 or time > 20:
                print sorted(heard)
                return 1
    )");
    game.resource("Resources/white.png", whitePng(8, 4)).run();
    EXPECT_NE(game.log().find("[(2, (8.0, 4.0)), (3, (0.0, 0.0))]"), std::string::npos);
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
    const std::string folder = game.home() + ".local/share/zuZezi/Game.app/";
    const Picture early = Picture::readPng(folder + "early.png"), late = Picture::readPng(folder + "late.png");
    expectPixels(early, {{30, 10, 0x00FF00}, {60, 30, 0x00FF00}});
    expectPixels(late, {{30, 10, 0xFF0000}, {60, 30, 0x000000}, {5, 5, 0x0000FF}});
    EXPECT_EQ(std::ifstream(folder + "early.jpeg", std::ios::binary).get(), 0xFF);
    game.stop();
}

TEST(Drawing, CapturesShowNodesAsTheyWereVisited) {
    GameRun game(beginning + R"(
        def capture(x, y, colour):
            texture = show(CRenderTexture(80, 60), x + 40, y + 30)
            texture.BeginWithClear(*colour)
            return texture

        def Start():
            texture, brush = capture(0, 0, blue), keep(CDrawNode())
            for x in 20, 60:
                brush.DrawDot(x, 30, 10, *green)
                brush.Visit()
                brush.Clear()
            texture.End()

            texture = capture(100, 0, blue)
            for x, order in (0, -20000), (40, 20000):
                node = show(layer(green, 20, 20), x, 0, keep(CNode()))
                node.SetGlobalZ(order)
                node.Visit()
            texture.End()

            show(layer(white, 80, 60), 200, 0)
            texture = capture(200, 0, (0, 0, 0, 0))
            keep(layer((0, 0, 0, 128), 80, 60)).Visit()
            texture.End()

            # The whole window, at a quarter of its size.
            texture = show(CRenderTexture(80, 60), 40, 130)
            texture.SetKeepMatrix(1)
            texture.BeginWithClear(*blue)
            scissor = show(CScissorNode(160, 120), 160, 120, keep(CNode()))
            show(layer(green, 320, 240), -160, -120, scissor)
            scissor.Visit()
            texture.End()

            item = show(layer(green, 30, 30), 0, 0, show(CScissorNode(20, 20), 200, 100))
            def captureItem():
                texture = capture(100, 100, blue)
                item.Visit()
                texture.End()
            later.append(captureItem)
            director.RunWithScene(scene)
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    expectPixels(game.screen(), {{20, 30, 0x00FF00},
                                 {60, 30, 0x00FF00},
                                 {110, 10, 0x00FF00},
                                 {150, 10, 0x00FF00},
                                 {240, 30, 0x7F7F7F},
                                 {41, 131, 0x00FF00},
                                 {38, 131, 0x0000FF},
                                 {125, 125, 0x00FF00},
                                 {219, 119, 0x00FF00},
                                 {221, 119, 0x000000}});
    game.stop();
}

TEST(Drawing, SavesAreNeverLost) {
    GameRun game(beginning + R"(
        def save(name, colour, done=None):
            texture.BeginWithClear(*blue)
            texture.Clear(*colour)
            keep(layer(white, 4, 4)).Visit()
            texture.SaveToFile(name, 0, done and keep(CCallFunc(done)))
            texture.Clear(*blue)
            texture.End()

        def Start():
            global texture
            try:
                open('restarted').close()
                print 'restarted'
                return
            except IOError:
                open('restarted', 'w').close()
            texture = CRenderTexture(16, 16)
            save('first.png', red, whileNotDrawing)
            director.RunWithScene(scene)

        def whileNotDrawing():
            director.SetNotRender(1)
            later.append(lambda: texture.Clear(*green))
            later.append(lambda: texture.SaveToFile('unseen.png', 0, keep(CCallFunc(stop))))

        def stop():
            director.SetNotRender(0)
            director.SetKeyPressedTarget(keep(Keys()))
            print 'listening'

        class Keys:
            def OnKeyPressed(self, code):
                import C_sys
                save('last.png', red)
                C_sys.RestartGame()
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("listening"));
    game.key("F5");
    ASSERT_TRUE(game.waitFor("restarted"));
    const std::string folder = game.home() + ".local/share/zuZezi/Game.app/";
    expectPixels(Picture::readPng(folder + "first.png"), {{2, 2, 0xFFFFFF}, {8, 8, 0xFF0000}});
    expectPixels(Picture::readPng(folder + "unseen.png"), {{8, 8, 0x00FF00}});
    expectPixels(Picture::readPng(folder + "last.png"), {{8, 8, 0xFF0000}});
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
            show(layer(red, 90, 90), 0, 0, show(CScissorNode(50, 50), 0, 0, other))
            show(layer(white, 10, 10), 60, 0, other).SetGlobalZ(20000)
            texture = show(CRenderTexture(100, 100), 200, 150)
            texture.SetDesignSize(0, 0, 400, 400)  # A scene keeps the size that it has in the window.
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
    expectPixels(
        game.screen(),
        {{25, 25, 0x00FF00}, {199, 149, 0xFF0000}, {215, 105, 0xFFFFFF}, {240, 190, 0x0000FF}, {300, 190, 0x000000}});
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
