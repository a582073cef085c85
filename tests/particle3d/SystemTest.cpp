#include "ParticleScriptTest.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"

using namespace engine;
using testing::Each;
using testing::ElementsAre;
using SystemTest = ParticleScriptTest;

TEST_F(SystemTest, AFountainRisesAndRunsDry) {
    start(R"(emitter Point { emission_rate 60; velocity 150; angle 0; time_to_live 2 }
             affector LinearForce { force_vector 0 -100 0 })");
    step(300, 1 / 60.0f);
    EXPECT_NEAR(alive(), 120, 1);
    float highest = 0;
    for (const Vec3& position : positions()) {
        EXPECT_EQ(position.x, 0);
        highest = std::max(highest, position.y);
    }
    EXPECT_NEAR(highest, 110, 2);
    system->stopParticleSystem();
    step(60, 1 / 60.0f);
    EXPECT_NEAR(alive(), 60, 1);
    step(61, 1 / 60.0f);
    EXPECT_EQ(alive(), 0);
}

TEST_F(SystemTest, ParticlesOfOneStepAreSpreadAndLiveExactlyTheirTime) {
    start(burst(4, "velocity 32; time_to_live 0.25"));
    step();
    EXPECT_THAT(positions(), ElementsAre(IsAt(0, 0, 0), IsAt(0, 1, 0), IsAt(0, 2, 0), IsAt(0, 3, 0)));
    step();
    EXPECT_THAT(first().position, IsAt(0, 4, 0));
    step();
    EXPECT_EQ(alive(), 0);
}

TEST_F(SystemTest, TimePassesOnlyWhileItRunsAndIsVisited) {
    start(burst(1, "velocity 8"));
    step(2);
    const auto riseInAStep = [&] {
        const float before = first().position.y;
        step();
        return first().position.y - before;
    };
    system->pauseParticleSystem();
    EXPECT_EQ(riseInAStep(), 0);
    system->resumeParticleSystem();
    system->setEnabled(false);
    EXPECT_EQ(riseInAStep(), 0);
    system->setEnabled(true);
    system->setVisible(false);
    EXPECT_EQ(riseInAStep(), 0);
    system->setVisible(true);
    EXPECT_EQ(riseInAStep(), 1);
    system->setPlaySpeed(3);
    EXPECT_EQ(riseInAStep(), 3);
}

TEST_F(SystemTest, TheNodesPlaceTurnAndScaleShapeTheEmission) {
    startSystem("scale_velocity 2; technique T { max_velocity 4;" + burst(1, "position 10 0 0; velocity 8") + "}");
    system->setPosition(100, 0);
    system->setRotation(90);
    system->setScale(2);
    step(2);
    EXPECT_THAT(first().position, IsAt(102, -20, 0));
    EXPECT_FLOAT_EQ(first().width, 100);

    system->setScaleZ(0);
    system->startParticleSystem();
    step(2);
    EXPECT_THAT(first().position, IsAt(102, -20, 0)) << "flat";
    system->setScale(0);
    system->startParticleSystem();
    step(2);
    EXPECT_THAT(first().position, IsAt(100, 0, 0));
}

TEST_F(SystemTest, LocalParticlesGoAlongEvenWithoutTimeAndAfterAStop) {
    const std::pair<std::string, float> cases[] = {
        {"technique T {" + burst(1) + "}", 0},
        {"technique T {" + burst(1, "keep_local true") + "}", 30},
        {"technique T { keep_local true;" + burst(1) + "}", 30},
        {"keep_local true; technique T {" + burst(1) + "}", 30},
    };
    for (const auto& [script, x] : cases) {
        startSystem(script);
        step();
        system->setPositionX(30);
        step();
        system->stopParticleSystem();
        step(3);
        EXPECT_THAT(first().position, IsAt(x, 0, 0)) << script;

        system->startParticleSystem();
        step();
        system->pauseParticleSystem();
        system->setPositionX(70);
        step();
        EXPECT_THAT(first().position, IsAt(x ? 70 : 30, 0, 0)) << "with the time standing still: " << script;
    }
}

TEST_F(SystemTest, TheFinishIsToldOnceForEachStart) {
    start(burst(1, "time_to_live 0.5"));
    int finishes = 0;
    system->setOnFinish([&] { ++finishes; });
    for (const int expected : {1, 2}) {
        step(5);
        EXPECT_EQ(finishes, expected - 1);
        step(10);
        EXPECT_EQ(finishes, expected);
        system->startParticleSystem();
    }

    start(burst(1, "time_to_live 0.1; duration 0.1; repeat_delay 5"));
    system->setOnFinish([&] { ADD_FAILURE() << "it will repeat"; });
    step(10);
}

TEST_F(SystemTest, ItIsOverWhenNoEmitterWillEmitAgain) {
    const struct {
        std::string emitters;
        int particles;
        bool ends;
    } cases[] = {
        {"emitter Point { emission_rate 2; time_to_live 0.3; duration 5 }", 10, true},
        {"emitter Point { emission_rate 2; time_to_live 0.3 }", 15, false},
        {burst(3, "time_to_live 0.3") + "emitter Point { emission_rate 0 }", 3, true},
        {burst(3, "time_to_live 0.3") + "emitter Point { enabled false }", 3, true},
        {"emitter Position { emission_rate 2; time_to_live 0.3; random_position false; add_position 1 2 3 }", 1, true},
    };
    for (const auto& [emitters, particles, ends] : cases) {
        start(emitters + "observer OnEmission { handler DoFreeze { } }");
        bool isOver = false;
        int born = 0;
        system->setOnFinish([&] { isOver = true; });
        for (int i = 0; i < 60 && !isOver; ++i) {
            step();
            for (const PSParticle3D* particle : this->particles()) born += particle->getAge() == 0.125f;
        }
        EXPECT_EQ(isOver, ends) << emitters;
        EXPECT_EQ(born, particles) << emitters;
    }
}

TEST_F(SystemTest, ItGoesOnWhenItEntersASceneAgain) {
    start("emitter Point { emission_rate 8; time_to_live 0.5 }");
    step(2);
    const RefPtr<Node> hero = Node::create();
    for (int round = 0; round < 2; ++round) {
        const RefPtr<Node> kept = system;
        system->removeFromParent();
        hero->addChild(system);
        stage->addChild(hero);
        step(8);
        EXPECT_EQ(alive(), 4);
        stage->removeChild(hero);
    }
    stage->addChild(hero);
    system->stopParticleSystem();
    step(8);
    EXPECT_EQ(alive(), 0);
}

TEST_F(SystemTest, TheFinishTargetMayStartItAgainOrRemoveIt) {
    start(burst(1, "time_to_live 0.2"));
    system->setAutoRemoveOnFinish(true);
    int finishes = 0;
    system->setOnFinish([&] {
        if (++finishes < 3) system->startParticleSystem();
    });
    step(30);
    EXPECT_EQ(finishes, 3);
    EXPECT_EQ(stage->getChildrenCount(), 0);

    start(burst(1, "time_to_live 0.2"));
    system->setAutoRemoveOnFinish(true);
    system->setOnFinish([&] { stage->destroyChild(system); });
    PoolManager::getInstance()->getCurrentPool()->clear();
    step(5);
    EXPECT_EQ(stage->getChildrenCount(), 0);
}

TEST_F(SystemTest, ParticlesCarryEmitters) {
    start(burst(2, "emits emitter_particle Tail; velocity 16; position 5 0 0") +
          "emitter Point Tail { emission_rate 8; velocity 0 }");
    step(3);
    EXPECT_EQ(alive(), 2 + 6);
    EXPECT_THAT(positions().back(), IsAt(5, 3, 0));
}

TEST_F(SystemTest, ACarriedTechniqueBeginsAnewWithEachParticleAndItsTemplateRests) {
    startSystem(R"(technique Sparks { emitter Point { emission_rate 24; duration 0.1 } }
                   technique T { emitted_technique_quota 1
                       emitter Point { emits technique_particle Sparks; emission_rate 8; time_to_live 0.25 } })");
    for (int life = 0; life < 3; ++life) {
        step(2);
        EXPECT_EQ(alive(), 1 + 3);
        step();
        EXPECT_EQ(alive(), 0);
    }
    EXPECT_EQ(alive("Sparks"), 0);
}

TEST_F(SystemTest, RingsOfTechniquesAreCut) {
    const auto emitting = [](const std::string& name, const std::string& other) {
        return "technique " + name + " {" + burst(1, "emits technique_particle " + other) + burst(1) + "}";
    };
    startSystem(emitting("T", "T"));
    step(3);
    EXPECT_EQ(alive(), 1);

    startSystem(emitting("A", "B") + emitting("B", "A") + emitting("T", "B"));
    step(3);
    EXPECT_EQ(alive(), 5) << "T carries B, which carries A";
    EXPECT_EQ(alive("A") + alive("B"), 0);

    std::string row;
    for (int i = 0; i < 40; ++i) row += emitting("R" + std::to_string(i), "R" + std::to_string(i + 1));
    startSystem(row);
    step();
    EXPECT_GT(alive("R0"), 10) << "ten copies of ten copies of ... don't fill the memory";
}

TEST_F(SystemTest, QuotasOfCarriedTechniquesDoNotMultiplyWithoutEnd) {
    startSystem("technique Sparks { visual_particle_quota 20000;" + burst(20000) + "}" + "technique T {" +
                burst(10, "emits technique_particle Sparks") + "}");
    step(2);
    EXPECT_EQ(alive(), 10 + 131072);
}

TEST_F(SystemTest, SlavesFollowTheirMasterUntilItsEnd) {
    startSystem(R"(technique Slaves { behaviour Slave { }
                       emitter Slave { master_technique_name T; master_emitter_name Lead; velocity 0; time_to_live 9 } }
                   technique T { visual_particle_quota 1
                       emitter Point Lead { emission_rate 8; angle 0; velocity 8; time_to_live 0.375 }
                       observer OnTime { on_time greater_than 0.1; handler DoFreeze { } } })");
    step(3);
    EXPECT_THAT(positions("Slaves"), ElementsAre(IsAt(0, 2, 0)));
    step(3);
    EXPECT_EQ(alive("Slaves"), 2);
    EXPECT_THAT(first("Slaves").position, IsAt(0, 4, 0)) << "on its own since";

    system->removeChildByName("T");
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
    step(2);
    system->startParticleSystem();
    step();
    EXPECT_EQ(alive("Slaves"), 0);
}

TEST_F(SystemTest, ASlaveHearsTheFirstStepOfAMasterThatStandsBeforeIt) {
    startSystem("technique T {" + burst(3) + "} technique Slaves { emitter Slave { master_technique_name T } }");
    for (int round = 0; round < 2; ++round) {
        step(2);
        EXPECT_EQ(alive("Slaves"), 3);
        system->startParticleSystem();
    }
}

TEST_F(SystemTest, SlavesOfEachOtherAnswerOnce) {
    startSystem(R"(technique A { emitter Slave { master_technique_name T } }
                   technique T { emitter Slave { master_technique_name A };)" +
                burst(1) + "}");
    step();
    EXPECT_EQ(alive("A"), 1);
    EXPECT_EQ(alive("T"), 2);
}

TEST_F(SystemTest, ShortLivesThatPlaceEachOtherLetTheStepEnd) {
    start("visual_particle_quota 1;" + burst(1, "time_to_live 0; position 7 0 0", "Point E") +
          "observer OnExpire { handler DoPlacementParticle { force_emitter E } }");
    step(3);
    EXPECT_THAT(positions(), ElementsAre(IsAt(7, 0, 0)));
    EXPECT_EQ(first().timeFraction, 0);
}

TEST_F(SystemTest, GamesSteerEmittersByName) {
    start(burst(1, "", "Point A") + burst(1, "repeat_delay 1; max_increment 1", "Line B"));
    system->setEmitterParam("", "colour", {1, 0, 0, 1});
    system->setEmitterParam("A", "position", {1, 2, 3, 0});
    step();
    EXPECT_THAT(positions(), ElementsAre(IsAt(1, 2, 3), IsAt(0, 0, 0)));
    EXPECT_THAT(particles(), Each(testing::Field(&PSParticle3D::color, Vec4(1, 0, 0, 1))));
    EXPECT_FALSE(system->isRepeat("A"));
    EXPECT_TRUE(system->isRepeat("B"));
}
