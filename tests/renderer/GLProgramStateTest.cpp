#include "renderer/programs/GLProgramState.h"

#include <fstream>

#include "DrawTest.h"
#include "base/DeleteQueue.h"
#include "math/Mat4.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/GLProgramStateCache.h"
#include "renderer/programs/ProgramKey.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

class GLProgramStateTest : public DrawTest {
protected:
    /// Its colour is the sum of the three pictures, each with its weight.
    GLProgram* const program = GLProgram::createWithByteArrays(
        "attribute vec4 a_position; void main() { gl_Position = CC_PMatrix * a_position; }", R"(
            uniform sampler2D u_first, u_second, u_third;
            uniform float u_weights[2];
            uniform int u_weight;
            void main() {
                vec2 place = vec2(0.5);
                gl_FragColor = texture2D(u_first, place) * u_weights[0] + texture2D(u_second, place) * u_weights[1]
                    + texture2D(u_third, place) * float(u_weight);
            }
        )");
    const RefPtr<Texture2D> red = makeTexture(1, 1, {0xFF000000});
    const RefPtr<Texture2D> green = makeTexture(1, 1, {0x00FF0000});
    const RefPtr<Texture2D> blue = makeTexture(1, 1, {0x0000FF00});

    static Vec4 draw(GLProgramState* state) {
        clear();
        drawQuad(size, size, Vec4::ONE, [&] { state->apply(Mat4::IDENTITY); });
        return pixel(8, 8);
    }
};

TEST_F(GLProgramStateTest, EachSamplerKeepsItsUnit) {
    GLProgramState* state = GLProgramState::create(program);
    float weights[] = {1, 0.4f};
    state->setUniformFloatv("u_weights", 2, weights);
    state->setUniformInt("u_weight", 1);
    state->setUniformTexture("u_first", green);
    state->setUniformTexture("u_second", green);
    state->setUniformTexture("u_first", red);

    // The copy goes on where the state was.
    GLProgramState* copy = state->clone();
    copy->setUniformTexture("u_third", blue);
    EXPECT_TRUE(sameColor(draw(copy), {1, 0.4f, 1, 0}));
    state->setUniformTexture("u_third", green);
    EXPECT_TRUE(sameColor(draw(state), {1, 1, 0, 0}));
    EXPECT_TRUE(sameColor(draw(copy), {1, 0.4f, 1, 0}));

    // The array is the caller's: what it holds at the draw counts.
    weights[1] = 0.6f;
    EXPECT_TRUE(sameColor(draw(copy), {1, 0.6f, 1, 0}));

    // Material files know no integers.
    copy->setUniformFloat("u_weight", 0);
    EXPECT_TRUE(sameColor(draw(copy), {1, 0.6f, 0, 0}));
}

TEST_F(GLProgramStateTest, HoldsItsTextures) {
    GLProgramState* state = GLProgramState::create(program);
    RefPtr<Texture2D> texture = makeTexture(1, 1, {0xFF000000});
    state->setUniformTexture("u_first", texture);
    texture = nullptr;
    DeleteQueue::getInstance().flush();
    EXPECT_TRUE(sameColor(draw(state), Vec4::ZERO));  // no weights yet
    const float weights[] = {1, 0};
    state->setUniformFloatv("u_weights", 2, weights);
    EXPECT_TRUE(sameColor(draw(state), {1, 0, 0, 0}));
}

TEST_F(GLProgramStateTest, AContainerKeepsItsUniformsToItself) {
    GLProgramState* container = GLProgramState::create(program);
    container->setUniformFloat("u_unknown", 1);
    EXPECT_FALSE(container->getUniformValue("u_unknown"));

    container->setAddsMissingUniforms(true);
    container->setUniformVec4("u_color", Vec4(0.2f, 0.4f, 0.6f, 1));
    container->setUniformFloat("u_unknown", 1);
    GLProgramState* copy = container->clone();

    EXPECT_FALSE(GLProgramState::create(program)->getUniformValue("u_color"));
    EXPECT_FALSE(copy->getUniformValue(-1));
    EXPECT_EQ(copy->getUniformValue("u_color")->getUniform()->type, unsigned(GL_FLOAT_VEC4));

    GLProgram* colored = GLProgramCache::getInstance()->getGLProgram(ProgramKey::POSITION_U_COLOR);
    GLProgramState* target = GLProgramState::create(colored);
    copy->copyUniformValuesTo(target);
    EXPECT_FALSE(target->getUniformValue("u_unknown"));
    EXPECT_TRUE(sameColor(draw(target), Vec4(0.2f, 0.4f, 0.6f, 1)));
}

TEST_F(GLProgramStateTest, ResolversGiveUniformsTheirValueFromTheNode) {
    struct Resolver : GLProgramState::AutoBindingResolver {
        explicit Resolver(std::string known) : known(std::move(known)) {}
        bool resolveAutoBinding(GLProgramState*, Node*, const std::string& uniform,
                                const std::string& binding) override {
            asked += uniform + " ";
            return binding == known;
        }
        std::string known, asked;
    };
    Resolver first("POSITION"), second("COLOR");
    Node* node = reinterpret_cast<Node*>(&first);  // only handed on

    GLProgramState* state = GLProgramState::create(program);
    state->setParameterAutoBinding("u_weight", "POSITION");
    EXPECT_EQ(first.asked, "");
    state->setNodeBinding(node);
    state->setParameterAutoBinding("u_weights", "COLOR");
    EXPECT_EQ(first.asked, "u_weight u_weights ");
    EXPECT_EQ(second.asked, "u_weights ");
    EXPECT_FALSE(state->clone()->getNodeBinding());
}

TEST_F(GLProgramStateTest, CachesDropWhatNobodyElseHolds) {
    GLProgramCache* programs = GLProgramCache::getInstance();
    GLProgramStateCache* states = GLProgramStateCache::getInstance();
    const size_t builtIn = programs->size();
    programs->addGLProgram(program, "Custom");
    programs->addGLProgram(program, "CustomNormalLit");

    const RefPtr<GLProgramState> shared = GLProgramState::getOrCreateWithGLProgramName("Custom");
    EXPECT_EQ(shared, GLProgramState::getOrCreateWithGLProgram(program));
    EXPECT_EQ(shared->getReferenceCount(), 2u);
    EXPECT_FALSE(GLProgramState::getOrCreateWithGLProgramName("Unknown"));
    states->removeUnusedGLProgramState();
    EXPECT_EQ(shared, states->getGLProgramState(program));

    programs->removeNormalPrograms();
    EXPECT_FALSE(programs->getGLProgram("CustomNormalLit"));
    programs->removeUnusedGLPrograms();
    EXPECT_EQ(programs->size(), builtIn + 1);
    states->removeAllGLProgramState();
}

TEST_F(GLProgramStateTest, ProgramsFromFilesAreMadeOnceForEachSetOfDefines) {
    const std::string vertexFile = tempFolder() + "quad.vert", fragmentFile = testing::TempDir() + "quad.frag";
    std::ofstream(vertexFile) << "attribute vec4 a_position; void main() { gl_Position = CC_PMatrix * a_position; }";
    std::ofstream(fragmentFile) << "void main() { gl_FragColor = vec4(BRIGHTNESS); }";

    GLProgramState* shared = GLProgramState::getOrCreateWithShaders(vertexFile, fragmentFile, "BRIGHTNESS 1.0");
    ASSERT_TRUE(shared);
    EXPECT_TRUE(sameColor(draw(shared), Vec4::ONE));
    EXPECT_EQ(shared, GLProgramState::getOrCreateWithShaders(vertexFile, fragmentFile, "BRIGHTNESS 1.0"));
    GLProgramState* own = GLProgramState::getOrCreateWithShaders(vertexFile, fragmentFile, "BRIGHTNESS 1.0", false);
    EXPECT_NE(own, shared);
    EXPECT_EQ(own->getGLProgram(), shared->getGLProgram());
    GLProgramState* darker = GLProgramState::getOrCreateWithShaders(vertexFile, fragmentFile, "BRIGHTNESS 0.5");
    EXPECT_TRUE(sameColor(draw(darker), Vec4::ONE * 0.5f));
    EXPECT_FALSE(GLProgramState::getOrCreateWithShaders("missing.vert", fragmentFile, ""));
    GLProgramStateCache::getInstance()->removeAllGLProgramState();
}

TEST_F(GLProgramStateTest, BuiltInProgramsSurviveTheirReload) {
    GLProgramState* state = GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_U_COLOR);
    state->setUniformVec4("u_color", Vec4::ONE);
    const unsigned before = state->getGLProgram()->getProgram();
    GLProgramCache::getInstance()->reloadDefaultGLPrograms();
    EXPECT_NE(state->getGLProgram()->getProgram(), before);
    EXPECT_TRUE(sameColor(draw(state), Vec4::ONE));
}

}  // namespace
