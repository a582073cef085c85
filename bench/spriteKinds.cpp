// Frames of small sprites with effects, animations and slices, each beside the plain sprites that it is measured by.
#include <benchmark/benchmark.h>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "benchDirector.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "scene/Scene.h"
#include "sprites/animated/AdvanceSprite.h"
#include "sprites/sliced/Scale9Sprite.h"

using namespace engine;
using namespace engine::extension;

namespace {

/// Frames of 3 x 3 pixels side by side in one texture.
Vector<SpriteFrame*> makeFrames() {
    constexpr int count = 8, side = 3;
    const std::vector<uint32_t> pixels(count * side * side, 0x80402080);
    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(pixels.data(), count * side * side * 4, PixelFormat::RGBA8888, count * side, side,
                          Size(count * side, side));
    Vector<SpriteFrame*> frames;
    for (int i = 0; i < count; ++i)
        frames.pushBack(SpriteFrame::createWithTexture(texture, Rect(i * side, 0, side, side)));
    return frames;
}

using Frames = const Vector<SpriteFrame*>&;

Node* plain(Frames frames) {
    return Sprite::createWithSpriteFrame(frames.at(0));
}
/// As large as one slice of the panel.
Node* slice(Frames frames) {
    return Sprite::createWithTexture(frames.at(0)->getTexture(), {0, 0, 1, 1});
}
Node* grey(Frames frames) {
    ShaderSprite* sprite = ShaderSprite::createWithSpriteFrame(frames.at(0));
    sprite->setGrey(true);
    return sprite;
}
template <int Rate>
Node* playing(Frames frames) {
    AdvanceSprite* sprite = AdvanceSprite::createWithFrames("walk", frames);
    sprite->startAnimation(0, -1, -1, {}, Rate, false, false);
    return sprite;
}
Node* panel(Frames frames) {
    Scale9Sprite* sprite = Scale9Sprite::create();
    sprite->initWithSpriteFrame(frames.at(0));
    sprite->setSlicingEnabled(true);
    return sprite;
}

void frame(benchmark::State& state, int count, Node* (*make)(Frames), bool moves) {
    Director& director = benchDirector();
    const Vector<SpriteFrame*> frames = makeFrames();
    const RefPtr<Scene> scene = Scene::create();
    for (int i = 0; i < count; ++i) {
        Node* node = make(frames);
        node->setPosition(Vec2(20 + i % 100 * 9, 20 + i / 100 * 6));
        scene->addChild(node);
    }
    scene->onEnter();
    float step = 1;
    for ([[maybe_unused]] auto _ : state) {
        step = -step;
        if (moves) {
            for (Node* node : scene->getChildren()) node->setPositionX(node->getPositionX() + step);
        }
        director.getScheduler()->update(1.0f / 60);
        director.getRenderer()->drawnBatches = 0;
        director.getRenderer()->clear();
        scene->render(director.getRenderer());
        glFinish();
    }
    state.counters["draws"] = static_cast<double>(director.getRenderer()->drawnBatches);
    scene->onExit();
    scene->cleanup();
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
}

BENCHMARK_CAPTURE(frame, plain5000, 5000, plain, false)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(frame, grey5000, 5000, grey, false)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(frame, moving2000, 2000, plain, true)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(frame, playing2000, 2000, playing<12>, false)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(frame, playingEveryFrame2000, 2000, playing<60>, false)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(frame, slices9000, 9000, slice, false)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(frame, panels1000, 1000, panel, false)->MeasureProcessCPUTime();

}  // namespace
