// A frame of 200 playing armatures of 20 bones, beside one of as many plain sprites that are moved and turned.
#include <benchmark/benchmark.h>

#include "armature/Armature.h"
#include "armature/data/ArmatureDataManager.h"
#include "base/Scheduler.h"
#include "benchDirector.h"
#include "countAllocations.h"
#include "renderer/Renderer.h"
#include "scene/Scene.h"
#include "sprites/Sprite.h"
#include "sprites/SpriteFrame.h"
#include "sprites/SpriteFrameCache.h"

using namespace engine;
using namespace engine::armature;

namespace {

constexpr int figures = 200, bones = 20;

template <typename T>
RefPtr<T> make() {
    return RefPtr<T>::adopt(new T);
}

void addLimb(int number, ArmatureData& figure, MovementData& walk) {
    const auto bone = make<BoneData>();
    const auto display = make<SpriteDisplayData>();
    const auto keyFrames = make<MovementBoneData>();
    bone->name = keyFrames->name = std::to_string(number);
    if (number > 0) bone->parentName = std::to_string(number / 2);
    display->displayName = "limb.png";
    bone->addDisplay(display);
    for (const int index : {0, 15, 30}) {
        const auto key = make<FrameData>();
        key->frameIndex = index;
        key->x = key->skewY = index == 15 ? 1 : 0;
        key->skewX = -key->skewY;
        keyFrames->addFrame(key);
    }
    figure.addBone(bone);
    walk.addBoneMovement(keyFrames);
}

void addData() {
    const std::vector<uint32_t> pixels(9, 0x80402080);
    const auto texture = make<Texture2D>();
    texture->initWithData(pixels.data(), 36, PixelFormat::RGBA8888, 3, 3, Size(3, 3));
    SpriteFrameCache::getInstance()->addSpriteFrame(SpriteFrame::createWithTexture(texture, Rect(0, 0, 3, 3)),
                                                    "limb.png");
    const auto figure = make<ArmatureData>();
    const auto walk = make<MovementData>();
    const auto movements = make<AnimationData>();
    walk->name = "walk";
    walk->duration = 31;
    for (int i = 0; i < bones; ++i) addLimb(i, *figure, *walk);
    movements->addMovement(walk);
    ArmatureDataManager::getInstance()->addArmatureData("figure", figure);
    ArmatureDataManager::getInstance()->addAnimationData("figure", movements);
}

Node* walker() {
    Armature* figure = Armature::create("figure");
    figure->getAnimation()->play("walk");
    return figure;
}

void frame(benchmark::State& state, bool plain) {
    Director& director = benchDirector();
    Renderer& renderer = *director.getRenderer();
    addData();
    const RefPtr<Scene> scene = Scene::create();
    std::vector<Node*> moved;  // Not the scene's children: its camera is one of them.
    for (int i = 0; i < (plain ? figures * bones : figures); ++i) {
        Node* node = plain ? Sprite::createWithSpriteFrameName("limb.png") : walker();
        node->setPosition(Vec2(20 + i % 100 * 9, 20 + i / 100 * 6));
        scene->addChild(node);
        if (plain) moved.push_back(node);
    }
    scene->onEnter();
    float step = 1;
    for ([[maybe_unused]] auto _ : state) {
        allocations = renderer.drawnBatches = 0;
        step = -step;
        for (Node* node : moved) {
            node->setPositionX(node->getPositionX() + step);
            node->setRotation(node->getRotation() + 1);
        }
        director.getScheduler()->update(1.0f / 60);
        renderer.clear();
        scene->render(&renderer);
        glFinish();
    }
    const size_t inLastFrame = allocations;
    state.counters["allocations"] = static_cast<double>(inLastFrame);
    state.counters["draws"] = static_cast<double>(renderer.drawnBatches);
    scene->onExit();
}

BENCHMARK_CAPTURE(frame, sprites, true)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(frame, armatures, false)->MeasureProcessCPUTime();

}  // namespace
