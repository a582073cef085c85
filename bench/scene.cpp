// A big scene: what a frame's visit costs, and a touch that nobody takes.
#include <benchmark/benchmark.h>

#include "base/RefPtr.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerTouch.h"
#include "scene/events/EventTouch.h"
#include "scene/events/Touch.h"

using namespace engine;

namespace {

/// A running scene of 200 groups with 100 nodes each.
struct World {
    static constexpr int groupCount = 200, groupSize = 100;

    World() {
        director->setWinSize({960, 640});
        scene = Scene::create();
        for (int i = 0; i < groupCount; ++i) {
            Node* group = Node::create();
            scene->addChild(group);
            for (int j = 0; j < groupSize; ++j) {
                Node* node = Node::create();
                node->setPosition(i, j);
                node->setContentSize({32, 32});
                node->setAnchorPoint({0.5f, 0.5f});
                group->addChild(node);
                nodes.push_back(node);
            }
        }
        director->setNotRender(true);
        director->runWithScene(scene);
        director->drawScene();
    }
    ~World() { director->reset(); }

    void visit() { scene->visitCamerasWithoutDrawing(director->getRenderer()); }

    Director* director = Director::getInstance();
    RefPtr<Scene> scene;
    std::vector<Node*> nodes;
};

void visit(benchmark::State& state) {
    World world;
    const auto moved = static_cast<size_t>(state.range(0));
    float x = 0;
    for (auto _ : state) {
        ++x;
        for (size_t i = 0; i < moved; ++i) world.nodes[i]->setPosition(x, 0);
        world.visit();
    }
}
BENCHMARK(visit)->ArgName("moved")->Arg(0)->Arg(1)->Arg(20000)->Unit(benchmark::kMicrosecond);

void visitTurned(benchmark::State& state) {
    World world;
    float angle = 0;
    for (auto _ : state) {
        ++angle;
        for (Node* node : world.nodes) node->setRotation(angle);
        world.visit();
    }
}
BENCHMARK(visitTurned)->Unit(benchmark::kMicrosecond);

void touch(benchmark::State& state) {
    World world;
    EventDispatcher* dispatcher = world.director->getEventDispatcher();
    dispatcher->setEnabled(true);
    int offered = 0;
    for (size_t i = 0; i < 5000; ++i) {
        auto* listener = EventListenerTouchOneByOne::create();
        listener->onTouchBegan = [&](Touch*, Event*) { return ++offered < 0; };
        dispatcher->addEventListenerWithSceneGraphPriority(listener, world.nodes[i * 4]);
    }
    const auto finger = RefPtr<Touch>::adopt(new Touch);
    const bool changesOrder = state.range(0);
    for (auto _ : state) {
        if (changesOrder) {
            world.nodes[0]->setLocalZOrder(world.nodes[0]->getLocalZOrder() ^ 1);
            world.nodes[0]->getParent()->sortAllChildren();
        }
        for (const auto code :
             {EventTouch::EventCode::BEGAN, EventTouch::EventCode::MOVED, EventTouch::EventCode::ENDED}) {
            EventTouch event(code, {finger});
            dispatcher->dispatchEvent(&event);
        }
    }
    state.counters["offered"] = offered / static_cast<double>(state.iterations());
}
BENCHMARK(touch)->ArgName("changed_order")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
