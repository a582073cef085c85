// The arithmetic of a scene's transforms: products down the tree, and the points of meshes and particles.
#include <benchmark/benchmark.h>

#include <vector>

#include "math/Mat4.h"

using namespace engine;

static constexpr int count = 4096;

static Mat4 someTransform() {
    Mat4 result;
    Mat4::createTranslation(1, 2, 3, &result);
    result.rotate(Vec3(1, 2, 3), 0.7f);
    return result;
}

template <void (*multiply)(const Mat4&, const Mat4&, Mat4*)>
static void products(benchmark::State& state) {
    const Mat4 parent = someTransform();
    std::vector<Mat4> local(count, someTransform()), world(count);
    for (auto _ : state) {
        for (int i = 0; i < count; ++i) multiply(parent, local[i], &world[i]);
        benchmark::DoNotOptimize(world.data());
        benchmark::ClobberMemory();
    }
    state.SetItemsProcessed(state.iterations() * count);
}
BENCHMARK(products<Mat4::multiply>)->Name("multiply");
BENCHMARK(products<Mat4::fastMultiply>)->Name("fastMultiply");

static void transformPoints(benchmark::State& state) {
    const Mat4 matrix = someTransform();
    std::vector<Vec3> points(count, Vec3(1, 2, 3)), moved(count);
    for (auto _ : state) {
        for (int i = 0; i < count; ++i) matrix.transformPoint(points[i], &moved[i]);
        benchmark::DoNotOptimize(moved.data());
        benchmark::ClobberMemory();
    }
    state.SetItemsProcessed(state.iterations() * count);
}
BENCHMARK(transformPoints);

static void inverse(benchmark::State& state) {
    Mat4 matrix = someTransform();
    for (auto _ : state) benchmark::DoNotOptimize(matrix.inverse());
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(inverse);
