#include <set>
#include <string>

#include "DrawTest.h"
#include "math/Mat4.h"
#include "math/Vec2.h"
#include "math/Vec3.h"
#include "renderer/GLStateCache.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/programs/builtInShaders.h"

using namespace engine;

namespace {

using BuiltInProgramsTest = DrawTest;

Vec4 multiply(const Vec4& a, const Vec4& b) {
    return Vec4::map([](float x, float y) { return x * y; }, a, b);
}

// The picture's lower half, its upper half (the alpha of an ETC picture is red there), the vertices and "u_color".
const Vec4 T(0.8f, 0.4f, 0.2f, 128 / 255.f);
const Vec4 E(0.6f, 0.1f, 0.9f, 1);
const Vec4 C(0.5f, 1, 0.25f, 0.8f);
const Vec4 U(0.9f, 0.5f, 1, 0.5f);
const Vec4 greyT(0.4706f, 0.4706f, 0.4706f, T.w);

enum Space { NODE, CAMERA };

struct Case {
    const char* key;
    Space space;
    Vec4 expected;
    std::function<void(GLProgramState&)> setUniforms = [](GLProgramState&) {};
    uint32_t texel = 0xCC663380;
};

void setAlphaLimit(GLProgramState& state, float limit) {
    GLProgram* program = state.getGLProgram();
    program->setUniformLocationWith1f(program->getUniformLocation("CC_alpha_value"), limit);
}

void setHSL(GLProgramState& state, float hue, float saturation, float lightness) {
    state.setUniformVec3("vHSL", {hue, saturation, lightness});
}

/// Red takes over green, green blue, and blue red and a tenth of itself. A green template turns all to red.
void setPalette(GLProgramState& state, int useTemplate, int mode) {
    state.setUniformMat4("u_T_ColorR", Mat4(0, 1, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0));
    state.setUniformMat4("u_T_ColorG", Mat4(0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0));
    state.setUniformMat4("u_T_ColorB", Mat4(1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0.1f, 0, 0, 0));
    state.setUniformVec4("u_sePos", Vec4(0, 0, 0.4f, 1));
    state.setUniformInt("u_USE_T_Color", useTemplate);
    state.setUniformInt("u_MODE", mode);
}

const Case cases[] = {
    {ProgramKey::POSITION_TEXTURE_COLOR, NODE, multiply(T, C)},
    {ProgramKey::POSITION_TEXTURE_COLOR_NO_MVP, CAMERA, multiply(T, C)},
    {ProgramKey::POSITION_TEXTURE_COLOR_ALPHA_TEST, NODE, multiply(T, C), [](auto& s) { setAlphaLimit(s, 0.4f); }},
    {ProgramKey::POSITION_TEXTURE_COLOR_ALPHA_TEST, NODE, Vec4::ZERO, [](auto& s) { setAlphaLimit(s, 0.6f); }},
    {ProgramKey::POSITION_TEXTURE_COLOR_ALPHA_TEST_NO_MV, CAMERA, Vec4::ZERO, [](auto& s) { setAlphaLimit(s, 0.6f); }},
    {ProgramKey::POSITION_TEXTURE_COLOR_ALPHA_TEST_NO_MV, CAMERA, multiply(T, C),
     [](auto& s) { setAlphaLimit(s, 0.4f); }},
    {ProgramKey::POSITION_COLOR, NODE, C},
    {ProgramKey::POSITION_COLOR_TEX_AS_POINT_SIZE, NODE, multiply(C, U)},
    {ProgramKey::POSITION_COLOR_NO_MVP, CAMERA, C},
    {ProgramKey::POSITION_TEXTURE, NODE, T},
    {ProgramKey::POSITION_TEXTURE_U_COLOR, NODE, multiply(T, U)},
    {ProgramKey::POSITION_TEXTURE_A8_COLOR, NODE, {C.x, C.y, C.z, C.w* T.w}},
    {ProgramKey::POSITION_TEXTURE_A8_COLOR_NO_MVP, CAMERA, {C.x, C.y, C.z, C.w* T.w}},
    {ProgramKey::POSITION_U_COLOR, NODE, U},
    {ProgramKey::POSITION_LENGTH_TEXTURE_COLOR, NODE, {0.18f, 0.2f, 0.1f, 0.4f}},
    {ProgramKey::LABEL, NODE, multiply(C, {U.x, U.y, U.z, U.w* T.w})},
    {ProgramKey::LABEL_OUTLINE, NODE, {1, 0.902f, 0.3255f, C.w* T.w}},
    {ProgramKey::LABEL_OUTLINE, NODE, U* T.w, [](auto& s) { s.setUniformInt("u_useShadow", 1); }},
    {ProgramKey::LABEL_BATCH, NODE, {1, 0.902f, 0.3255f, 0.9035f}},
    {ProgramKey::LABEL_DF_NORMAL, CAMERA, C},
    {ProgramKey::LABEL_DF_GLOW, CAMERA, C},
    {ProgramKey::PARTICLE_COLOR, CAMERA, multiply(C, U)},
    {ProgramKey::PARTICLE_TEXTURE, CAMERA, multiply(E, multiply(C, U))},
    {ProgramKey::ETC_POSITION_TEXTURE_COLOR, NODE, multiply(T, C) * 0.6f},
    {ProgramKey::ETC_POSITION_TEXTURE_COLOR_NO_MVP, CAMERA, multiply(T, C) * 0.6f},
    {ProgramKey::BLOOM, CAMERA, multiply({1, 0.6f, 0.3f, T.w}, C), [](auto& s) { s.setUniformFloat("u_Bloom", 0.5f); }},
    {ProgramKey::BLOOM, CAMERA, multiply(T, C) * 0.6f, [](auto& s) { s.setUniformInt("u_isETC", 1); }},
    {ProgramKey::GREY, CAMERA, multiply(greyT, C)},
    {ProgramKey::HSL, CAMERA, multiply(T, C)},
    {ProgramKey::HSL, CAMERA, {0, 1, 0, 0.8f}, [](auto& s) { setHSL(s, 7 / 3.f, 0, 0); }, 0xFF0000FF},
    {ProgramKey::HSL, CAMERA, {0, 0, 0.25f, 0.8f}, [](auto& s) { setHSL(s, -7 / 3.f, 0, 0); }, 0xFF0000FF},
    {ProgramKey::HSL, CAMERA, C * 0.5f + Vec4(0, 0, 0, 0.4f), [](auto& s) { setHSL(s, 0, -1, 0); }, 0xFF0000FF},
    {ProgramKey::HSL, CAMERA, multiply({0.7f, 0.3f, 0.3f, 1}, C), [](auto& s) { setHSL(s, 0, 0.5f, 0); }, 0x996666FF},
    {ProgramKey::HSL, CAMERA, multiply({1, 0, 0, 1}, C), [](auto& s) { setHSL(s, 0, 0.9f, 0); }, 0x996666FF},
    {ProgramKey::HSL, CAMERA, multiply({0.85f, 0.55f, 0.4f, T.w}, C), [](auto& s) { setHSL(s, 0, 0, 0.5f); }},
    {ProgramKey::HSL, CAMERA, multiply({1, 0.5f, 0.5f, 1}, C), [](auto& s) { setHSL(s, 0, 0, 0.5f); }, 0xFF0000FF},
    {ProgramKey::HSL, CAMERA, multiply({0.5f, 0, 0, 1}, C), [](auto& s) { setHSL(s, 0, 0, -0.5f); }, 0xFF0000FF},
    {ProgramKey::BLUR, CAMERA, multiply({T.x, T.y, T.z, 0.6f}, C), [](auto& s) { s.setUniformInt("u_isETC", 1); }},
    {ProgramKey::REPEAT, NODE, multiply(greyT, C), [](auto& s) { s.setUniformInt("u_isGrey", 1); }},
    {ProgramKey::TEMPLATE_COLOR, CAMERA, multiply({0.4f, 0.2f, 0.82f, T.w}, C), [](auto& s) { setPalette(s, 0, 0); }},
    {ProgramKey::TEMPLATE_COLOR, CAMERA, multiply({0.8f, 0, 0, T.w}, C), [](auto& s) { setPalette(s, 1, 0); }},
    {ProgramKey::TEMPLATE_COLOR, CAMERA, multiply({0.2873f, 0.2873f, 0.2873f, T.w}, C),
     [](auto& s) { setPalette(s, 0, 1); }},
    {ProgramKey::TEMPLATE_COLOR, CAMERA, multiply({0.6f, 0.3f, 1, T.w}, C),
     [](auto& s) {
         setPalette(s, 0, 2);
         s.setUniformFloat("u_Bloom", 0.5f);
     }},
    {ProgramKey::TEMPLATE_COLOR, CAMERA, multiply({0.4f, 0.2f, 0.82f, T.w}, C),
     [](auto& s) {
         setPalette(s, 1, 0);
         s.setUniformVec4("u_sePos", Vec4(0.6f, 0, 1, 1));
     }},
};

GLProgramState* newState(const char* key) {
    return GLProgramState::create(GLProgramCache::getInstance()->getGLProgram(key));
}

TEST_F(BuiltInProgramsTest, EachDrawsWhatItsFormulaSays) {
    // Only vertices in the node's own space follow it to the right.
    Mat4 toTheRight;
    Mat4::createTranslation(8, 0, 0, &toTheRight);
    const auto parts = makeTexture(2, 1, {0x00FF00FF, 0xFF0000FF});

    std::set<std::string> drawn = {ProgramKey::SKYBOX};  // With the cube textures.
    for (const Case& test : cases) {
        SCOPED_TRACE(test.key);
        drawn.insert(test.key);
        GLProgramState* state = newState(test.key);
        state->setUniformVec4("u_color", U);
        state->setUniformVec4("u_textColor", U);
        state->setUniformVec4("u_texCoords", Vec4(0, 0, 1, 1));
        state->setUniformVec2("u_contentSize", Vec2(8, 16));
        test.setUniforms(*state);

        const auto picture = makeTexture(1, 2, {test.texel, 0x991AE6FF});
        clear();
        drawQuad(8, size, C, [&] {
            GLStateCache::bindTexture2D(picture->getName());
            GLStateCache::bindTexture2DN(1, parts->getName());
            state->apply(toTheRight);
        });
        const int hit = test.space == NODE ? 12 : 4;
        EXPECT_TRUE(sameColor(pixel(hit, 4), test.expected));
        EXPECT_TRUE(sameColor(pixel(size - hit, 4), Vec4::ZERO));
    }

    std::set<std::string> known;
    for (const BuiltInShader& shader : builtInShaders()) known.insert(shader.key);
    EXPECT_EQ(known.size(), 29u);
    EXPECT_EQ(drawn, known);
}

TEST_F(BuiltInProgramsTest, BlurMixesNeighbours) {
    std::vector<uint32_t> halves;
    for (int x = 0; x < size; ++x) halves.push_back(x < 8 ? 0x000000FF : 0xFFFFFFFF);
    const auto picture = makeTexture(size, 1, halves);
    GLProgramState* state = newState(ProgramKey::BLUR);
    state->setUniformVec2("resolution", Vec2(size, size));
    state->setUniformFloat("blurRadius", 2);
    state->setUniformFloat("sampleNum", 2);
    drawQuad(size, size, Vec4::ONE, [&] {
        GLStateCache::bindTexture2D(picture->getName());
        state->apply(Mat4::IDENTITY);
    });
    // The weights are 1, 2 and 1 for the pixel to the left, the pixel itself and the one to the right.
    const float expected[] = {0, 0.25f, 0.75f, 1};
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(pixel(6 + i, 8).x, expected[i], 0.01f) << i;
}

TEST_F(BuiltInProgramsTest, RepeatTilesTheFrame) {
    // The frame is the right half of the picture: red and green above blue and white.
    const auto picture = makeTexture(4, 2, {0, 0, 0x0000FFFF, 0xFFFFFFFF, 0, 0, 0xFF0000FF, 0x00FF00FF});
    const Vec4 none, red(1, 0, 0, 1), green(0, 1, 0, 1), blue(0, 0, 1, 1), white(1, 1, 1, 1);
    // What the quad's last tile shows at its bottom left, bottom right and top left. Up in the node is down in the
    // picture; a direction that doesn't repeat keeps the quad's own coordinates.
    const struct {
        int type, rotated;
        Vec4 frame, corner, right, above;
    } tilings[] = {
        {2, 0, {0.5f, 0, 0.5f, 1}, red, green, blue},  {2, 1, {0.5f, 0, 1, 0.5f}, blue, red, white},
        {0, 0, {0, 0, 1, 1}, none, red, none},         {1, 0, {0.5f, 0, 0.5f, 1}, red, green, blue},
        {0, 1, {0.5f, 0, 1, 0.5f}, blue, green, blue}, {1, 1, {0, 0, 1, 1}, none, none, red},
    };
    GLProgramState* state = newState(ProgramKey::REPEAT);
    state->setUniformVec2("u_contentSize", Vec2(8, 8));
    for (const auto& tiling : tilings) {
        SCOPED_TRACE(testing::Message() << tiling.type << " " << tiling.rotated);
        state->setUniformVec4("u_texCoords", tiling.frame);
        state->setUniformInt("u_repeatType", tiling.type);
        state->setUniformInt("u_isTexRotated", tiling.rotated);
        drawQuad(size, size, Vec4::ONE, [&] {
            GLStateCache::bindTexture2D(picture->getName());
            state->apply(Mat4::IDENTITY);
        });
        EXPECT_TRUE(sameColor(pixel(9, 9), tiling.corner));
        EXPECT_TRUE(sameColor(pixel(13, 9), tiling.right));
        EXPECT_TRUE(sameColor(pixel(9, 13), tiling.above));
    }
}

TEST_F(BuiltInProgramsTest, PointsAndCircles) {
    glEnable(GL_VERTEX_PROGRAM_POINT_SIZE);
    GLProgramState* points = newState(ProgramKey::POSITION_U_COLOR);
    points->setUniformVec4("u_color", Vec4::ONE);
    points->setUniformFloat("u_pointSize", 4);
    const float center[] = {8, 8};
    points->setVertexAttribPointer("a_position", 2, GL_FLOAT, false, 0, center);
    points->apply(Mat4::IDENTITY);
    glDrawArrays(GL_POINTS, 0, 1);
    for (int x = 0; x < size; ++x) EXPECT_EQ(pixel(x, 8).w, x >= 6 && x < 10) << x;
    glDisable(GL_VERTEX_PROGRAM_POINT_SIZE);

    // The texture coordinates run from 0 to 1, so a quarter of a circle is filled.
    GLProgramState* circle = newState(ProgramKey::POSITION_LENGTH_TEXTURE_COLOR);
    circle->setUniformVec4("u_color", Vec4::ONE);
    clear();
    drawQuad(size, size, Vec4::ONE, [&] { circle->apply(Mat4::IDENTITY); });
    EXPECT_EQ(pixel(10, 10).w, 1);
    EXPECT_EQ(pixel(12, 12).w, 0);
}

}  // namespace
