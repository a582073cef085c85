#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "base/Scheduler.h"
#include "benchDirector.h"
#include "countAllocations.h"
#include "particle3d/PSParticleSystem3D.h"
#include "particle3d/script/PSMaterialCache.h"
#include "renderer/Renderer.h"

using namespace engine;

/// About `count` particles, each of which lives two seconds.
static PSParticleSystem3D* load(int count, const char* renderer) {
    const std::string path = std::filesystem::temp_directory_path() / "particles3d-bench.ps";
    std::ofstream(path) << "system S { technique T { visual_particle_quota 65536\n renderer " << renderer
                        << "\n emitter Point { time_to_live 2\n all_particle_dimensions 2\n emission_rate " << count / 2
                        << R"( }
        affector LinearForce { force_vector 0 -50 0 }
        affector Colour { time_colour 0 1 1 0 1
                          time_colour 1 1 0 0 0 }
        affector Scale { xyz_scale 1 } } })";
    purgeParticle3DCaches();
    PSParticleSystem3D* system = PSParticleSystem3D::create(path, "");
    std::filesystem::remove(path);
    return system;
}

/// The step, the vertices and their way to the card; not the picture.
static void frames(benchmark::State& state, const char* kind) {
    Director& director = benchDirector();
    Renderer& renderer = *director.getRenderer();
    const RefPtr<PSParticleSystem3D> system = load(state.range(0), kind);
    system->onEnter();
    system->startParticleSystem();
    const auto frame = [&] {
        renderer.clean();
        director.getScheduler()->update(1 / 60.0f);
        system->visit(&renderer, Mat4::IDENTITY, 0);
    };
    for (int i = 0; i < 400; ++i) frame();

    const size_t before = allocations;
    for (auto _ : state) frame();
    const size_t made = allocations - before;
    renderer.drawnBatches = 0;
    renderer.render(false);
    glFinish();
    state.counters["allocations"] = made;
    state.counters["draws"] = renderer.drawnBatches;
    system->onExitAndCleanup();
}
BENCHMARK_CAPTURE(frames, billboards, "Billboard { }")->Arg(5000)->Arg(20000)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frames, trails, "RibbonTrail { ribbontrail_length 100 }")
    ->Arg(500)
    ->Arg(2000)
    ->Unit(benchmark::kMicrosecond);
