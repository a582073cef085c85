#include <deque>
#include <fstream>

#include "DrawTest.h"
#include "base/AutoreleasePool.h"
#include "base/Configuration.h"
#include "base/DeleteQueue.h"
#include "math/BlendFunc.h"
#include "math/Mat4.h"
#include "renderer/Renderer.h"
#include "renderer/buffers/MeshIndexData.h"
#include "renderer/buffers/Primitive.h"
#include "renderer/commands/MeshCommand.h"
#include "renderer/commands/PrimitiveCommand.h"
#include "renderer/gl.h"
#include "renderer/materials/Material.h"
#include "renderer/materials/VertexAttribBinding.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "support/Picture.h"
#include "support/damage.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

using StateBlock = RenderState::StateBlock;
const Vec4 yellow(1, 1, 0, 1);

Mat4 movedBy(float x) {
    Mat4 matrix;
    Mat4::createTranslation(x, 0, 0, &matrix);
    return matrix;
}

struct Vertex {
    Vec3 position, normal;
    Vec2 texCoord;
};

/// With vertex arrays off and on. A mesh is a quarter of the picture wide, from the left edge, and as high.
class MeshTest : public DrawTest, public testing::WithParamInterface<bool> {
protected:
    void SetUp() override {
        Configuration::getInstance()->updateDictValue("gl.supports_vao", Value(GetParam()));
        DrawTest::SetUp();
        renderer.initGLView();
        white = makeTexture(1, 1, {0xFFFFFFFF});
        mesh = makeMesh();
    }
    void TearDown() override {
        commands.clear();
        mesh = nullptr;
        DrawTest::TearDown();
        Configuration::getInstance()->updateDictValue("gl.supports_vao", Value(false));
    }

    static RefPtr<MeshIndexData> makeMesh() {
        const Vertex vertices[] = {
            {{0, 0, 0}, {}, {0, 0}}, {{4, 0, 0}, {}, {1, 0}}, {{0, 16, 0}, {}, {0, 1}}, {{4, 16, 0}, {}, {1, 1}}};
        VertexBuffer* vertexBuffer = VertexBuffer::create(sizeof(Vertex), 4, GL_STATIC_DRAW);
        vertexBuffer->updateVertices(vertices, 4, 0);
        const uint16_t indices[] = {0, 1, 2, 3, 2, 1};
        IndexBuffer* indexBuffer = IndexBuffer::create(IndexBuffer::BITS_16, 6, GL_STATIC_DRAW);
        indexBuffer->updateIndices(indices, 6, 0);
        return MeshIndexData::create(
            indexBuffer, MeshVertexData::create(vertexBuffer, {{3, GL_FLOAT, GLProgram::SLOT_POSITION, 12},
                                                               {3, GL_FLOAT, GLProgram::SLOT_NORMAL, 12},
                                                               {2, GL_FLOAT, GLProgram::SLOT_TEX_COORD, 8}}));
    }
    static GLProgramState* makeState(GLProgram* program = nullptr) {
        if (!program)
            program =
                GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_TEXTURE_U_COLOR)->getGLProgram();
        GLProgramState* state = GLProgramState::create(program);
        state->setVertexAttribPointer("a_position", 3, GL_FLOAT, false, sizeof(Vertex), nullptr);
        state->setVertexAttribPointer("a_texCoord", 2, GL_FLOAT, false, sizeof(Vertex), reinterpret_cast<void*>(24));
        return state;
    }

    static unsigned vertexBufferOf(const MeshIndexData& data) {
        return data.getMeshVertexData()->getVertexBuffer()->getVBO();
    }

    MeshCommand& add(const MeshIndexData& data, GLProgramState* state, float x, const Vec4& color) {
        MeshCommand& command = commands.emplace_back();
        command.init(0, white->getName(), state, nullptr, vertexBufferOf(data), data.getIndexBuffer()->getVBO(),
                     GL_TRIANGLES, GL_UNSIGNED_SHORT, 6, movedBy(x));
        command.setDisplayColor(color);
        renderer.addCommand(&command);
        return command;
    }
    MeshCommand& add(Material* material, float x, const Vec4& color) {
        MeshCommand& command = commands.emplace_back();
        command.init(0, material, vertexBufferOf(*mesh), mesh->getIndexBuffer()->getVBO(), GL_TRIANGLES,
                     GL_UNSIGNED_SHORT, 6, movedBy(x));
        command.setDisplayColor(color);
        renderer.addCommand(&command);
        return command;
    }
    void expectQuarters(const Vec4& first, const Vec4& second, const Vec4& third, const Vec4& fourth) {
        renderer.render(false);
        EXPECT_TRUE(sameColor(pixel(2, 8), first));
        EXPECT_TRUE(sameColor(pixel(6, 8), second));
        EXPECT_TRUE(sameColor(pixel(10, 8), third));
        EXPECT_TRUE(sameColor(pixel(14, 8), fourth));
    }

    Renderer renderer;
    RefPtr<Texture2D> white;
    RefPtr<MeshIndexData> mesh;
    std::deque<MeshCommand> commands;
};
INSTANTIATE_TEST_SUITE_P(VertexArrays, MeshTest, testing::Bool());

}  // namespace

TEST_P(MeshTest, NeighboursAreDrawnWithTheirOwnColourAndPlace) {
    GLProgramState* state = makeState();
    const RefPtr<MeshIndexData> narrow = makeMesh();
    narrow->getMeshVertexData()->getVertexBuffer()->updateVertices(std::vector<Vertex>(4).data(), 4, 0);
    for (int frame = 0; frame < 2; ++frame) {
        commands.clear();
        for (MeshCommand* command :
             {&add(*mesh, state, 0, red), &add(*mesh, state, 4, green), &add(*mesh, state, 8, blue)}) {
            command->genMaterialID(white->getName(), state, vertexBufferOf(*mesh), 0, BlendFunc::DISABLE);
        }
        commands[1].skipBatching = frame == 1;
        // Without a material id it must not take the buffers of the one before.
        add(*narrow, state, 0, blue).depth = 2;
        add(*mesh, state, 12, yellow).depth = 1;
        expectQuarters(red, green, blue, yellow);
    }
}

TEST_P(MeshTest, CopiesInOneMeshHaveTheirOwnMatrices) {
    GLProgram* program = GLProgram::createWithByteArrays(
        "attribute vec4 a_position; attribute mat4 a_instanceMatrix;"
        "void main() { gl_Position = CC_PMatrix * a_instanceMatrix * a_position; }",
        "void main() { gl_FragColor = vec4(1.0, 0.0, 0.0, 1.0); }");
    const MeshInstance copies[] = {{movedBy(8), {}}, {movedBy(0), {}}};
    VertexBuffer* buffer = VertexBuffer::create(sizeof(MeshInstance), 2, GL_STATIC_DRAW);
    buffer->updateVertices(copies, 2, 0);
    add(*mesh, makeState(program), 0, red).setInstanceData(buffer->getVBO(), 2);
    expectQuarters(red, none, red, none);
}

TEST_P(MeshTest, APassForEachLayer) {
    GLProgramState* state = makeState();
    Material* material = Material::createWithGLStateProgram(state);
    Technique* technique = material->getTechnique();
    technique->getPassByIndex(0)->setVertexAttribBinding(VertexAttribBinding::create(mesh, state));
    technique->getPassByIndex(0)->setTexture(white);
    add(material, 0, red);
    add(material, 4, green);
    expectQuarters(red, green, none, none);

    // The second one adds its own texture to what the first has drawn.
    Pass* second = technique->getPassByIndex(0)->clone();
    second->setTexture(makeTexture(1, 1, {0x00FF00FF}));
    second->getStateBlock()->setBlendFunc(BlendFunc::ADDITIVE, true);
    second->getGLProgramState()->setUniformVec4("u_color", Vec4::ONE);
    technique->addPass(second);
    technique->addPass(Pass::create(technique));  // Without a program it draws nothing.
    Pass* first = technique->getPassByIndex(0);
    first->setTexture(makeTexture(1, 1, {0xFF0000FF}));
    clear();
    add(material, 0, Vec4::ONE);
    add(material, 8, Vec4::ONE);
    expectQuarters(yellow, none, yellow, none);
}

TEST_P(MeshTest, BindingsAreSharedWhileTheyLive) {
    GLProgramState* state = makeState();
    VertexAttribBinding* binding = VertexAttribBinding::create(mesh, state);
    EXPECT_EQ(VertexAttribBinding::create(mesh, state), binding);
    EXPECT_NE(VertexAttribBinding::create(mesh, makeState()), binding);
    EXPECT_EQ(binding->getVertexAttribsFlags(), 0b101u) << "the program reads no normals";
    EXPECT_EQ(binding->getVertexAttribValue("a_normal"), nullptr);
    EXPECT_NE(binding->getVertexAttribValue("a_texCoord"), nullptr);

    // What is about to be deleted isn't given out again.
    PoolManager::getInstance()->getCurrentPool()->clear();
    const RefPtr<GLProgramState> kept = makeState();
    binding = VertexAttribBinding::create(mesh, kept);
    PoolManager::getInstance()->getCurrentPool()->clear();
    EXPECT_NE(VertexAttribBinding::create(mesh, kept), binding);
}

TEST_P(MeshTest, PrimitivesDrawAPartOfTheirIndices) {
    VertexData* vertices = VertexData::create();
    vertices->setStream(mesh->getMeshVertexData()->getVertexBuffer(),
                        {false, 0, GLProgram::SLOT_POSITION, GL_FLOAT, 3});
    const uint32_t indices[] = {0, 0, 0, 0, 1, 2, 3, 2, 1};
    IndexBuffer* indexBuffer = IndexBuffer::create(IndexBuffer::BITS_32, 9, GL_STATIC_DRAW);
    indexBuffer->updateIndices(indices, 9, 0);
    GLProgramState* state = GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_TEXTURE_U_COLOR);
    state->setUniformVec4("u_color", red);

    EXPECT_EQ(Primitive::create(nullptr, indexBuffer, GL_TRIANGLES), nullptr);
    Primitive* whole = Primitive::create(vertices, indexBuffer, GL_TRIANGLES);
    whole->setStart(3);
    whole->setCount(6);
    Primitive* withoutIndices = Primitive::create(vertices, nullptr, GL_TRIANGLE_STRIP);
    withoutIndices->setCount(4);
    PrimitiveCommand first, second;
    first.init(0, white->getName(), state, BlendFunc::DISABLE, whole, Mat4::IDENTITY);
    second.init(0, white->getName(), state, BlendFunc::DISABLE, withoutIndices, movedBy(8));
    renderer.addCommand(&first);
    renderer.addCommand(&second);
    expectQuarters(red, none, red, none);
    EXPECT_EQ(renderer.drawnVertices, 10u);
}

TEST_P(MeshTest, MaterialsKeepOneTechniqueCurrent) {
    const auto add = [](Material* material, const char* name) {
        Technique* technique = Technique::create(material);
        technique->setName(name);
        material->addTechnique(technique);
        return technique;
    };
    Material* material = Material::createWithGLStateProgram(makeState());
    Technique* plain = material->getTechnique();
    Technique* glow = add(material, "glow");
    EXPECT_EQ(material->getTechnique(), plain);
    material->setTechnique("glow");
    material->setTechnique("unknown");
    EXPECT_EQ(material->getTechnique(), glow);

    Material* copy = material->clone();
    EXPECT_EQ(copy->getTechnique(), copy->getTechniqueByIndex(1));
    EXPECT_EQ(copy->getTechnique()->getParent(), copy);
    EXPECT_NE(copy->getTechniqueByIndex(0)->getPassByIndex(0)->getGLProgramState(),
              plain->getPassByIndex(0)->getGLProgramState());

    material->removeTechnique(glow);
    EXPECT_EQ(material->getTechnique(), plain);
    add(material, "last");
    material->removeTechnique(plain);
    EXPECT_EQ(material->getTechnique(), nullptr);
    EXPECT_TRUE(Material::createWithProperties(nullptr)->isPlaceholder());
}

TEST_P(MeshTest, ATechniqueStaysWithTheMaterialItWentTo) {
    const RefPtr<Material> heir = Material::createWithProperties(nullptr);
    Material* removing = Material::createWithGLStateProgram(makeState());
    Material* dying = Material::createWithGLStateProgram(makeState());
    heir->addTechnique(removing->getTechnique());
    heir->addTechnique(dying->getTechnique());
    removing->removeTechnique(removing->getTechnique());
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
    for (const Technique* technique : heir->getTechniques()) EXPECT_EQ(technique->getParent(), heir.get());
}

TEST_P(MeshTest, APassWithoutAProgramTakesThatOfTheTarget) {
    GLProgramState* state = makeState();
    state->setUniformVec4("u_color", green);
    const struct Target {
        GLProgramState* state;
        GLProgramState* getGLProgramState() const { return state; }
    } node{state};
    Material* material = Material::createWithGLStateProgram(nullptr);
    Pass* pass = material->getTechnique()->getPassByIndex(0);
    pass->setTexture(white);
    pass->setVertexAttribBinding(VertexAttribBinding::create(mesh, state));
    add(material, 0, green);
    expectQuarters(none, none, none, none);

    material->setTarget(&node);
    add(material, 0, green);
    expectQuarters(green, none, none, none);
}

TEST_P(MeshTest, AStateWithoutShadersIsNoErrorOfGL) {
    GLProgramState* container = GLProgramState::create(RefPtr<GLProgram>::adopt(new GLProgram));
    Material::createWithGLStateProgram(container);
    EXPECT_EQ(container->getAttribLocation("a_position"), -1);
    EXPECT_EQ(glGetError(), unsigned(GL_NO_ERROR));
}

TEST_P(MeshTest, MaterialFilesSayHowToDraw) {
    const std::string& folder = tempFolder();
    std::ofstream(folder + "tint.vert")
        << "attribute vec4 a_position; attribute vec2 a_texCoord; varying vec2 v_texCoord;"
           "void main() { v_texCoord = a_texCoord; gl_Position = CC_MVPMatrix * a_position; }";
    std::ofstream(folder + "tint.frag")
        << "varying vec2 v_texCoord; uniform sampler2D u_stone; uniform vec2 u_factors; uniform float u_blue;"
           "void main() { gl_FragColor = texture2D(u_stone, v_texCoord * 4.0) * vec4(u_factors, u_blue, TINT); }";
    Picture{2, 1, {0xFFFF00, 0xFFFF00}}.writePng(folder + "stone.png");
    std::ofstream(folder + "stone.material")
        << "material stone {\n"
        << "technique tinted {\n renderState {\n depthTest = false\n }\n pass {\n"
        << "shader {\n vertexShader = " << folder << "tint.vert\n fragmentShader = " << folder
        << "tint.frag\n defines = TINT 1.0\n u_factors = 1.0,0.5\n u_blue = 1\n u_other = ${unknown}\n"
        << "sampler u_stone {\n path = " << folder << "stone.png\n mipmap = TRUE\n wrapS = repeat\n }\n }\n"
        << "renderState {\n cullFace = true\n blend = ${unknown}\n }\n"
        << "other {\n }\n renderState {\n blend = false\n }\n }\n }\n"
        << "technique second {\n }\n }\n";
    Material* material = Material::createWithFilename(folder + "stone.material");
    ASSERT_NE(material, nullptr);
    EXPECT_EQ(material->getName(), "stone");
    EXPECT_EQ(material->getTechniqueCount(), 2);
    EXPECT_EQ(material->getTechnique()->getName(), "tinted");
    EXPECT_FALSE(material->getStateBlock()->isDepthTest());
    Pass* pass = material->getTechnique()->getPassByIndex(0);
    EXPECT_TRUE(pass->getStateBlock()->isCullFace());
    EXPECT_TRUE(pass->getStateBlock()->isBlend()) << "nothing is read after a block that isn't known";

    GLProgramState* state = pass->getGLProgramState();
    ASSERT_NE(state, nullptr);
    const Texture2D::TexParams parameters = state->getUniformValue("u_stone")->getTexture()->getTexParameters();
    EXPECT_EQ(parameters.minFilter, unsigned(GL_LINEAR_MIPMAP_NEAREST));
    EXPECT_EQ(parameters.wrapS, unsigned(GL_REPEAT));
    EXPECT_EQ(parameters.wrapT, unsigned(GL_CLAMP_TO_EDGE));
    pass->setVertexAttribBinding(VertexAttribBinding::create(mesh, state));
    add(material, 0, red);
    expectQuarters({1, 0.5f, 0, 1}, none, none, none);

    EXPECT_EQ(Material::createWithFilename(folder + "missing.material"), nullptr);
}

TEST_P(MeshTest, MaterialFilesSurviveDamage) {
    const std::string path = tempFolder() + "damaged.material";
    const auto read = [&](const std::string& bytes) {
        std::ofstream(path) << bytes;
        const Material* material = Material::createWithFilename(path);
        return material && material->getTechniqueCount() == 2;
    };
    damage(
        "material stone {\n ${mode} = true\n renderState {\n blendSrc = SRC_ALPHA\n cullFace = ${mode}\n }\n"
        "technique first {\n pass {\n shader {\n defines = A\n }\n renderState {\n depthFunc = less\n }\n }\n }\n"
        "// The same again.\n technique second : first {\n }\n }\n",
        read);
}
