#include <benchmark/benchmark.h>

#include <random>

#include "actions/MoveBy.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "benchDirector.h"
#include "map/CCKvMap.h"
#include "map/grids/CCKvMapBlock.h"
#include "map/routes/RouteFinder.h"
#include "map/tmx/TMXLayer.h"
#include "renderer/Renderer.h"
#include "renderer/image/Image.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Scene.h"

using namespace engine;

namespace {

void makeFree(CCKvMapBlock& grid, uint16_t side) {
    const std::string header{char(side), char(side >> 8)};
    grid.loadFromMemory(header + header + std::string(size_t{side} * side, 0), 14, 14);
    grid.setScale(1.5f);
}

Scene* runningScene() {
    Director& director = benchDirector();
    Scene* scene = Scene::create();
    director.replaceScene(scene);
    director.drawScene();
    return scene;
}

void endFrame() {
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
}

/// Moving and visiting 500 nodes, which cross each other's ways: as walkers (1), or as plain nodes under MoveTo (0).
/// Nothing is drawn, so that the drawing hides none of the difference.
void frameOfFiveHundred(benchmark::State& state) {
    const bool walks = state.range(0);
    Scene* scene = runningScene();
    CCKvMap* map = CCKvMap::create();
    makeFree(*map->getMapBlock(), 100);
    makeFree(*map->getMapShelter(), 100);
    Node* parent = walks ? map : Node::create();
    scene->addChild(parent);
    std::vector<Node*> nodes(500);
    for (Node*& node : nodes) parent->addChild(node = Node::create());

    std::mt19937 random;
    std::uniform_real_distribution<float> place(0, 2000);
    const auto sendAll = [&] {
        for (Node* node : nodes) {
            node->setPosition(place(random), place(random));
            const Vec2 target(place(random), place(random));
            if (walks) {
                map->notifyPosChange(node);
                map->walkTo(node, {.target = target});
            } else {
                node->stopAllActions();
                node->runAction(MoveTo::create(node->getPosition().distance(target) * 0.007f / 1.5f, target));
            }
        }
        endFrame();
    };
    int frame = 0;
    for (auto _ : state) {
        if (frame++ % 100 == 0) {
            state.PauseTiming();
            sendAll();
            state.ResumeTiming();
        }
        benchDirector().getScheduler()->update(1 / 60.0f);
        scene->visit(benchDirector().getRenderer(), Mat4::IDENTITY, 0);
    }
}
BENCHMARK(frameOfFiveHundred)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

/// Round a wall, within a window of 960 x 640, on a grid of that many cells a side.
void searchInView(benchmark::State& state) {
    CCKvMapBlock* grid = CCKvMapBlock::create();
    makeFree(*grid, state.range(0));
    for (int y = 0; y < 35; ++y) grid->addValue({30, y});
    const Rect view(200, 200, 960, 640);
    for (auto _ : state) {
        std::vector<Vec2> route;
        if (!RouteFinder(*grid, 1.5f).findPath({300, 300}, {1000, 300}, route, &view)) state.SkipWithError("no way");
    }
}
BENCHMARK(searchInView)->Arg(100)->Arg(2000)->Unit(benchmark::kMicrosecond);

/// A frame in which a full TMX layer of that many tiles a side has moved.
void scrollTmxLayer(benchmark::State& state) {
    Scene* scene = runningScene();
    const std::vector<unsigned char> white(32 * 32 * 4, 255);
    const auto image = RefPtr<Image>::adopt(new Image);
    image->initWithRawData(white.data(), white.size(), 32, 32, 8, true);
    TextureCache::getInstance()->addImage(image, "/tiles");
    TMXTilesetInfo tileset;
    tileset.firstGid = 1;
    tileset.sourceImage = "/tiles";
    TMXMapInfo map;
    map.tileSize = tileset.tileSize = {32, 32};
    TMXLayerInfo info;
    info.columns = info.rows = state.range(0);
    info.tiles.assign(info.tileCount(), 1);
    Node* layer = experimental::TMXLayer::create(tileset, std::move(info), map);
    scene->addChild(layer);
    benchDirector().drawScene();
    int frame = 0;
    for (auto _ : state) {
        const auto shift = static_cast<float>(frame++ * 7 % 1000);
        layer->setPosition(-shift, -shift);
        benchDirector().drawScene();
        glFinish();
    }
}
BENCHMARK(scrollTmxLayer)->Arg(64)->Arg(512)->MeasureProcessCPUTime()->Unit(benchmark::kMicrosecond);

}  // namespace
