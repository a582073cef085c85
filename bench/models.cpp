// A frame of 1,000 skinned models, one by one and in a batch; 300 still, textured, lit ones beside a plain OpenGL
// program that shows the same; and what a second model of a file costs beside the first. The skinned model is small, so
// that the figures show the engine's share rather than the card's.
#include <benchmark/benchmark.h>

#include <cmath>
#include <filesystem>
#include <fstream>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "benchDirector.h"
#include "model/Sprite3DBatchNode.h"
#include "model/Sprite3DCache.h"
#include "model/lights/lights.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "scene/Camera.h"
#include "scene/Scene.h"
#include "support/GltfFile.h"
#include "support/Picture.h"

using namespace engine;

namespace {

void dropTheDead() {
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
}

std::string armFile() {
    const std::string path = std::filesystem::temp_directory_path() / "bench-arm.glb";
    std::ofstream(path, std::ios::binary) << GltfFile::arm();
    return path;
}

/// The time includes working out every pose.
void frameOfModels(benchmark::State& state) {
    const bool batched = state.range(0);
    Renderer* renderer = benchDirector().getRenderer();
    const std::string file = armFile();
    const RefPtr<Scene> scene = Scene::create();
    Sprite3DBatchNode* batch = Sprite3DBatchNode::create();
    batch->initWithFile(file);
    scene->addChild(batch);
    for (int i = 0; i < 1000; ++i) {
        Sprite3D* model = batched ? Sprite3D::create() : Sprite3D::create(file);
        (batched ? static_cast<Node*>(batch) : scene)->addChild(model);
        model->setPosition(static_cast<float>(i % 40 * 20), static_cast<float>(i / 40 * 20));
        model->playAnim(Animation3D::create(file), true, 0);
    }
    scene->onEnter();
    for ([[maybe_unused]] auto _ : state) {
        benchDirector().getScheduler()->update(1.0f / 60);
        renderer->drawnBatches = 0;
        scene->render(renderer);
        state.PauseTiming();
        glFinish();
        state.ResumeTiming();
    }
    state.counters["draws"] = static_cast<double>(renderer->drawnBatches);
    scene->onExit();
    dropTheDead();
}
BENCHMARK(frameOfModels)->ArgName("batched")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// --- Still models ---

constexpr int columns = 24, rows = 12, stillCount = 300;

/// For each vertex of a ball its position, which is also its normal.
std::vector<float> ballPositions() {
    std::vector<float> positions;
    for (int i = 0; i < (columns + 1) * (rows + 1); ++i) {
        const float turn = static_cast<float>(i % (columns + 1)) * 6.2831853f / columns;
        const float height = static_cast<float>(i / (columns + 1)) * 3.1415927f / rows;
        positions.insert(positions.end(), {std::sin(height) * std::cos(turn), std::cos(height),  //
                                           -std::sin(height) * std::sin(turn)});
    }
    return positions;
}

std::vector<float> ballCoords() {
    std::vector<float> coords;
    for (int i = 0; i < (columns + 1) * (rows + 1); ++i) {
        coords.push_back(static_cast<float>(i % (columns + 1)) / columns);
        coords.push_back(static_cast<float>(i / (columns + 1)) / rows);
    }
    return coords;
}

std::vector<uint16_t> ballIndices() {
    std::vector<uint16_t> indices;
    for (int i = 0; i < columns * rows; ++i) {
        const auto corner = static_cast<uint16_t>(i / columns * (columns + 1) + i % columns);
        const auto below = static_cast<uint16_t>(corner + columns + 1);
        for (const int index : {+corner, +below, corner + 1, corner + 1, +below, below + 1})
            indices.push_back(static_cast<uint16_t>(index));
    }
    return indices;
}

std::string checkedPicture() {
    Picture picture{64, 64, {}};
    for (int i = 0; i < 64 * 64; ++i) picture.pixels.push_back((i / 8 + i / 512) % 2 ? 0xFFC040 : 0x4060A0);
    return picture.png();
}

std::string ballFile() {
    GltfFile gltf;
    const std::string picture = gltf.bytes(checkedPicture());
    const std::string members =
        R"("nodes":[{"mesh":0}],"textures":[{"source":0}],"images":[{"mimeType":"image/png","bufferView":)" + picture +
        R"(}],"materials":[{"pbrMetallicRoughness":{"baseColorTexture":{"index":0}}}],"meshes":[{"primitives":[{)" +
        R"("material":0,"indices":)" + gltf.shorts("SCALAR", ballIndices()) + R"(,"attributes":{"POSITION":)" +
        gltf.floats("VEC3", ballPositions()) + R"(,"NORMAL":)" + gltf.floats("VEC3", ballPositions()) +
        R"(,"TEXCOORD_0":)" + gltf.floats("VEC2", ballCoords()) + "}}]}]";
    const std::string path = std::filesystem::temp_directory_path() / "bench-ball.glb";
    std::ofstream(path, std::ios::binary) << gltf.binary(members);
    return path;
}

Vec3 stillPlace(int number) {
    return {static_cast<float>(number % 20 * 46 + 40), static_cast<float>(number / 20 * 40 + 40), 0};
}

void frameOfStillModels(benchmark::State& state) {
    Renderer* renderer = benchDirector().getRenderer();
    const std::string file = ballFile();
    const RefPtr<Scene> scene = Scene::create();
    scene->addChild(AmbientLight::create({80, 80, 80}));
    scene->addChild(DirectionLight::create({-1, -1, -1}, {170, 170, 170}));
    for (int i = 0; i < stillCount; ++i) {
        Sprite3D* model = Sprite3D::create(file);
        model->setScale(20);
        model->setPosition3D(stillPlace(i));
        scene->addChild(model);
    }
    scene->onEnter();
    for ([[maybe_unused]] auto _ : state) {
        benchDirector().getScheduler()->update(1.0f / 60);
        scene->render(renderer);
        state.PauseTiming();
        glFinish();
        state.ResumeTiming();
    }
    scene->onExit();
    dropTheDead();
}
BENCHMARK(frameOfStillModels)->Unit(benchmark::kMicrosecond);

/// What somebody would write who needs just this picture.
void frameOfPlainOpenGL(benchmark::State& state) {
    static constexpr char vertexText[] = R"(
attribute vec3 a_position;
attribute vec3 a_normal;
attribute vec2 a_texCoord;
uniform mat4 u_viewProjection;
uniform mat4 u_world;
varying vec3 v_normal;
varying vec2 v_place;
void main() {
    v_normal = (u_world * vec4(a_normal, 0.0)).xyz;
    v_place = a_texCoord;
    gl_Position = u_viewProjection * (u_world * vec4(a_position, 1.0));
})";
    static constexpr char fragmentText[] = R"(
uniform vec3 u_ambient;
uniform vec3 u_sun;
uniform vec3 u_toSun;
varying vec3 v_normal;
varying vec2 v_place;
void main() {
    vec3 light = u_ambient + u_sun * max(dot(normalize(v_normal), u_toSun), 0.0);
    vec4 color = texture2D(CC_Texture0, v_place);
    gl_FragColor = vec4(color.rgb * light, color.a);
})";
    benchDirector();
    const RefPtr<GLProgram> program = GLProgram::createWithByteArrays(vertexText, fragmentText, "");
    const RefPtr<Sprite3D> model = Sprite3D::create(ballFile());
    const Texture2D& texture = *model->getMeshByIndex(0)->look.texture;
    const RefPtr<Scene> scene = Scene::create();
    const Mat4 viewProjection = scene->getDefaultCamera()->getViewProjectionMatrix();

    GLuint vertexArray = 0, buffers[4];
    glGenVertexArrays(1, &vertexArray);
    glGenBuffers(4, buffers);
    GLStateCache::bindVAO(vertexArray);
    const auto stream = [&](int number, GLuint slot, int size, const std::vector<float>& values) {
        glBindBuffer(GL_ARRAY_BUFFER, buffers[number]);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(values.size() * 4), values.data(), GL_STATIC_DRAW);
        glEnableVertexAttribArray(slot);
        glVertexAttribPointer(slot, size, GL_FLOAT, GL_FALSE, 0, nullptr);
    };
    stream(0, GLProgram::SLOT_POSITION, 3, ballPositions());
    stream(1, GLProgram::SLOT_NORMAL, 3, ballPositions());
    stream(2, GLProgram::SLOT_TEX_COORD, 2, ballCoords());
    const std::vector<uint16_t> indices = ballIndices();
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[3]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 2), indices.data(), GL_STATIC_DRAW);

    program->use();
    const auto uniform = [&](const char* name) { return program->getUniformLocation(name); };
    const int world = uniform("u_world");
    for ([[maybe_unused]] auto _ : state) {
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        GLStateCache::set(DrawSetting::DEPTH_TEST, true);
        GLStateCache::set(DrawSetting::DEPTH_WRITE, true);
        GLStateCache::set(DrawSetting::CULL_FACE, true);
        GLStateCache::set(DrawSetting::BLEND, false);
        GLStateCache::bindTexture2D(texture.getName());
        glUniformMatrix4fv(uniform("u_viewProjection"), 1, GL_FALSE, viewProjection.m);
        glUniform3f(uniform("u_ambient"), 0.31f, 0.31f, 0.31f);
        glUniform3f(uniform("u_sun"), 0.67f, 0.67f, 0.67f);
        glUniform3f(uniform("u_toSun"), 0.577f, 0.577f, 0.577f);
        for (int i = 0; i < stillCount; ++i) {
            const Vec3 place = stillPlace(i);
            const float matrix[] = {20, 0, 0, 0, 0, 20, 0, 0, 0, 0, 20, 0, place.x, place.y, place.z, 1};
            glUniformMatrix4fv(world, 1, GL_FALSE, matrix);
            glDrawElements(GL_TRIANGLES, static_cast<int>(indices.size()), GL_UNSIGNED_SHORT, nullptr);
        }
        state.PauseTiming();
        glFinish();
        state.ResumeTiming();
    }
    GLStateCache::deleteVAO(vertexArray);
    glDeleteBuffers(4, buffers);
    RenderState::StateBlock::restore();
}
BENCHMARK(frameOfPlainOpenGL)->Unit(benchmark::kMicrosecond);

// --- Files ---

void makeModel(benchmark::State& state) {
    benchDirector();
    const std::string file = armFile();
    for ([[maybe_unused]] auto _ : state) {
        if (!state.range(0)) Sprite3DCache::getInstance()->removeAllSprite3DData();
        benchmark::DoNotOptimize(Sprite3D::create(file));
        dropTheDead();
    }
}
BENCHMARK(makeModel)->ArgName("cached")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
