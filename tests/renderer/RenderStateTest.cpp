#include "renderer/GLStateCache.h"
#include "renderer/RenderState.h"

#include "DrawTest.h"
#include "math/BlendFunc.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"

using namespace engine;

namespace {

using RenderStateTest = DrawTest;
using StateBlock = RenderState::StateBlock;

struct TestState : RenderState {
    using RenderState::cloneInto;
};

TEST_F(RenderStateTest, WordsOfMaterialFiles) {
    const struct {
        const char *key, *value;
        unsigned (*read)(const StateBlock&);
        unsigned expected;
    } cases[] = {
        {"blend", "TRUE", [](const StateBlock& b) { return unsigned(b.isBlend()); }, false},
        {"blendSrc", "one_minus_src_alpha", [](const StateBlock& b) { return b.getBlendSource(); },
         GL_ONE_MINUS_SRC_ALPHA},
        {"blendDst", "CONSTANT_COLOR", [](const StateBlock& b) { return b.getBlendDestination(); }, GL_ONE},
        {"cullFace", "true", [](const StateBlock& b) { return unsigned(b.isCullFace()); }, true},
        {"cullFaceSide", "Front", [](const StateBlock& b) { return b.getCullFaceSide(); }, GL_FRONT},
        {"frontFace", "CW", [](const StateBlock& b) { return b.getFrontFace(); }, GL_CW},
        {"depthTest", "True", [](const StateBlock& b) { return unsigned(b.isDepthTest()); }, false},
        {"depthWrite", "true", [](const StateBlock& b) { return unsigned(b.isDepthWrite()); }, true},
        {"depthFunc", "lequal", [](const StateBlock& b) { return b.getDepthFunction(); }, GL_LEQUAL},
        {"depthFunc", "SOMETIMES", [](const StateBlock& b) { return b.getDepthFunction(); }, GL_LESS},
        {"colorWrite", "false", [](const StateBlock& b) { return unsigned(b.isBlend()); }, true},
    };
    for (const auto& test : cases) {
        StateBlock* block = StateBlock::create();
        block->setState(test.key, test.value);
        EXPECT_EQ(test.read(*block), test.expected) << test.key << " " << test.value;
    }
}

TEST_F(RenderStateTest, EveryPassSeesWhatChangesAboveIt) {
    TestState material, technique, firstPass, secondPass;
    technique.setParent(&material);
    firstPass.setParent(&technique);
    secondPass.setParent(&technique);
    material.getStateBlock()->forceAll();
    secondPass.getStateBlock()->setDepthTest(true, true);

    for (const bool culls : {true, false, true}) {
        technique.getStateBlock()->setCullFace(culls, true);
        material.getStateBlock()->setDepthTest(!culls, true);
        firstPass.bind();
        EXPECT_EQ(glIsEnabled(GL_CULL_FACE), culls);
        EXPECT_EQ(glIsEnabled(GL_DEPTH_TEST), !culls);
        StateBlock::restore();
        secondPass.bind();
        EXPECT_EQ(glIsEnabled(GL_CULL_FACE), culls);
        EXPECT_TRUE(glIsEnabled(GL_DEPTH_TEST));
    }

    // A block that takes the place of another counts too, however old it is.
    const RefPtr<StateBlock> old = material.getStateBlock();
    TestState other;
    other.getStateBlock()->forceAll();
    other.getStateBlock()->setDepthFunction(GL_ALWAYS, true);
    material.setStateBlock(other.getStateBlock());
    firstPass.bind();
    EXPECT_EQ(getGLInteger(GL_DEPTH_FUNC), unsigned(GL_ALWAYS));
    material.setStateBlock(old);
    firstPass.bind();
    EXPECT_EQ(getGLInteger(GL_DEPTH_FUNC), unsigned(GL_LEQUAL));
    StateBlock::restore();
}

TEST_F(RenderStateTest, RestoresAllButTheBlendFactors) {
    StateBlock* block = StateBlock::create();
    block->setBlend(false, false);
    block->setBlendFunc(BlendFunc::ADDITIVE, false);
    block->setCullFace(true, false);
    block->setCullFaceSide(GL_FRONT, false);
    block->setDepthFunction(GL_GREATER, false);
    block->bind();
    EXPECT_FALSE(glIsEnabled(GL_BLEND));
    EXPECT_EQ(getGLInteger(GL_DEPTH_FUNC), unsigned(GL_GREATER));

    StateBlock::restore();
    EXPECT_TRUE(glIsEnabled(GL_BLEND));
    EXPECT_FALSE(glIsEnabled(GL_CULL_FACE));
    EXPECT_EQ(getGLInteger(GL_CULL_FACE_MODE), unsigned(GL_BACK));
    EXPECT_EQ(getGLInteger(GL_DEPTH_FUNC), unsigned(GL_LEQUAL));
    EXPECT_EQ(getGLInteger(GL_BLEND_SRC), unsigned(GL_SRC_ALPHA));
}

TEST_F(RenderStateTest, TheMirrorNoticesForeignChanges) {
    GLStateCache::set(DrawSetting::DEPTH_WRITE, true);
    glDepthMask(GL_FALSE);
    EXPECT_FALSE(GLStateCache::matchesGL());
    GLStateCache::forgetDrawSettings();
    GLStateCache::set(DrawSetting::DEPTH_WRITE, true);
    EXPECT_EQ(getGLInteger(GL_DEPTH_WRITEMASK), 1u);
}

}  // namespace
