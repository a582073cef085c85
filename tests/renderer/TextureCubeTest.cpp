#include "renderer/textures/TextureCube.h"

#include "DrawTest.h"
#include "math/Mat4.h"
#include "renderer/GLStateCache.h"
#include "renderer/image/Image.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

class TextureCubeTest : public DrawTest {
protected:
    /// A file of one colour; an opaque one has no alpha.
    static std::string face(const Color4B& color, int width = 3, int height = 3) {
        static int count = 0;
        const std::string path = tempFolder() + "face" + std::to_string(++count) + ".png";
        const std::vector<Color4B> pixels(width * height, color);
        Image image;
        image.initWithRawData(&pixels.front().r, pixels.size() * 4, width, height, 8, true);
        image.saveToFile(path, color.a == 255, 100);
        return path;
    }
    static std::string faceWithAlpha() { return face({0x33, 0x33, 0x33, 0x33}); }
    static TextureCube* cubeWith(const std::string& lastFace) {
        return TextureCube::create(face(Color4B::RED), face(Color4B::GREEN), face(Color4B::BLUE), face(Color4B::YELLOW),
                                   face(Color4B::MAGENTA), lastFace);
    }

    /// The colour of the sky in a direction, at half its blue.
    static Vec4 look(Texture2D* cube, const Vec3& to) {
        GLProgramState* state = GLProgramState::create(GLProgramCache::getInstance()->getGLProgram(ProgramKey::SKYBOX));
        state->setUniformTexture("u_Env", cube);
        state->setUniformVec4("u_color", {1, 1, 0.5f, 1});
        state->setUniformMat4("u_cameraRot", Mat4(0, 0, 0, to.x, 0, 0, 0, to.y, 0, 0, 0, to.z, 0, 0, 0, 1));
        // The sky's vertices are places on the screen: this is its top right quarter.
        drawQuad(1, 1, Vec4::ONE, [&] { state->apply(Mat4::IDENTITY); });
        EXPECT_TRUE(sameColor(pixel(4, 12), Vec4::ZERO));
        return pixel(12, 12);
    }
};

TEST_F(TextureCubeTest, TheSkyShowsEachFaceInItsDirection) {
    const std::pair<Vec3, Vec4> views[] = {
        {{1, 0, 0}, {1, 0, 0, 1}},  {{-1, 0, 0}, {0, 1, 0, 1}},   {{0, 1, 0}, {0, 0, 0.5f, 1}},
        {{0, -1, 0}, {1, 1, 0, 1}}, {{0, 0, 1}, {1, 0, 0.5f, 1}}, {{0, 0, -1}, {0.2f, 0.2f, 0.1f, 0.2f}},
    };
    TextureCube* cube = cubeWith(faceWithAlpha());
    ASSERT_NE(cube, nullptr);
    for (const auto& [direction, color] : views) EXPECT_TRUE(sameColor(look(cube, direction), color));
}

TEST_F(TextureCubeTest, TakesTheDefaultPixelFormat) {
    Texture2D::setDefaultAlphaPixelFormat(PixelFormat::RGB565);
    TextureCube* cube = cubeWith(faceWithAlpha());
    Texture2D::setDefaultAlphaPixelFormat(PixelFormat::AUTO);
    EXPECT_EQ(look(cube, {0, 0, -1}).w, 1);
    EXPECT_TRUE(sameColor(look(cube, {-1, 0.9f, 0.9f}), {0, 1, 0, 1}));
}

TEST_F(TextureCubeTest, NeedsSixSquaresOfOneSize) {
    for (const std::string& last :
         {face(Color4B::RED, 2, 2), face(Color4B::RED, 3, 2), tempFolder() + "missing.png", std::string()}) {
        EXPECT_EQ(cubeWith(last), nullptr) << last;
    }
}

TEST_F(TextureCubeTest, ASamplerWithoutItsKindOfTextureSpoilsNoDraw) {
    GLProgramState* state = GLProgramState::create(GLProgram::createWithByteArrays(
        "attribute vec4 a_position; void main() { gl_Position = CC_PMatrix * a_position; }", R"(
            uniform samplerCube u_cube;
            uniform sampler2D u_flat;
            void main() {
                gl_FragColor = texture2D(CC_Texture0, vec2(0.5));
                gl_FragColor.gb = vec2(textureCube(u_cube, vec3(-1.0, 0.0, 0.0)).g, texture2D(u_flat, vec2(0.5)).b);
            }
        )"));
    const auto white = makeTexture(1, 1, {0xFFFFFFFF});
    const auto draw = [&] {
        clear();
        GLStateCache::bindTexture2D(white->getName());
        drawQuad(size, size, Vec4::ONE, [&] { state->apply(Mat4::IDENTITY); });
        return pixel(8, 8);
    };
    EXPECT_TRUE(sameColor(draw(), {1, 0, 1, 1}));
    state->setUniformTexture("u_cube", white);
    state->setUniformTexture("u_flat", cubeWith(face(Color4B::RED)));
    EXPECT_TRUE(sameColor(draw(), {1, 0, 0, 1}));
}

}  // namespace
