#include "renderer/programs/GLProgram.h"

#include "DrawTest.h"
#include "math/Mat4.h"
#include "renderer/GLStateCache.h"
#include "renderer/SceneView.h"
#include "renderer/gl.h"
#include "renderer/programs/shaderCode.h"

using namespace engine;

namespace {

using GLProgramTest = DrawTest;

constexpr char vertexText[] = "attribute vec4 a_position; void main() { gl_Position = CC_PMatrix * a_position; }";

std::vector<float> uniformOf(const GLProgram& program, const char* name, int count) {
    std::vector<float> values(count);
    glGetUniformfv(program.getProgram(), program.getUniformLocation(name), values.data());
    return values;
}

TEST_F(GLProgramTest, DefinesStandBeforeTheText) {
    constexpr char fragmentText[] = R"(
        #ifdef ON
        void main() { gl_FragColor = vec4(VALUE); }
        #endif
    )";
    for (const char* defines : {"ON;VALUE 0.5", ";;ON;;VALUE 0.5;"}) {
        GLProgram* program = GLProgram::createWithByteArrays(vertexText, fragmentText, defines);
        ASSERT_TRUE(program);
        clear();
        drawQuad(size, size, Vec4::ONE, [&] {
            program->use();
            program->setUniformsForBuiltins();
        });
        EXPECT_TRUE(sameColor(pixel(8, 8), Vec4::ONE * 0.5f));
    }
}

TEST_F(GLProgramTest, WhatFailsGivesNoProgram) {
    EXPECT_FALSE(GLProgram::createWithByteArrays("nonsense", "void main() {}"));
    EXPECT_FALSE(GLProgram::createWithByteArrays(vertexText, "nonsense"));
    // Both compile, but nothing gives the fragments their colour.
    EXPECT_FALSE(GLProgram::createWithByteArrays(vertexText, "varying vec4 c; void main() { gl_FragColor = c; }"));
    EXPECT_FALSE(GLProgram::createWithFilenames("/no/such.vert", "/no/such.frag"));
}

TEST_F(GLProgramTest, SendsOnlyWhatChanges) {
    constexpr char fragmentText[] =
        "uniform vec4 u_many[3]; uniform float u_one; void main() { gl_FragColor = u_many[2] + u_many[1] * u_one; }";
    GLProgram* program = GLProgram::createWithByteArrays(vertexText, fragmentText);
    GLProgram* other = GLProgram::createWithByteArrays(vertexText, fragmentText);
    EXPECT_FALSE(program->getUniform("u_many[0]"));
    EXPECT_FALSE(program->getUniform("CC_PMatrix"));
    const Uniform* many = program->getUniform("u_many");
    ASSERT_TRUE(many);
    EXPECT_EQ(many->size, 3);

    const int one = program->getUniformLocation("u_one");
    program->setUniformLocationWith1f(one, 2);
    glUniform1f(one, 5);  // behind its back: a call that isn't needed would show
    program->setUniformLocationWith1f(one, 2);
    EXPECT_EQ(uniformOf(*program, "u_one", 1)[0], 5);
    program->setUniformLocationWith1f(one, 3);
    EXPECT_EQ(uniformOf(*program, "u_one", 1)[0], 3);

    // A longer array after a shorter one, and a shorter one after that.
    const float ones[12] = {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}, zeros[12] = {};
    program->setUniformLocationWith4fv(many->location, ones, 1);
    program->setUniformLocationWith4fv(many->location, ones, 3);
    program->setUniformLocationWith4fv(many->location, zeros, 2);
    EXPECT_EQ(uniformOf(*program, "u_many[1]", 4)[0], 0);
    EXPECT_EQ(uniformOf(*program, "u_many[2]", 4)[0], 1);

    // A value reaches its own program, whichever is in use.
    other->use();
    program->setUniformLocationWith1f(one, 7);
    EXPECT_EQ(uniformOf(*program, "u_one", 1)[0], 7);
    EXPECT_EQ(uniformOf(*other, "u_one", 1)[0], 0);
}

TEST_F(GLProgramTest, BuiltInUniformsFollowTheScene) {
    constexpr char fragmentText[] = R"(
        void main() {
            gl_FragColor = CC_Time + CC_SinTime + CC_CosTime + CC_Random01 + CC_MVMatrix[3] + CC_MVPMatrix[3]
                + CC_CameraViewMatrix[3] + vec4(CC_NormalMatrix[0], 0.0) + texture2D(CC_Texture2, CC_Time.xy);
        }
    )";
    const SceneView untouched = sceneView;
    static const Mat4 cameraView(1, 0, 0, 5, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1);
    sceneView.cameraView = []() -> const Mat4* { return &cameraView; };
    sceneView.runningTime = [] { return 3602.0f; };

    GLProgram* program = GLProgram::createWithByteArrays(vertexText, fragmentText);
    ASSERT_TRUE(program);
    Mat4 modelView;
    Mat4::createScale(2, 4, 8, &modelView);
    modelView.m[12] = 8;
    program->use();
    program->setUniformsForBuiltins(modelView);

    using Floats = std::vector<float>;
    EXPECT_EQ(uniformOf(*program, "CC_Time", 4), (Floats{0.2f, 2, 4, 8}));
    EXPECT_FLOAT_EQ(uniformOf(*program, "CC_SinTime", 4)[3], std::sin(2.0f));
    EXPECT_FLOAT_EQ(uniformOf(*program, "CC_CosTime", 4)[3], std::cos(2.0f));
    EXPECT_EQ(uniformOf(*program, "CC_MVMatrix", 16)[12], 8);
    EXPECT_EQ(uniformOf(*program, "CC_MVPMatrix", 16)[0], 0.25f);
    EXPECT_EQ(uniformOf(*program, "CC_MVPMatrix", 16)[12], 0);
    EXPECT_EQ(uniformOf(*program, "CC_CameraViewMatrix", 16)[12], 5);
    EXPECT_EQ(uniformOf(*program, "CC_NormalMatrix", 9), (Floats{0.5f, 0, 0, 0, 0.25f, 0, 0, 0, 0.125f}));
    EXPECT_EQ(uniformOf(*program, "CC_Texture2", 1)[0], 2);
    sceneView = untouched;
}

TEST_F(GLProgramTest, LightCodeFitsIntoLitTexts) {
    const std::string litVertexText = R"(
        attribute vec4 a_position;
        uniform vec3 u_PointLightSourcePosition[2], u_SpotLightSourcePosition[2];
        varying vec3 v_vertexToPointLightDirection[2], v_vertexToSpotLightDirection[2], v_worldPos;
        varying vec2 v_texCoord;
        void main() {
            gl_Position = CC_PMatrix * a_position;
            v_texCoord = a_position.xy;
            vec3 ePosition = v_worldPos = vec3(0.0);
#ifdef PT_LIGHT_N_END
#endif
#ifdef SPOT_LIGHT_N_END
#endif
        })";
    const std::string litFragmentText = R"(
        uniform vec3 u_DirLightSourceColor[2], u_PointLightSourceColor[2], u_SpotLightSourceColor[2];
        uniform vec3 u_DirLightSourceDirection[2], u_SpotLightSourceDirection[2], u_eyeWorldPos;
        uniform float u_PointLightSourceRangeInverse[2], u_SpotLightSourceRangeInverse[2], u_specPower, u_specIntensity;
        uniform float u_SpotLightSourceOuterAngleCos[2], u_SpotLightSourceInnerAngleCos[2];
        uniform sampler2D u_specularTex;
        varying vec3 v_vertexToPointLightDirection[2], v_vertexToSpotLightDirection[2], v_worldPos;
        varying vec2 v_texCoord;
        vec3 computeLighting(vec3 normal, vec3 toLight, vec3 color, float attenuation) {
            return color * attenuation * max(dot(normal, toLight), 0.0);
        }
        void main() {
            vec3 normal = vec3(0.0, 0.0, 1.0);
            vec4 combinedColor = vec4(0.0, 0.0, 0.0, 1.0);
#ifdef DIR_LIGHT_0_END
#endif
#ifdef DIR_LIGHT_N_END
#endif
#ifdef PT_LIGHT_0_END
#endif
#ifdef PT_LIGHT_N_END
#endif
#ifdef SPOT_LIGHT_0_END
#endif
#ifdef SPOT_LIGHT_N_END
#endif
            gl_FragColor = combinedColor;
        })";
    // A red light of each kind shines straight on the quad; a second one is half as bright. Highlights are white.
    const struct {
        unsigned counts;
        const char* defines;
        float red;
        float highlight = 0;
    } cases[] = {
        {0x000000, "", 0},
        {0x000001, "", 0.2f},
        {0x000002, "", 0.3f},
        {0x000100, "", 0.2f},
        {0x020000, "", 0.3f},
        {0x020202, "", 0.9f},
        {0x000001, "USE_SPECULAR", 0.2f, 0.1f},
        {0x000001, "USE_SPECULAR;OLD_PHONG", 0.2f, 0.1f},
        {0x000100, "USE_SPECULAR", 0.2f, 0.1f},
        {0x010000, "USE_SPECULAR;USE_SPECULAR_TEX", 0.2f},
        {0x020202, "USE_SPECULAR", 0.9f, 0.1f},
    };
    const auto black = makeTexture(1, 1, {0x000000FF});
    for (const auto& test : cases) {
        SCOPED_TRACE(testing::Message() << std::hex << test.counts << test.defines);
        std::string vertex = litVertexText, fragment = litFragmentText;
        generateLightCode(test.counts, vertex, fragment);
        GLProgram* program = GLProgram::createWithByteArrays(vertex.c_str(), fragment.c_str(), test.defines);
        ASSERT_TRUE(program);

        const auto set = [&](const char* name, std::vector<float> values) {
            const int location = program->getUniformLocation(name);
            const bool vectors = values.size() == 6;
            vectors ? program->setUniformLocationWith3fv(location, values.data(), 2)
                    : program->setUniformLocationWith1fv(location, values.data(), values.size());
        };
        for (const std::string kind : {"u_DirLightSource", "u_PointLightSource", "u_SpotLightSource"}) {
            set((kind + "Color").c_str(), {0.2f, 0, 0, 0.1f, 0, 0});
            set((kind + "Direction").c_str(), {0, 0, -1, 0, 0, -1});
            set((kind + "Position").c_str(), {0, 0, 1, 0, 0, 1});
            set((kind + "InnerAngleCos").c_str(), {0.9f, 0.9f});
            set((kind + "OuterAngleCos").c_str(), {0.8f, 0.8f});
        }
        program->setUniformLocationWith3f(program->getUniformLocation("u_eyeWorldPos"), 0, 0, 1);
        set("u_specPower", {8});
        set("u_specIntensity", {0.1f});
        clear();
        drawQuad(size, size, Vec4::ONE, [&] {
            GLStateCache::bindTexture2D(black->getName());
            program->use();
            program->setUniformsForBuiltins();
        });
        EXPECT_TRUE(sameColor(pixel(8, 8), {test.red + test.highlight, test.highlight, test.highlight, 1}));
    }
}

}  // namespace
