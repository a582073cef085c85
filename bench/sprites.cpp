// A frame of 20,000 sprites of one texture, drawn by the engine and by a plain OpenGL program that does nothing else.
// Large sprites show what a player sees; small ones, which cost the card next to nothing, show the engine's own share.
#include <benchmark/benchmark.h>

#include <random>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "benchDirector.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/buffers/vertexLayout.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Scene.h"
#include "sprites/Sprite.h"

using namespace engine;

namespace {

constexpr int spriteCount = 20000;
constexpr int width = 960, height = 640;

/// Opens the window once, and drops what the last run has left.
Director& director() {
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
    return benchDirector();
}

const std::vector<Vec2>& places() {
    static const std::vector<Vec2> places = [] {
        std::mt19937 random;
        std::uniform_real_distribution<float> x(20, width - 20), y(20, height - 20);
        std::vector<Vec2> made(spriteCount);
        for (Vec2& place : made) place = {x(random), y(random)};
        return made;
    }();
    return places;
}

RefPtr<Texture2D> makeTexture(int side) {
    const std::vector<uint32_t> pixels(side * side, 0x80402080);
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(pixels.data(), side * side * 4, PixelFormat::RGBA8888, side, side, Size(side, side));
    return texture;
}

void engineFrame(benchmark::State& state) {
    const int side = state.range(0);
    const bool moves = state.range(1);
    Renderer* renderer = director().getRenderer();
    const RefPtr<Texture2D> texture = makeTexture(side);
    const RefPtr<Scene> scene = Scene::create();
    std::vector<Sprite*> sprites;
    for (const Vec2& place : places()) {
        sprites.push_back(Sprite::createWithTexture(texture));
        sprites.back()->setPosition(place);
        scene->addChild(sprites.back());
    }
    scene->onEnter();
    float step = 0;
    for ([[maybe_unused]] auto _ : state) {
        step = 1 - step;
        if (moves) {
            for (int i = 0; i < spriteCount; ++i) sprites[i]->setPosition(places()[i].x + step, places()[i].y);
        }
        renderer->clear();
        scene->render(renderer);
        glFinish();
    }
    scene->onExit();
}

void plainFrame(benchmark::State& state) {
    const auto side = static_cast<float>(state.range(0));
    const bool moves = state.range(1);
    Renderer* renderer = director().getRenderer();
    const RefPtr<Texture2D> texture = makeTexture(state.range(0));
    GLProgram* program = GLProgramCache::getInstance()->getGLProgram(ProgramKey::POSITION_TEXTURE_COLOR_NO_MVP);
    unsigned buffers[2];
    glGenBuffers(2, buffers);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    std::vector<uint32_t> indices;
    for (int quad = 0; quad < spriteCount; ++quad) {
        for (const int corner : {0, 1, 2, 3, 2, 1}) indices.push_back(quad * 4 + corner);
    }
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof(uint32_t), indices.data(), GL_STATIC_DRAW);
    GLStateCache::enableVertexAttribs(GLProgram::MASK_POSITION_COLOR_TEX_COORD);
    setTexturedVertexPointers();
    GLStateCache::bindTexture2D(texture->getName());
    GLStateCache::blendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    program->use();
    program->setUniformsForBuiltins(Mat4::IDENTITY);

    std::vector<TexturedQuad> quads(spriteCount);
    float step = 0;
    for ([[maybe_unused]] auto _ : state) {
        step = moves ? 1 - step : 0;
        for (int i = 0; i < spriteCount; ++i) {
            const float left = places()[i].x - side / 2 + step, bottom = places()[i].y - side / 2;
            quads[i] = {{{left, bottom + side, 0}, Color4B::WHITE, {0, 0}},
                        {{left, bottom, 0}, Color4B::WHITE, {0, 1}},
                        {{left + side, bottom + side, 0}, Color4B::WHITE, {1, 0}},
                        {{left + side, bottom, 0}, Color4B::WHITE, {1, 1}}};
        }
        renderer->clear();
        glBufferData(GL_ARRAY_BUFFER, quads.size() * sizeof(TexturedQuad), quads.data(), GL_STREAM_DRAW);
        glDrawElements(GL_TRIANGLES, spriteCount * 6, GL_UNSIGNED_INT, nullptr);
        glFinish();
    }
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    glDeleteBuffers(2, buffers);
}

void sizes(benchmark::internal::Benchmark* benchmark) {
    benchmark->ArgNames({"side", "moves"})->Unit(benchmark::kMillisecond)->UseRealTime();
    for (const int side : {32, 2}) {
        for (const int moves : {0, 1}) benchmark->Args({side, moves});
    }
}
BENCHMARK(plainFrame)->Apply(sizes);
BENCHMARK(engineFrame)->Apply(sizes);

}  // namespace
