// Frames of animation sets and of skeletons, each beside plain sprites that show as much. The pictures are tiny, so
// that the figures are the engine's own share.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "../tests/support/animationFiles.h"
#include "actions/MoveBy.h"
#include "actions/RotateBy.h"
#include "animation/CAnimSet.h"
#include "animation/actions/RepeatForeverEx.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "base/StringUtils.h"
#include "benchDirector.h"
#include "countAllocations.h"
#include "renderer/Renderer.h"
#include "scene/Scene.h"
#include "skeleton/SpineAnimationExtend.h"
#include "skeleton/SpineAnimationManager.h"
#include "sprites/SpriteFrameCache.h"

using namespace engine;
using namespace engine::extension;

namespace {

Scene* emptyScene() {
    benchDirector();
    const std::vector<uint32_t> pixels(4, 0x80402080);
    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(pixels.data(), 16, PixelFormat::RGBA8888, 2, 2, Size(2, 2));
    SpriteFrameCache::getInstance()->addSpriteFrame(SpriteFrame::createWithTexture(texture, {0, 0, 2, 2}), "red.png");
    return Scene::create();
}

void add(Scene& scene, Node* node) {
    const auto number = static_cast<int>(scene.getChildrenCount());
    node->setPosition(100 + number * 37 % 760, 100 + number * 53 % 440);
    scene.addChild(node);
}

std::string writeTemporary(const std::string& name, const std::string& text) {
    const std::string path = std::filesystem::temp_directory_path() / name;
    std::ofstream(path) << text;
    return path;
}

template <typename Change = void (*)()>
void drawFrames(
    benchmark::State& state, Scene& scene, Change change = [] {}) {
    Renderer* renderer = benchDirector().getRenderer();
    const auto frame = [&] {
        change();
        // Long enough for a skeleton's step in every frame.
        benchDirector().getScheduler()->update(1.0f / 30);
        renderer->clear();
        renderer->drawnBatches = 0;
        scene.render(renderer);
        glFinish();
    };
    scene.onEnter();
    for (int i = 0; i < 5; ++i) frame();
    const size_t before = allocations;
    for ([[maybe_unused]] auto _ : state) frame();
    state.counters["allocations"] = {static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations};
    state.counters["draws"] = static_cast<double>(renderer->drawnBatches);
    scene.onExitAndCleanup();
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
}

void spritesWithActions(benchmark::State& state) {
    Scene* scene = emptyScene();
    for (int i = 0; i < 1500; ++i) {
        Sprite* sprite = Sprite::createWithSpriteFrameName("red.png");
        add(*scene, sprite);
        sprite->runAction(RepeatForever::create(Sequence::create(
            {MoveBy::create(0.5f, Vec2(9, 0)), RotateBy::create(0.5f, 90), MoveBy::create(0.5f, Vec2(-9, 0))})));
    }
    drawFrames(state, *scene);
}

void sets(benchmark::State& state) {
    Scene* scene = emptyScene();
    const Block part{.actions = "State run;Sequence;.MoveBy 0.5 9 0;.RotateBy 0.5 90;.MoveBy 0.5 -9 0;.ActionEnd"};
    const std::string file = writeTemporary("bench.set", setFile(std::vector(5, part)));
    for (int i = 0; i < 300; ++i) {
        CAnimSet* set = CAnimSet::create();
        set->initWithFile(file, 0);
        add(*scene, set);
        set->setAnim("run", true);
    }
    drawFrames(state, *scene);
}

void movedSprites(benchmark::State& state) {
    Scene* scene = emptyScene();
    for (int i = 0; i < 3000; ++i) add(*scene, Sprite::createWithSpriteFrameName("red.png"));
    float step = 1;
    drawFrames(state, *scene, [&] {
        step = -step;
        for (Node* sprite : scene->getChildren()) sprite->setPositionX(sprite->getPositionX() + step);
    });
}

/// Each of the 30 bones has a region, turns on a curve and moves.
std::string manyBones() {
    using StringUtils::format;
    std::string bones = "{'name': '0'}", slots, skin, timelines;
    for (int i = 0; i < 30; ++i) {
        const char* comma = i > 0 ? "," : "";
        if (i > 0) bones += format(", {'name': '%d', 'parent': '%d', 'x': 9}", i, i / 2);
        slots += format("%s{'name': '%d', 'bone': '%d', 'attachment': 'red'}", comma, i, i);
        skin += format("%s'%d': {'red': {'width': 64, 'height': 64}}", comma, i);
        timelines += format(
            "%s'%d': {'rotate': [{'curve': [0.3, 0, 0.7, 1]}, {'time': 1, 'angle': 90}, {'time': 2}],"
            "'translate': [{}, {'time': 2, 'x': 5}]}",
            comma, i);
    }
    return skeletonJson("'bones': [" + bones + "], 'slots': [" + slots + "], 'skins': {'default': {" + skin +
                        "}}, 'animations': {'run': {'bones': {" + timelines + "}}}");
}

void skeletons(benchmark::State& state) {
    Scene* scene = emptyScene();
    const std::string file = writeTemporary("bench.json", manyBones()),
                      atlas = writeTemporary("bench.atlas", sheetAtlas);
    for (int i = 0; i < 100; ++i) {
        auto* skeleton = spine::SpineAnimationManager::getInstance()->createFromSpriteFrame(file, atlas, 1);
        add(*scene, skeleton);
        skeleton->setAnimation(0, "run", true);
    }
    drawFrames(state, *scene);
}

BENCHMARK(spritesWithActions)->Unit(benchmark::kMicrosecond);
BENCHMARK(sets)->Unit(benchmark::kMicrosecond);
BENCHMARK(movedSprites)->Unit(benchmark::kMicrosecond);
BENCHMARK(skeletons)->Unit(benchmark::kMicrosecond);

}  // namespace
