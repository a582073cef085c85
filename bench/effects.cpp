#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "benchDirector.h"
#include "countAllocations.h"
#include "effect/Effect3D.h"
#include "effect/drawing/EffectShaderCache.h"
#include "effect/drawing/QuadEmitterCommand.h"
#include "renderer/Renderer.h"
#include "scene/Camera.h"
#include "scene/Scene.h"

using namespace engine;

/// Endless sparks that face the camera, with curves for speed, colour and scale.
static std::string writeSparks(int64_t units) {
    const std::string path = std::filesystem::temp_directory_path() / ("sparks" + std::to_string(units) + ".gfx");
    std::ofstream(path) << "6 1 box_acjhqx7 9 9 9 0 0 0  1  2 tex spark 0 glow  6 capacity_donbm6v " << units << " "
                        << units
                        << " life_aq1rj7t 1000 2000 endless_d3j17id 1 size_a5r8vdz 4 4"
                           " color_egowrz6 255 255 0 0 255 255 255 0 scale_ctvr45u 50 100 50 100 50 100"
                           " 5 speedX_buz03gx 0 2000 -99 99 speedY_a0n8e1r 0 2000 50 99 accelY_cx99o74 0 2000 -9"
                           " alphaKey_bii4406 0 2000 0 0 scaleKey_weni4m 0 2000 200 300 200 300 200 300";
    return path;
}

/// The units' places and vertices, after a step or in a frame that has none.
static void placeAndFill(benchmark::State& state) {
    Renderer* renderer = benchDirector().getRenderer();
    const RefPtr<Scene> scene = Scene::create();
    Effect3D* node = Effect3D::create(writeSparks(state.range()), true, false);
    scene->addChild(node);
    scene->onEnter();
    CEffect& effect = node->getEffect();
    const QuadEmitterCommand command(*effect.getEmitters().front());
    bool steps = true;
    const auto frame = [&] {
        if (steps) effect.update(true, 1.0001f / 60);
        effect.setTransform(Mat4::IDENTITY, scene->getCameras().front());
        benchmark::DoNotOptimize(command.updateVertices(Mat4::IDENTITY).data());
    };
    for (int i = 0; i < 200; ++i) frame();
    steps = state.range(1);

    const size_t before = allocations;
    for (auto _ : state) frame();
    const size_t allocated = allocations - before;
    renderer->drawnBatches = 0;
    scene->render(renderer);
    scene->onExit();
    state.counters["allocations"] = allocated;
    state.counters["draws"] = renderer->drawnBatches;
    state.SetItemsProcessed(state.iterations() * state.range());
}
BENCHMARK(placeAndFill)
    ->ArgNames({"units", "steps"})
    ->ArgsProduct({{4'000, 16'000}, {0, 1}})
    ->Unit(benchmark::kMicrosecond);

/// The file is gone after the first of them, and one program is all that they hold.
static void fiveHundredOfOneFile(benchmark::State& state) {
    benchDirector();
    const std::string path = writeSparks(20);
    Effect3D::create(path, true, false);
    std::filesystem::remove(path);
    const GLProgram* program = EffectShaderCache::getInstance()->getGLProgram(
        EffectShaderCache::Family::QUADS, EffectShaderCache::CHANGE_COLOR | EffectShaderCache::Z_REVERSED);
    for (auto _ : state) {
        const unsigned before = program->getReferenceCount();
        for (int i = 0; i < 500; ++i) Effect3D::create(path, true, false);
        state.counters["sharing the program"] = program->getReferenceCount() - before;
        PoolManager::getInstance()->getCurrentPool()->clear();
        DeleteQueue::getInstance().flush();
    }
}
BENCHMARK(fiveHundredOfOneFile)->Unit(benchmark::kMicrosecond);
