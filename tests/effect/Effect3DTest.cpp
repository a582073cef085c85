#include "EffectTest.h"
#include "base/Scheduler.h"
#include "scene/Director.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class Effect3DTest : public EffectTest {
protected:
    static size_t descendantsOf(const Node& node) {
        size_t count = 0;
        for (const Node* child : node.getChildren()) count += 1 + descendantsOf(*child);
        return count;
    }

    const std::string square = file({emitter(2, {red, "size_a5r8vdz 100 100"})});
    const std::string brief = file({emitter(2, {"life_aq1rj7t 40 40"})});
    int finishes = 0;
};

}  // namespace

TEST_F(Effect3DTest, FinishesOnceAndRemovesItself) {
    const RefPtr<Effect3D> effect = play(square);
    effect->setAutoRemoveOnFinish(true);
    effect->setOnFinish([&] { ++finishes; });
    step(124);
    EXPECT_EQ(finishes, 0);
    EXPECT_THAT(litArea(), ElementsAre(34, 34, 60, 60));
    step();
    EXPECT_EQ(finishes, 1);
    EXPECT_FALSE(effect->getParent());
    step(2);
    EXPECT_EQ(finishes, 1);
}

TEST_F(Effect3DTest, BeginsWhenFirstDrawnAndThenPlaysOnUnseen) {
    Effect3D* effect = Effect3D::create(write("a.gfx", square), true, false);
    effect->setEnabled(false);
    add(effect);
    step(3);
    EXPECT_TRUE(effect->getEffect().isEmpty());
    effect->setEnabled(true);
    draw();
    effect->setEnabled(false);
    step(3);
    EXPECT_EQ(poolOf(effect).age[0], 48);
    EXPECT_THAT(litArea(), IsEmpty());
}

TEST_F(Effect3DTest, TheFinishTargetMayReloadOrDestroyIt) {
    Effect3D* effect = play(brief);
    effect->setAutoRemoveOnFinish(true);
    effect->setOnFinish([&, path = write("again.gfx", brief)] {
        if (++finishes < 3) {
            effect->initWithFile(path, true, false);
        } else {
            scene->destroyChild(effect);
        }
    });
    logOf([&] { step(20); });
    EXPECT_EQ(finishes, 3);
}

TEST_F(Effect3DTest, StartsOverWhenLoadedOrEnabledAgain) {
    Effect3D* effect = play(brief);
    step(5);
    ASSERT_TRUE(effect->getEffect().isFinished());
    EXPECT_THAT(logOf([&] { effect->initWithFile(write("a.gfx", square), true, false); }),
                HasSubstr("python stack is"));
    step(2);
    EXPECT_EQ(at(64, 64), 0xFF0000);
    effect->getEffect().disable();
    draw();
    EXPECT_THAT(litArea(), IsEmpty());
    effect->getEffect().enable();
    step();
    EXPECT_EQ(at(64, 64), 0xFF0000);
}

TEST_F(Effect3DTest, MayIgnoreHowItsParentIsTurnedAndScaled) {
    Effect3D* effect = Effect3D::create(write("a.gfx", square), true, false);
    Node* parent = Node::create();
    parent->addChild(effect);
    parent->setPosition(64, 64);
    parent->setScale(0.5f);
    scene->addChild(parent);
    step(2);
    EXPECT_THAT(litArea(), ElementsAre(49, 49, 30, 30));
    EXPECT_EQ(effect->getAABB().max, Vec3(74, 74, 10));
    effect->setOnlyKeepWorldTranslate(true);
    step();
    EXPECT_THAT(litArea(), ElementsAre(34, 34, 60, 60));
}

TEST_F(Effect3DTest, MayLeaveOutTheEmittersThatStayBehind) {
    const std::string path = write("a.gfx", file({emitter(2, {}), emitter(2, {"worldSpace_bvk48hs"})}));
    EXPECT_EQ(Effect3D::create(path, true, false)->getEffect().getUnitCapacity(), 2u);
    EXPECT_EQ(Effect3D::create(path, true, true)->getEffect().getUnitCapacity(), 1u);
}

TEST_F(Effect3DTest, ANestedEffectGoesWhereItsUnitGoesAndEndsWithIt) {
    write("inner/a.gfx", square);
    const Records birth{"life_aq1rj7t 100 100", "offset_t064i6 10 0 0", "scale_ctvr45u 50 50 50 50 50 50",
                        "worldSpace_bvk48hs"};
    Effect3D* effect = play(file({emitter(14, birth, {}, "inner a.gfx")}));
    step();
    effect->setPositionY(0);
    step(2);
    EXPECT_THAT(litArea(), ElementsAre(59, 49, 30, 30));
    step(4);
    EXPECT_EQ(effect->getChildrenCount(), 0);
}

TEST_F(Effect3DTest, WhatPlaysInsideAnEffectIsLimited) {
    const auto tenOf = [](const std::string& name) {
        return file({emitter(14, {"capacity_donbm6v 10 10", "total_bvewy08 10 10"}, {}, "many " + name)});
    };
    write("many/1.gfx", tenOf("2.gfx"));
    write("many/2.gfx", tenOf("3.gfx"));
    write("many/3.gfx", tenOf("4.gfx"));
    write("many/4.gfx", brief);
    write("many/large.gfx", file({emitter(2, {"capacity_donbm6v 16384 16384"})}));
    for (const auto& [name, count] : {std::pair("1.gfx", 1000u), {"large.gfx", 8u}}) {
        Effect3D* effect = nullptr;
        const std::string log = logOf([&] {
            effect = play(tenOf(name));
            step(5);
        });
        EXPECT_EQ(descendantsOf(*effect), count);
        EXPECT_THAT(log, HasSubstr("too much plays inside"));
        EXPECT_EQ(log.find("too much plays inside"), log.rfind("too much plays inside"));
        effect->removeFromParent();
    }
}

TEST_F(Effect3DTest, ANestedEffectThatWasTakenOutMayPlayAnotherFile) {
    write("inner/a.gfx", square);
    const std::string outer = file({emitter(14, {}, {}, "inner a.gfx")});
    Effect3D* effect = play(outer);
    step();
    const RefPtr<Node> inner = effect->getChildren().at(0);
    inner->removeFromParent();
    auto* own = dynamic_cast<Effect3D*>(inner.get());
    ASSERT_TRUE(own->initWithFile(write("outer.gfx", outer), true, false));
    add(own);
    step();
    EXPECT_EQ(descendantsOf(*own), 1u);
}

TEST_F(Effect3DTest, NestedEffectsThatAreReplacedAtOnceCountOnce) {
    write("many/brief.gfx", brief);
    const std::string log = logOf([&] {
        play(file({emitter(14, {"life_aq1rj7t 40 40", "capacity_donbm6v 600 600", "endless_d3j17id 1"}, {},
                           "many brief.gfx")}));
        step(10);
    });
    EXPECT_EQ(log, "");
}

TEST_F(Effect3DTest, AnEffectDoesNotPlayInsideItself) {
    const std::string path =
        write("loop/a.gfx", file({emitter(14, {}, {}, "loop b.gfx"), emitter(14, {}, {}, "loop missing.gfx")}));
    write("loop/b.gfx", file({emitter(14, {"capacity_donbm6v 3 3", "total_bvewy08 3 3"}, {}, "loop a.gfx")}));
    const std::string log = logOf([&] {
        Effect3D* effect = playInBackground(path);
        EXPECT_EQ(effect->getResState(), 2);
        step(10);
        EXPECT_EQ(descendantsOf(*effect), 1u);
    });
    EXPECT_THAT(log, HasSubstr("nests itself"));
    EXPECT_EQ(log.find("nests itself"), log.rfind("nests itself"));
}
