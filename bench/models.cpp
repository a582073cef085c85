// A frame of 1,000 skinned models, one by one and in a batch; and what a second model of a file costs beside the first.
// The model is small, so that the figures show the engine's share rather than the card's.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "benchDirector.h"
#include "model/Sprite3DBatchNode.h"
#include "model/Sprite3DCache.h"
#include "renderer/Renderer.h"
#include "scene/Scene.h"
#include "support/GltfFile.h"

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
