// 1,000 sprites under a waving grid, against the same sprites drawn into a render texture and shown.
#include <benchmark/benchmark.h>

#include "base/AutoreleasePool.h"
#include "benchDirector.h"
#include "drawing/RenderTexture.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Scene.h"
#include "sprites/Sprite.h"
#include "transitions/grids/surfaceEffects.h"

using namespace engine;

static void addSprites(Node& parent) {
    const std::vector<uint32_t> pixels(32 * 32, 0x80402080);
    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(pixels.data(), pixels.size() * 4, PixelFormat::RGBA8888, 32, 32, {32, 32});
    for (int i = 0; i < 1000; ++i) {
        Sprite* sprite = Sprite::createWithTexture(texture);
        sprite->setPosition(20 + i % 40 * 23, 20 + i / 40 * 25);
        parent.addChild(sprite);
    }
}

static void drawFrames(benchmark::State& state, Node* shown, const std::function<void()>& prepare) {
    Renderer* renderer = benchDirector().getRenderer();
    const RefPtr<Scene> scene = Scene::create();
    scene->addChild(shown);
    scene->onEnter();
    for ([[maybe_unused]] auto _ : state) {
        renderer->clear();
        prepare();
        scene->render(renderer);
        glFinish();
    }
    scene->onExit();
}

static void wavingGrid(benchmark::State& state) {
    benchDirector();
    NodeGrid* grid = NodeGrid::create();
    addSprites(*grid);
    Waves3D* waves = Waves3D::create(1, {64, 48}, 2, 10);
    waves->startWithTarget(grid);
    float time = 0;
    drawFrames(state, grid, [&] { waves->update(time += 0.001f); });
}
BENCHMARK(wavingGrid)->MeasureProcessCPUTime();

static void renderTexture(benchmark::State& state) {
    benchDirector();
    Node* sprites = Node::create();
    addSprites(*sprites);
    RenderTexture* texture = RenderTexture::create(960, 640, PixelFormat::RGBA8888, GL_DEPTH24_STENCIL8);
    texture->setPosition(480, 320);
    drawFrames(state, texture, [&] {
        texture->beginWithClear({0, 0, 0, 0}, 1, 0);
        sprites->visit();
        texture->end();
    });
}
BENCHMARK(renderTexture)->MeasureProcessCPUTime();
