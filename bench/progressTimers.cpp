// A frame of 200 progress timers, of which each shows a little more in every frame: cooldowns on a full screen of
// buttons.
#include <benchmark/benchmark.h>

#include "benchDirector.h"
#include "drawing/ProgressTimer.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Scene.h"
#include "sprites/Sprite.h"

using namespace engine;

namespace {

constexpr int timerCount = 200, side = 32;

void frame(benchmark::State& state) {
    Director& director = benchDirector();
    const std::vector<uint32_t> pixels(side * side, ~0u);
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(pixels.data(), side * side * 4, PixelFormat::RGBA8888, side, side, Size(side, side));
    const RefPtr<Scene> scene = Scene::create();
    std::vector<ProgressTimer*> timers;
    for (int i = 0; i < timerCount; ++i) {
        timers.push_back(ProgressTimer::create(Sprite::createWithTexture(texture)));
        timers.back()->setType(static_cast<ProgressTimer::Type>(state.range(0)));
        timers.back()->setPosition(static_cast<float>(i % 20 * 48 + 24), static_cast<float>(i / 20 * 60 + 30));
        scene->addChild(timers.back());
    }
    scene->onEnter();
    Renderer* renderer = director.getRenderer();
    float percentage = 0;
    for ([[maybe_unused]] auto _ : state) {
        percentage = percentage < 100 ? percentage + 0.25f : 0;
        for (ProgressTimer* timer : timers) timer->setPercentage(percentage);
        renderer->drawnBatches = 0;
        renderer->clear();
        scene->render(renderer);
        glFinish();
    }
    state.counters["draws"] = static_cast<double>(renderer->drawnBatches);
    scene->onExit();
}
BENCHMARK(frame)->ArgName("bar")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->UseRealTime();

}  // namespace
