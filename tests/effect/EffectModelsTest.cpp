#include <numbers>

#include "EffectTest.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "effect/emitters/CModelEmitter.h"
#include "effect/models/ModManager.h"
#include "effect/models/PeeManager.h"
#include "effect/resources/CResMgr.h"
#include "model/lights/GlobalEffectManager.h"
#include "model/lights/lights.h"
#include "renderer/gl.h"
#include "scene/Director.h"
#include "support/GltfFile.h"
#include "support/Picture.h"
#include "support/damage.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class EffectModelsTest : public EffectTest {
protected:
    /// The model is a square of 4 x 4, 10 to the right of its origin, which "hero.mod" makes green.
    void SetUp() override {
        EffectTest::SetUp();
        modelFile = write("hero/body.c3b", GltfFile::arm("turn", "body"));
        write("hero/skin.png", Picture{1, 1, {0x00FF00}}.png());
        write("hero/body/hero.pee", R"(7 hero C:\a\body.max 1 texture_z0n7zy skin)");
        write("mods/hero.mod", R"(1 2 4 6 1 2 3 hero body\hero.pee)");
        write("auras/dot.gfx", file({emitter(2, {red, "size_a5r8vdz 10 10"})}));
    }

    template <typename Reader>
    static RefPtr<Reader> read(const std::string& text) {
        CGetInfo input(text);
        const auto reader = RefPtr<Reader>::adopt(new Reader);
        return reader->Load(input, {"fx/"}) ? reader : nullptr;
    }
    Sprite3D* addHero() {
        Sprite3D* hero = Sprite3D::create(modelFile);
        hero->setPosition(64, 64);
        scene->addChild(hero);
        return hero;
    }
    Effect3D* hangUnder(Node* parent, const std::string& text) {
        const RefPtr<Effect3D> effect = play(text);
        effect->removeFromParent();
        effect->setPosition(0, 0);
        parent->addChild(effect);
        return effect;
    }
    static Sprite3D* modelOf(Effect3D* effect) {
        return static_cast<CModelEmitter&>(*effect->getEffect().getEmitters()[0]).getModel(poolOf(effect).active.at(0));
    }

    std::string modelFile;
    const std::string dressed =
        "6 305419896 folder_bd1uu1a hero materials_pmnqq4 1 body/hero.pee animation_cc3nwtb x body.ani "
        "effects_6ac1pf auras 3 nonsense placed_cxrnr1x 1 dot.gfx 0 -20.5 0 1500 0 90000 0 attached_8o8mx0 1 "
        "dot.gfx\r\nhand\r\n0 20 0 1000 0 0 0";
};

}  // namespace

TEST_F(EffectModelsTest, DescriptionsOfEveryVersionAreRead) {
    const auto oldest = read<CModReader>(R"(1 2 4 6 1 2 3 hero body\hero.pee head\hero.pee)");
    EXPECT_EQ(oldest->modelFile, "fx/hero/body.c3b");
    EXPECT_EQ(oldest->box.max, Vec3(1, 2, 3));
    EXPECT_THAT(oldest->materialFiles, ElementsAre("body/hero.pee", "head/hero.pee"));

    const auto old = read<CModReader>(
        "4 2 0 0 0 0 0 0 hero x run.ani 1 a.pee 1 b auras 1 a 1 2 3 500 0 1 b\nleft hand\n2000 180000");
    EXPECT_EQ(old->modelFile, "");
    EXPECT_EQ(old->animationFile, "fx/hero/run.c3b");
    ASSERT_EQ(old->effects.size(), 2u);
    EXPECT_EQ(old->effects[1].path, "fx/auras/b");
    EXPECT_EQ(old->effects[1].bone, "left hand");
    EXPECT_THAT(old->effects[1].rotation, IsNear(Vec3(0, std::numbers::pi, 0)));

    const auto newest = read<CModReader>(dressed);
    ASSERT_EQ(newest->effects.size(), 2u);
    EXPECT_EQ(newest->effects[0].position, Vec3(0, -20.5f, 0));
    EXPECT_EQ(newest->effects[0].scale, 1.5f);
    EXPECT_EQ(newest->effects[1].bone, "hand");

    for (const char* text : {"", "6 1 nonsense", "6 0", "2 0 0 0 0 0 0 hero x run.c3b"})
        EXPECT_FALSE(read<CModReader>(text)) << text;
    EXPECT_TRUE(read<CModReader>("6 2 folder_bd1uu1a a effects_6ac1pf b 1 placed_cxrnr1x 2000000000")->effects.empty());
}

TEST_F(EffectModelsTest, MaterialsOfEveryVersionAreRead) {
    for (const char* text : {"2 hero body a\\b glow", "3 hero x\\body a/b - - glow", "5 hero x\\body.max a/b - glow",
                             "7 hero body 3 texture_z0n7zy a/b noOutline_hek4x5 style_ay36ej7 glow"}) {
        const auto pee = read<CPeeReader>(text);
        EXPECT_EQ(pee->meshName, "body") << text;
        EXPECT_EQ(pee->diffuse.getPath(), "fx/hero/a/b.png") << text;
        EXPECT_EQ(pee->styleName, "glow") << text;
    }
    EXPECT_FLOAT_EQ(read<CPeeReader>("7 a b 2 flowSpeed_xs50yk 400 0 flowDivisor_cvuwy43 4")->getFlowSpeed().x, 0.5f);
    EXPECT_FLOAT_EQ(read<CPeeReader>("7 a b 2 flowSpeed_xs50yk 400 0 flowDivisor_cvuwy43 0")->getFlowSpeed().x, 2);
    for (const char* text : {"7 hero", "7 a b 1", "7 a b 1 nonsense"}) EXPECT_FALSE(read<CPeeReader>(text)) << text;
}

TEST_F(EffectModelsTest, AnyBytesComeBack) {
    damage(dressed, [](const std::string& bytes) { return read<CModReader>(bytes) != nullptr; });
    damage("7 hero a\\b.c 3 flowPair_azmbaco a b 1 2 flowDivisor_cvuwy43 1 wrap_b5tcg2t 1",
           [](const std::string& bytes) { return read<CPeeReader>(bytes) != nullptr; });
}

TEST_F(EffectModelsTest, DamagedLinesModelsOverlaysAndNestedEffectsPlay) {
    const Records birth{"interval_pcwrqa 5 9",
                        "total_bvewy08 3 3",
                        "capacity_donbm6v 2 3",
                        red,
                        "scale_ctvr45u 50 90 50 90 50 90",
                        "angleXYZ_4w2p2n 0 9 0 9 0 9",
                        "moveX_kg8mee 9 0",
                        "revolve_bxrz7uh 0 1 0 1 2 3 0 90",
                        "area_rxudx8 4 2 9",
                        "grid_cakoxn 16 4 2"};
    const Records life{"lifeRange_dge5dv3 20 90",           "spin_c7csmdo 0 90 0 1 0 9 90",
                       "spinXYZ_jyn2vk 0 90 1 9 1 9 1 9",   "orbit_oghgka 0 90 0 1 0 0 0 0 1 9",
                       "colorKey_bbr9qgh 0 30 1 2 3 7 8 9", "scaleKey_weni4m 0 40 1 9 1 9 1 9"};
    const Records copy{"copyParent_cqzaywa", "ownAnimation_012tjf", "startFrame_pswssu 50", "hold_33eu95 1"};
    const Records trail{"ribbonMode_ahrydhu 1", "follow_bnyo7y 99", "tileStep_fvr1w22 20", "breakDistance_hy7e1q 30",
                        "moveY_csipeud 200 0"};
    const std::string intact =
        file({emitter(7, birth, life), emitter(4, birth, life, "mods hero.mod"), emitter(4, copy, {}, "no file"),
              emitter(12, birth, life), emitter(14, birth, life, "auras dot.gfx"), emitter(10, trail)});
    Sprite3D* hero = addHero();
    logOf([&] {
        damage(intact, [&](const std::string& bytes) {
            Effect3D* effect = Effect3D::create(write("any.gfx", bytes), true, false);
            if (!effect) return false;
            const bool isWhole = effect->getEffect().getEmitters().size() == 6;
            hero->addChild(effect);
            step(3);
            effect->getEffect().clear();
            effect->removeFromParent();
            CResMgr::getInstance()->clear();
            PoolManager::getInstance()->getCurrentPool()->clear();
            DeleteQueue::getInstance().flush();
            return isWhole;
        });
    });
}

TEST_F(EffectModelsTest, WhoCannotWaitForAWorkerReadsTheFileItself) {
    const std::string path = root + "/mods/hero.mod";
    EXPECT_FALSE(ModManager::getInstance()->LoadModAsync(path));
    const CModReader* mod = ModManager::getInstance()->LoadMod(path);
    EXPECT_EQ(mod->modelFile, modelFile);
    playInBackground(root + "/auras/dot.gfx");
    EXPECT_EQ(ModManager::getInstance()->find(path), mod);
}

TEST_F(EffectModelsTest, UnitsWearTheirMaterialsWhoeverLoadedTheModelFirst) {
    addHero();
    const Records birth{"offset_t064i6 0 20 0", "scale_ctvr45u 200 200 200 200 200 200", "life_aq1rj7t 50 50",
                        "endless_d3j17id 1"};
    Effect3D* effect = playInBackground(
        write("a.gfx", file({emitter(4, birth, {}, "mods hero.mod"), emitter(4, {}, {}, "mods missing.mod")})));
    step();
    const Sprite3D* first = modelOf(effect);
    EXPECT_EQ(at(84, 84), 0x00FF00);
    EXPECT_EQ(at(74, 64), 0xFFFFFF) << "the script's own model";
    step(5);
    EXPECT_EQ(modelOf(effect), first) << "the next unit takes it over";
    EXPECT_EQ(at(84, 84), 0x00FF00);
}

TEST_F(EffectModelsTest, UnitsPlayTheirAnimationAndEffects) {
    write("mods/dressed.mod", dressed);
    play(file({emitter(4, {"unitEffect_b0qah3w dot.gfx auras"}, {}, "mods dressed.mod")}));
    step(61);
    EXPECT_EQ(at(71, 71), 0x00FF00) << "turned by 45 degrees";
    EXPECT_EQ(at(64, 64), 0xFF0000) << "the unit's effect";
    EXPECT_EQ(at(64, 43), 0xFF0000) << "the placed one";
    EXPECT_EQ(at(57, 85), 0xFF0000) << "the one on the hand";
}

TEST_F(EffectModelsTest, ThePlanarShadowOfAUnitFallsOnTheReceiversOfTheScene) {
    Sprite3D* wall = addHero();
    wall->setScale(20);
    wall->setPosition3D({64 - 200, 64, -20});
    wall->setLightMask(0);
    wall->setReceiveShadow(true, "", 1);
    DirectionLight* light = DirectionLight::create({0, -1, -1}, Color3B::WHITE);
    scene->addChild(light);
    light->enableShadow(true);
    GlobalEffectManager* shadows = GlobalEffectManager::getInstance();
    shadows->setShadowType(GlobalEffectManager::PLANAR);
    shadows->setShadowGroundDir({0, 0, 1});
    shadows->setShadowGroundHeight(-20);
    shadows->setShadowColor({0, 0, 1, 1});
    play(file({emitter(4, {"castShadow_hiskx54"}, {}, "mods hero.mod"),
               emitter(4, {"offset_t064i6 -20 0 0"}, {}, "mods hero.mod")}));
    step();
    EXPECT_EQ(at(74, 44), 0x0000FF);
    EXPECT_EQ(at(54, 44), 0xFFFFFF) << "the unit that casts none";
}

TEST_F(EffectModelsTest, AModelDoesNotWearTheEffectThatMadeIt) {
    write("mods/dressed.mod", dressed);
    const std::string path = write("auras/dot.gfx", file({emitter(4, {}, {}, "mods dressed.mod")}));
    EXPECT_THAT(logOf([&] {
                    Effect3D* effect = playInBackground(path);
                    step(3);
                    for (const Node* child : modelOf(effect)->getChildren())
                        EXPECT_FALSE(dynamic_cast<const Effect3D*>(child));
                }),
                HasSubstr("nests itself"));
}

TEST_F(EffectModelsTest, CopiesOfTheParentFollowItOrKeepTheirPose) {
    for (const auto& [record, time] : {std::pair("followParent_aizsw7p", 1.0f), {"ownAnimation_012tjf", 0.5f}}) {
        Sprite3D* hero = addHero();
        hero->playAnim(Animation3D::create(modelFile), true, 0);
        step(28);
        Effect3D* effect = hangUnder(
            hero, file({emitter(4, {"copyParent_cqzaywa", record, red, "offset_t064i6 0 30 0"}, {}, "no file")}));
        step(32);
        const float angle = time * std::numbers::pi_v<float> / 4;
        EXPECT_EQ(at(64 + 10 * std::cos(angle), 94 + 10 * std::sin(angle)), 0xFF0000) << record;
        EXPECT_NEAR(modelOf(effect)->getAttachNode("hand")->getNodeToParentTransform().m[13], 10 * std::sin(angle), 0.3)
            << record;
        hero->removeFromParent();
    }
}

TEST_F(EffectModelsTest, ACopyThatIsUsedAgainTakesThePoseOfAParentThatAnActionMoves) {
    Sprite3D* hero = addHero();
    hero->applyMod(write("mods/moved.mod", "6 2 folder_bd1uu1a hero animation_cc3nwtb x body.ani"));
    Effect3D* effect = hangUnder(
        hero, file({emitter(4, {"copyParent_cqzaywa", "life_aq1rj7t 50 50", "endless_d3j17id 1"}, {}, "no file")}));
    step(60);
    const auto handOf = [](Sprite3D* model) { return model->getAttachNode("hand")->getNodeToParentTransform().m[13]; };
    EXPECT_GT(handOf(hero), 6);
    EXPECT_NEAR(handOf(modelOf(effect)), handOf(hero), 1);
}

TEST_F(EffectModelsTest, ACopyHoldsStillBeforeItPlays) {
    Sprite3D* hero = addHero();
    hero->playAnim(Animation3D::create(modelFile), true, 0);
    director->setAnimationInterval(0.02f);
    Effect3D* effect = hangUnder(
        hero, file({emitter(4, {"copyParent_cqzaywa", "ownAnimation_012tjf", "startFrame_pswssu 50", "hold_33eu95 10"},
                            {}, "no file")}));
    step(12);
    EXPECT_NEAR(modelOf(effect)->getCurAnimTime(), 1, 0.001);
    step(7);
    EXPECT_NEAR(modelOf(effect)->getCurAnimTime(), 1.1, 0.02);
}

TEST_F(EffectModelsTest, TheOverlayOfTheLowestLayerIsShownAndHandedOn) {
    Sprite3D* hero = addHero();
    const auto overlay = [&](const std::string& layer, const std::string& rgb) {
        Effect3D* effect = hangUnder(hero, "6 1 sortLayer_aeq47d4 " + layer + " " +
                                               block({emitter(12, {"color_egowrz6 255 " + rgb + " 255 " + rgb})}));
        step(2);
        return effect;
    };
    Effect3D* first = overlay("2", "255 0 0");
    EXPECT_EQ(at(74, 64), 0xFF0000);
    Effect3D* lowest = overlay("1", "0 255 0");
    Effect3D* last = overlay("3", "0 0 255");
    EXPECT_EQ(at(74, 64), 0x00FF00);
    lowest->removeFromParentAndCleanup(false);
    step();
    EXPECT_EQ(at(74, 64), 0xFF0000);
    logOf([&] { first->initWithFile(write("empty.gfx", "7 0"), true, false); });
    step();
    EXPECT_EQ(at(74, 64), 0x0000FF);
    hero->destroyChild(last);
    step();
    EXPECT_EQ(at(74, 64), 0xFFFFFF);
}

TEST_F(EffectModelsTest, AnOverlayPlaysTheCellsOfItsPicture) {
    Sprite3D* hero = addHero();
    hangUnder(hero, file({emitter(12, {"grid_cakoxn 16 4 2"})}));
    step(6);
    EXPECT_EQ(hero->getMeshByIndex(0)->look.overlayParams.scaleAndOffset, Vec4(0.25f, 0.5f, 0.25f, 0.5f));
}

TEST_F(EffectModelsTest, AScriptsModelTakesAllOfADescription) {
    write("hero/body/hero.pee",
          "7 hero body 5 texture_z0n7zy skin style_ay36ej7 plain wrap_b5tcg2t 1 noDepthWrite_msnjki7 flow_mfur2wr 200 "
          "0 skin");
    write("hero/skin_n.png", Picture{1, 1, {0x8080FF}}.png());
    Sprite3D* hero = addHero();
    hero->applyMod(write("mods/dressed.mod", dressed));
    step(60);
    EXPECT_EQ(at(71, 71), 0x00FF00);
    EXPECT_EQ(at(57, 85), 0xFF0000);
    const MeshLook& look = hero->getMeshByIndex(0)->look;
    EXPECT_FALSE(look.cullFace);
    EXPECT_EQ(look.depthWrite, false);
    EXPECT_EQ(look.sampling.wrapS, unsigned(GL_CLAMP_TO_EDGE));
    EXPECT_FLOAT_EQ(look.flow.value().speed.x, 1);
    EXPECT_FALSE(look.normalTexture);
    hero->enableNormalTex(true, nullptr);
    EXPECT_TRUE(look.normalTexture);

    write("hero/other.pee", "7 hero nobody 0");
    EXPECT_THAT(logOf([&] { hero->applyMod(write("b.mod", "1 0 0 0 0 0 0 hero other.pee")); }),
                HasSubstr("can't find mesh(nobody)"));
}
