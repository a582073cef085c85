#include <benchmark/benchmark.h>

#include "actions/ActionEase.h"
#include "actions/MoveBy.h"
#include "scene/ActionManager.h"
#include "scene/Node.h"

using namespace engine;

namespace {

/// A frame in which 20,000 nodes move, a third of them eased.
void stepTwentyThousandMoves(benchmark::State& state) {
    ActionManager manager;
    for (int i = 0; i < 20000; ++i) {
        ActionInterval* move = MoveBy::create(1e6f, Vec2(1e6f, 3e6f));
        if (i % 3 == 0) move = EaseSineInOut::create(move);
        manager.addAction(move, Node::create(), false);
    }
    for (auto _ : state) manager.update(1 / 60.0f);
}
BENCHMARK(stepTwentyThousandMoves)->Unit(benchmark::kMicrosecond);

}  // namespace
