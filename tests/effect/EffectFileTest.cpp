#include "EffectTest.h"
#include "effect/drawing/EffectShaderCache.h"
#include "effect/effectCaches.h"
#include "effect/files/CGetInfo.h"
#include "effect/files/CRenderStyleMgr.h"
#include "effect/files/keywords.h"
#include "effect/resources/CResMgr.h"
#include "renderer/gl.h"
#include "scene/Director.h"
#include "support/damage.h"

using namespace engine;
using testing::HasSubstr;

using EffectFileTest = EffectTest;

TEST(EffectKeywords, HaveTheHashesOfStoredFiles) {
    EXPECT_EQ(GetKeywordHash(""), 0x514FF88F);
    EXPECT_EQ(GetKeywordHash("abc"), 0x10E668B5);
    EXPECT_EQ(GetKeywordHash("abcd"), 0xBFDBDC66);
    EXPECT_EQ(keyword::life.hash, 0x25C3FE75);
    EXPECT_EQ(keyword::unusedEffects.hash, 0xEEDDB477);
}

static CRenderStyle styleOf(const std::string& text) {
    CGetInfo input(text);
    return CRenderStyle::read(input);
}

TEST(RenderStyles, KeepTheDefaultsOfWhatTheyDoNotSay) {
    const struct {
        const char* text;
        BlendFunc blend;
        unsigned cull;
        bool depthTest;
    } cases[] = {
        {"", BlendFunc::ADDITIVE, GL_BACK, true},
        {"2 1 1 2 2 0 0 0 0 0 8 0 1", BlendFunc::ADDITIVE, GL_BACK, true},
        {"1 1 1 2", {GL_ONE, GL_ONE}, GL_BACK, true},
        {"1 1 1 3 4 0 0 0 0 0 4 0 2", {GL_SRC_COLOR, GL_ONE_MINUS_SRC_COLOR}, GL_FRONT, true},
        {"1 1 1 5 6 0 0 0 0 0 8.9 0 1", BlendFunc::ALPHA_NON_PREMULTIPLIED, 0, false},
    };
    for (const auto& [text, blend, cull, depthTest] : cases) {
        const CRenderStyle style = styleOf(text);
        EXPECT_EQ(style.GetBlendFunc(), blend) << text;
        EXPECT_EQ(style.GetCullFace(), cull) << text;
        EXPECT_EQ(style.isDepthTest(), depthTest) << text;
    }
}

TEST_F(EffectFileTest, EachVersionHasItsHeader) {
    const struct {
        const char* header;
        Vec3 highest;
        int layer;
    } cases[] = {
        {"2 2 4 6 1 2 3", {1, 2, 3}, 1},
        {"3 2.9 4 +6 1 2 3 99", {1, 2, 3}, 1},
        {"5 99 2 4 6 0 0 -1 99 99", {2, 4, 7}, 1},
        {"6 3 unusedHead_faurbu sortLayer_aeq47d4 7 box_acjhqx7 2 4 6 1 2 3", {1, 2, 3}, 3},
        {"6 1 sortLayer_aeq47d4 256", {}, 0},
        {"7", {}, 1},
    };
    for (const auto& [header, highest, layer] : cases) {
        const CEffectRes* resource = play(header + (" " + block({emitter(2, {})})))->getEffect().getResource();
        EXPECT_EQ(resource->getBox().max, highest) << header;
        EXPECT_EQ(resource->getSortLayer(), layer) << header;
        EXPECT_EQ(resource->getEmitters().size(), 1u) << header;
    }
}

TEST_F(EffectFileTest, ADamagedFileFailsAndTheLogNamesTheFirstWrongWord) {
    const std::pair<std::string, std::string> cases[] = {
        {"", "Can not load"},
        {"6 1 nonsense 0", R"(1: can't understand "nonsense". Expected: sortLayer_aeq47d4, box_acjhqx7)"},
        {"7 256", R"(1: can't understand "256". Expected: at most 255 emitters)"},
        {"7 2 " + emitter(2, {}), R"(6: the text ends after "0". Expected: an emitter's type)"},
        {"7 1 2 tex white 0 plain 2000000000", R"(1: the text ends after "2000000000". Expected: a keyword)"},
        {file({emitter(2, {"life_aq1rjt7 5 5"})}), "7: can't understand \"life_aq1rjt7\". Expected: life_aq1rj7t\n"},
        {file({emitter(2, {}, {"nonsense 0 0"})}),
         R"(8: can't understand "nonsense". Expected: lifeRange_dge5dv3, sp)"},
        {file({emitter(2, {"life_aq1rj7t 1 nan"})}), R"(7: can't understand "nan". Expected: a number)"},
        {file({emitter(2, {"life_aq1rj7t 1", red})}), R"(8: can't understand "color_egowrz6". Expected: a number)"},
        {file({emitter(2, {"life_aq1rj7t 1 2x"})}), R"(7: can't understand "2x". Expected: a number)"},
        {file({emitter(2, {"area_rxudx8 7"})}), R"(7: can't understand "7". Expected: an area from 1 to 6)"},
        {file({emitter(2, {"area_rxudx8 2 2000000000 1 2 3"})}), R"(8: the text ends after "0". Expected: a number)"},
        {file({emitter(2, {"grid_cakoxn 10 0 4"})}), R"(7: can't understand "0". Expected: a number above 0)"},
        {file({emitter(10, {"ribbonMode_ahrydhu 4"})}), R"(7: can't understand "4". Expected: a mode from 0 to 3)"},
    };
    for (const auto& [text, complaint] : cases) {
        const std::string path = write("damaged.gfx", text);
        const std::string log = logOf([&] { EXPECT_FALSE(Effect3D::create(path, true, false)) << text; });
        EXPECT_THAT(log, HasSubstr(text.empty() ? complaint : path + ", line " + complaint));
        EXPECT_THAT(log, HasSubstr("Can not load gfx:" + path));
        EXPECT_FALSE(CResMgr::getInstance()->findEffectRes(path, true));
    }
    const std::string path = root + "/damaged.gfx";
    EXPECT_THAT(logOf([&] { EXPECT_EQ(playInBackground(path)->getResState(), 3); }), HasSubstr("a mode from 0 to 3"));
    EXPECT_FALSE(Effect3D::create(path, true, false));
    write("damaged.gfx", file({}));
    EXPECT_EQ(playInBackground(path)->getResState(), 2) << "mended meanwhile";
}

TEST_F(EffectFileTest, WhatIsOfNoUseIsPassedOver) {
    const Records foreign{"ribbonMode_ahrydhu 9", "joinDistance_bf5unr1 3", "unusedTriple1_rsb5jf 1 2 3"};
    Effect3D* effect = play(
        file({emitter(8, {}), emitter(2, foreign, {"unusedSix_bisb1ms 1 2 3 4 5 6"}), "17 the end", emitter(2, {})}));
    EXPECT_EQ(effect->getEffect().getResource()->getEmitters().size(), 2u);
    EXPECT_EQ(effect->getEffect().getEmitters().size(), 1u);
    EXPECT_THAT(logOf([&] { play(file({emitter(5, {"mask_bgvpxhh missing tex"})})); }),
                HasSubstr("TerrainDecalEmitter create mask tex failed"));
}

TEST_F(EffectFileTest, SlipsThatTakeNothingDownAreLoggedToo) {
    write("rs/slip", "1 1 1 5 six");
    write("slip.mod", "6 1 box_acjhqx7 1 2 3 4 5 x");
    const std::string log = logOf([&] {
        play("7 1 2 tex white 0 slip 0 0");
        play("7 1 17");
        play("7 1 4 . slip.mod 0 plain 0 0");
    });
    for (const char* slip : {"six", "17", "x"})
        EXPECT_THAT(log, HasSubstr("line 1: can't understand \"" + std::string(slip) + "\""));
}

TEST_F(EffectFileTest, CapacitiesAreClamped) {
    for (const auto& [asked, given] : {std::pair("70000 70000", 16384u), {"-5 -5", 0u}}) {
        const std::string text = file({emitter(2, {std::string("capacity_donbm6v ") + asked, "endless_d3j17id 1"})});
        EXPECT_THAT(logOf([&] { EXPECT_EQ(play(text)->getEffect().getUnitCapacity(), given); }), HasSubstr("capacity"));
        step();
    }
}

TEST_F(EffectFileTest, ALoadInTheBackgroundWaitsForWhatCanCome) {
    const std::string path =
        write("a.gfx", file({emitter(2, {red, "size_a5r8vdz 100 100", "mask_bgvpxhh missing tex"})}));
    EXPECT_THAT(logOf([&] { EXPECT_EQ(playInBackground(path)->getResState(), 2); }),
                HasSubstr("create mask tex failed"));
    step();
    EXPECT_EQ(at(64, 64), 0xFF0000);
}

TEST_F(EffectFileTest, FilesAreSharedUntilUnusedOrTheGameStartsOver) {
    const std::string path = write("a.gfx", file({emitter(2, {})}));
    CResMgr* files = CResMgr::getInstance();
    const CEffectRes* played = add(Effect3D::create(path, true, false))->getEffect().getResource();
    EXPECT_EQ(files->LoadEffectRes(path, true, true), played);
    EXPECT_NE(files->LoadEffectRes(path, false, false), played);
    RemoveEffect3DCacheData();
    EXPECT_TRUE(files->findEffectRes(path, true));
    EXPECT_FALSE(files->findEffectRes(path, false));
    step();

    const RefPtr<CEffectRes> underWay = files->LoadEffectRes(path, true, false);
    director->reset();
    EXPECT_FALSE(files->findEffectRes(path, true));
    EXPECT_EQ(underWay->getState(), CEffectRes::FAILED);
    EXPECT_FALSE(CRenderStyleMgr::getInstance()->findRenderStyle("plain"));
    EXPECT_EQ(EffectShaderCache::getInstance()->getEffectResPath(), "");
}

TEST_F(EffectFileTest, AnyBytesComeBack) {
    const Records birth{"interval_pcwrqa 5 9",         "total_bvewy08 9 9",
                        "capacity_donbm6v 8 9",        red,
                        "grid_cakoxn 20 2 2",          "gridRandom_dpvg3y9 2 2",
                        "gridDelay_pj7s3p 1 9",        "area_rxudx8 2 2 1 2 3 4 5 6",
                        "area_rxudx8 6 1 9 0 90 0 90", "angle_bu8af97 1 0 90",
                        "cull_en10y60 white tex 1 9"};
    const Records life{"speedX_buz03gx 0 90 1 900", "accelX_hdqr1u 10 50 9",
                       "scatter_eehfq0e 0 90 1 9",  "spiral_jqzyrnd 0 90 0 1 0 0 0 0 9 1 9",
                       "alphaKey_bii4406 0 90 0 9", "scroll_aqwocwb 0 90 9 9"};
    const std::string intact = file({emitter(1, birth, life), emitter(10, birth, life), emitter(15, birth, life)});
    logOf([&] {
        damage(intact, [&](const std::string& bytes) {
            Effect3D* effect = Effect3D::create(write("any.gfx", bytes), true, false);
            if (!effect) return false;
            add(effect);
            step(3);
            effect->getEffect().clear();
            effect->removeFromParent();
            RemoveEffect3DCacheData();
            return true;
        });
    });
    logOf([] {
        damage("1 1 1 5 6 0 0 0 0 0 8 0 1", [](const std::string& bytes) { return styleOf(bytes).m_CullMode == 1; });
    });
}
