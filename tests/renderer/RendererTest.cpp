#include "renderer/Renderer.h"

#include <deque>

#include "DrawTest.h"
#include "math/Mat4.h"
#include "renderer/GLStateCache.h"
#include "renderer/RenderState.h"
#include "renderer/commands/CustomCommand.h"
#include "renderer/commands/GroupCommand.h"
#include "renderer/commands/QuadCommand.h"
#include "renderer/commands/commandPrints.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/textures/TextureAtlas.h"

using namespace engine;

namespace {

TexturedQuad quadAt(float x, float y, float side, const Color4B& color) {
    return {{{x, y + side, 0}, color, {0, 1}},
            {{x, y, 0}, color, {0, 0}},
            {{x + side, y + side, 0}, color, {1, 1}},
            {{x + side, y, 0}, color, {1, 0}}};
}

class RendererTest : public DrawTest {
protected:
    void SetUp() override {
        DrawTest::SetUp();
        renderer.initGLView();
        white = makeTexture(1, 1, {0xFFFFFFFF});
        state = GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_TEXTURE_COLOR_NO_MVP);
    }

    QuadCommand& add(const TexturedQuad& quad, float order = 0,
                     const BlendFunc& blend = BlendFunc::ALPHA_PREMULTIPLIED) {
        quads.push_back(quad);
        QuadCommand& command = commands.emplace_back();
        command.init(order, white->getName(), state, blend, &quads.back(), 1, Mat4::IDENTITY);
        renderer.addCommand(&command);
        return command;
    }

    uint64_t drawsOfRender() {
        renderer.drawnBatches = 0;
        renderer.render(false);
        return renderer.drawnBatches;
    }

    Renderer renderer;
    RefPtr<Texture2D> white;
    RefPtr<GLProgramState> state;
    std::deque<TexturedQuad> quads;
    std::deque<QuadCommand> commands;
};

/// Writes a letter down when it is drawn.
struct Letter : CustomCommand {
    Letter(char letter, std::string& log, float order = 0) {
        init(order);
        func = [letter, &log] { log += letter; };
    }
};

}  // namespace

TEST_F(RendererTest, DrawsNeighboursOfOneMaterialTogether) {
    for (int i = 0; i < 100; ++i) add(quadAt(i % 16, i / 16, 1, Color4B::RED));
    EXPECT_EQ(drawsOfRender(), 1u);
    EXPECT_TRUE(sameColor(pixel(3, 6), {1, 0, 0, 1}));
    EXPECT_TRUE(sameColor(pixel(5, 6), {0, 0, 0, 0}));

    for (int i = 0; i < 100; ++i) {
        add(quadAt(0, 0, 1, Color4B::RED), 0, i == 50 ? BlendFunc::ADDITIVE : BlendFunc::ALPHA_PREMULTIPLIED);
    }
    EXPECT_EQ(drawsOfRender(), 3u);

    for (int i = 0; i < 4; ++i) add(quadAt(0, 0, 1, Color4B::RED)).skipBatching = i == 1;
    EXPECT_EQ(drawsOfRender(), 3u);
}

TEST_F(RendererTest, QuadsMayBringTheirOwnIndices) {
    TexturedQuad quad = quadAt(0, 0, 16, Color4B::RED);
    const uint16_t upperLeftHalf[] = {0, 1, 2, 0, 0, 0};
    QuadCommand command;
    command.init(0, white->getName(), state, BlendFunc::DISABLE, &quad, 1, Mat4::IDENTITY, 0, upperLeftHalf);
    renderer.addCommand(&command);
    renderer.render(false);
    EXPECT_TRUE(sameColor(pixel(2, 13), {1, 0, 0, 1}));
    EXPECT_TRUE(sameColor(pixel(13, 2), {0, 0, 0, 0}));
}

TEST(CommandPrints, ShowOrderAndBits) {
    CustomCommand command;
    command.init(1.5f);
    const uint8_t bytes[] = {0x01, 0xC0};
    testing::internal::CaptureStdout();
    printID(command);
    printBits(bytes);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Command Depth: 1.500000\n1100000000000001\n");
}

TEST_F(RendererTest, HigherOrdersCoverLowerOnes) {
    add(quadAt(0, 0, 16, Color4B::BLUE), 1);
    add(quadAt(0, 0, 16, Color4B::RED), -1);
    add(quadAt(0, 0, 16, Color4B::GREEN), 0);
    renderer.render(false);
    EXPECT_TRUE(sameColor(pixel(8, 8), {0, 0, 1, 1}));
}

TEST_F(RendererTest, GroupsAreDrawnInTheirOrder) {
    std::string log;
    std::deque<Letter> letters;
    const auto addLetter = [&](char letter, float order, uint32_t flags, unsigned depth = 0, bool transparent = true) {
        Letter& command = letters.emplace_back(letter, log);
        command.depth = depth;
        command.RenderCommand::init(order, Mat4::IDENTITY, flags);
        command.transparent = transparent;
        renderer.addCommand(&command);
    };
    addLetter('l', 2, 0);
    addLetter('k', 1, 0);
    addLetter('b', -1, 0x10);
    addLetter('a', -3, 0);
    addLetter('j', 0, 0x20);
    addLetter('i', 0, 0);
    // Depths are unsigned: opaque things from the front, transparent ones from the back.
    addLetter('e', 0, 0x10, 3000000000u, false);
    addLetter('d', 0, 0x10, 7, false);
    addLetter('c', 0, 0x10, 5, false);
    addLetter('h', 0, 0x10, 5);
    addLetter('g', 0, 0x10, 7);
    addLetter('f', 0, 0x10, 3000000000u);
    renderer.render(false);
    EXPECT_EQ(log, "abcdefghijkl");
    renderer.render(false);
    EXPECT_EQ(log, "abcdefghijkl") << "what was drawn is forgotten";
}

TEST_F(RendererTest, AGroupIsDrawnInItsPlace) {
    std::string log;
    GroupCommand group;
    Letter before('a', log), inside('b', log, 5), behind('c', log);
    group.init(0);
    renderer.addCommand(&before);
    renderer.addCommand(&group);
    renderer.pushGroup(group.getRenderQueueID());
    renderer.addCommand(&inside);
    renderer.popGroup();
    renderer.addCommand(&behind);
    renderer.render(false);
    EXPECT_EQ(log, "abc");
}

TEST_F(RendererTest, AGroupLeavesTheStateAroundItAlone) {
    // Flat things amid solid ones, which need the depth test.
    GroupCommand group;
    CustomCommand flat, solid;
    bool depthTest = false, defaultDepthTest = false;
    solid.func = [&] {
        depthTest = GLStateCache::get(DrawSetting::DEPTH_TEST);
        defaultDepthTest = RenderState::StateBlock::defaultState().isDepthTest();
    };
    group.init(0, Mat4::IDENTITY, 0x10);
    solid.init(0, Mat4::IDENTITY, 0x10);
    group.transparent = solid.transparent = false;
    renderer.addCommand(&group);
    renderer.addCommand(&flat, group.getRenderQueueID());
    renderer.addCommand(&solid);
    renderer.render(false);
    EXPECT_TRUE(depthTest);
    EXPECT_TRUE(defaultDepthTest);
}

#ifndef NDEBUG
TEST_F(RendererTest, DebugBuildsNoticeStateThatChangedBehindTheMirror) {
    // The next group's command hides the traces, so only a look after each group finds them.
    CustomCommand culprit, helper;
    culprit.init(-1);
    culprit.func = [] { glDisable(GL_BLEND); };
    helper.init(0);
    helper.func = [] { glEnable(GL_BLEND); };
    renderer.addCommand(&culprit);
    renderer.addCommand(&helper);
    testing::internal::CaptureStdout();
    renderer.render(false);
    EXPECT_NE(testing::internal::GetCapturedStdout().find("GL state: blending is 0x0, not 0x1"), std::string::npos);
}
#endif

TEST_F(RendererTest, ThirtyTwoThousandVerticesAreNoLimit) {
    std::vector<TexturedQuad> many(20000, quadAt(0, 0, 1, Color4B::RED));
    many.back() = quadAt(4, 4, 1, Color4B::GREEN);
    QuadCommand command;
    command.init(0, white->getName(), state, BlendFunc::DISABLE, many.data(), 20000, Mat4::IDENTITY);
    renderer.addCommand(&command);
    EXPECT_EQ(drawsOfRender(), 3u);
    EXPECT_TRUE(sameColor(pixel(4, 4), {0, 1, 0, 1}));

    // Other triangles can't be split: they are left out, and the rest is drawn.
    std::vector<uint16_t> indices(60000, 0);
    TrianglesCommand large;
    large.init(0, white->getName(), state, BlendFunc::DISABLE, {&many[0].topLeft, indices.data(), 4, 60000},
               Mat4::IDENTITY);
    renderer.addCommand(&large);
    add(quadAt(6, 6, 1, Color4B::BLUE));
    EXPECT_EQ(drawsOfRender(), 1u);
    EXPECT_TRUE(sameColor(pixel(6, 6), {0, 0, 1, 1}));
}

TEST_F(RendererTest, TrianglesStayWhereTheyAreUntilTheyChange) {
    TexturedQuad quad = quadAt(0, 0, 1, Color4B::RED);
    Triangles triangles = Triangles::ofQuads(&quad, 1);
    TrianglesCommand command;
    Mat4 moved;
    Mat4::createTranslation(8, 0, 0, &moved);
    const auto drawnAt = [&](int x) {
        clear();
        command.init(0, white->getName(), state, BlendFunc::DISABLE, triangles, moved);
        triangles.verticesChanged = false;
        renderer.addCommand(&command);
        renderer.render(false);
        return pixel(x, 0).x == 1;
    };
    EXPECT_TRUE(drawnAt(8));
    Mat4::createTranslation(4, 0, 0, &moved);
    EXPECT_TRUE(drawnAt(8)) << "nobody said that it moved";
    command.setTransformChanged();
    EXPECT_TRUE(drawnAt(4));
    quad = quadAt(1, 0, 1, Color4B::RED);
    triangles.verticesChanged = true;
    EXPECT_TRUE(drawnAt(5));
}

TEST_F(RendererTest, AtlasKeepsItsQuadsInOrder) {
    const auto names = [](TextureAtlas& atlas) {
        std::string result;
        for (ssize_t i = 0; i < atlas.getTotalQuads(); ++i) {
            result += static_cast<char>(atlas.getQuads()[i].topLeft.color.r);
        }
        return result;
    };
    const auto make = [&](const char* letters) {
        TextureAtlas* atlas = TextureAtlas::create(white, 6);
        for (int i = 0; letters[i]; ++i) atlas->updateQuad(quadAt(i, 0, 1, {uint8_t(letters[i]), 0, 0, 255}), i);
        return atlas;
    };
    TextureAtlas* atlas = make("ABC");
    atlas->insertQuad(quadAt(0, 0, 1, {'n', 0, 0, 0}), 1);
    EXPECT_EQ(names(*atlas), "AnBC");
    atlas = make("ABCDE");
    atlas->moveQuadsFromIndex(3, 1, 1);
    EXPECT_EQ(names(*atlas), "ADBCE");
    atlas = make("ABCDE");
    atlas->moveQuadsFromIndex(1, 2, 3);
    EXPECT_EQ(names(*atlas), "ADEBC");
    atlas->removeQuadsAtIndex(1, 2);
    EXPECT_EQ(names(*atlas), "ABC");
    atlas->updateQuad({}, 6);  // Beyond the capacity.
    EXPECT_TRUE(atlas->resizeCapacity(2));
    EXPECT_EQ(names(*atlas), "AB");

    atlas = make("\xFF\xFF");
    state->apply(Mat4::IDENTITY);
    atlas->drawQuads();
    EXPECT_TRUE(sameColor(pixel(1, 0), {1, 0, 0, 1}));
    EXPECT_TRUE(sameColor(pixel(2, 0), {0, 0, 0, 0}));
}
