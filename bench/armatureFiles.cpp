// Reading an armature with more and more key frames in each format: the time for one key frame should stay the same.

#include "support/armatureFiles.h"

#include <benchmark/benchmark.h>

#include "armature/files/readers.h"
#include "base/DeleteQueue.h"

using namespace engine;
using namespace engine::armature;

namespace {

constexpr int framesOfBone = 100;

std::string figure(int boneCount) {
    std::string frames, bones, tracks;
    for (int i = 0; i < framesOfBone; ++i) frames += R"(,{"x": 1.5, "y": 2.5, "fi": )" + std::to_string(i) + "}";
    for (int i = 0; i < boneCount; ++i) {
        const std::string named = R"(,{"name": "bone)" + std::to_string(i) + '"';
        bones += named + "}";
        tracks += named + R"(, "frame_data": [)" + frames.substr(1) + "]}";
    }
    return R"({"armature_data": [{"strVersion": "", "version": 1.1, "name": "a", "bone_data": [)" + bones.substr(1) +
           R"(]}], "animation_data": [{"name": "a", "mov_data": [{"name": "m", "mov_bone_data": [)" + tracks.substr(1) +
           "]}]}]}";
}

void readFile(benchmark::State& state, const char* extension, bool (*parse)(std::string_view, LoadContext&)) {
    const std::string bytes = armatureFile(figure(state.range(0)), extension);
    for (auto _ : state) {
        DeleteQueue::getInstance().flush();
        LoadContext context;
        if (!parse(bytes, context)) state.SkipWithError("unreadable");
    }
    state.SetItemsProcessed(state.iterations() * state.range(0) * framesOfBone);
}

}  // namespace

BENCHMARK_CAPTURE(readFile, json, ".json", parseJson)->Arg(20)->Arg(200);
BENCHMARK_CAPTURE(readFile, xml, ".xml", parseXml)->Arg(20)->Arg(200);
BENCHMARK_CAPTURE(readFile, csb, ".csb", parseCsb)->Arg(20)->Arg(200);
BENCHMARK_CAPTURE(readFile, c2b, ".c2b", parseC2b)->Arg(20)->Arg(200);
