#include <benchmark/benchmark.h>

#include "particles/ParticleSimulation.h"

using namespace engine;

/// A frame of 50 effects with 500 particles each.
static void fiftyEffects(benchmark::State& state) {
    std::vector<ParticleSimulation> effects(50);
    for (ParticleSimulation& effect : effects) {
        effect.settings.read({{"maxParticles", Value(500)},
                              {"duration", Value(-1)},
                              {"particleLifespan", Value(2)},
                              {"speed", Value(100)},
                              {"radialAcceleration", Value(10)},
                              {"startParticleSize", Value(10)}});
        for (int i = 0; i < 150; ++i) effect.update(1 / 60.0f, {});
    }
    for (auto _ : state) {
        for (ParticleSimulation& effect : effects) effect.update(1 / 60.0f, {});
    }
    state.SetItemsProcessed(state.iterations() * 25'000);
}
BENCHMARK(fiftyEffects)->Unit(benchmark::kMicrosecond);
