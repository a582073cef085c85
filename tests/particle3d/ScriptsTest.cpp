#include "ParticleScriptTest.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "particle3d/emitters/PSEmitter.h"
#include "particle3d/script/PSScriptParser.h"
#include "particle3d/script/readValue.h"
#include "renderer/gl.h"
#include "support/damage.h"

using namespace engine;
using ScriptsTest = ParticleScriptTest;

static PSAbstractNode::List parsed(const std::string& text) {
    return PSScriptParser::parse(PSScriptLexer::tokenize(text));
}

static std::string outline(const PSAbstractNode::List& statements) {
    std::string text;
    for (const auto& node : statements) {
        text += node->keyword + (node->name.empty() ? "" : "=" + node->name);
        for (const std::string& value : node->values) text += "," + value;
        text += node->type == PSAbstractNode::OBJECT ? "{" + outline(node->children) + "}" : ";";
    }
    return text;
}

TEST(ParticleSyntax, TextBecomesStatements) {
    const std::pair<const char*, const char*> cases[] = {
        {"a b c\n\n{\n d 1 2\n e{f 3}\n}", "a=b,c{d,1,2;e{f,3;}}"},
        {"a 1 // note\nb 2 // note\r\nc 3", "a,1;b,2;c,3;"},
        {"a /* one\ntwo */ 1\nb x/y//z", "a,1;b,x/y//z;"},
        {"material \"two words\" {}", "material,two words{}"},
        {R"(a "say \"x\" \n")", R"(a,say "x" \n;)"},
        {"a b : base other {}", "a=b,:{}"},
        {"import x from \"y z\"\nset $v 1\nb $v", "import,x,y z;set,$v,1;b,$v;"},
        {"import {\nset v\n} a \"never closed", "a;"},
        {"a b { c 1", "a,b;"},
        {"\xEF\xBB\xBFsystem S {}", "system=S{}"},
        {"// nothing\n\n", ""},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(outline(parsed(text)), expected) << text;
    EXPECT_EQ(parsed("a\r\n/*\n*/\rb").back()->line, 4);
}

TEST(ParticleSyntax, BracesNestOnlySoDeep) {
    const auto nested = [](int depth) {
        std::string text;
        for (int i = 0; i < depth; ++i) text += "a{";
        return parsed(text + std::string(depth, '}'));
    };
    EXPECT_EQ(nested(64).size(), 1);
    EXPECT_TRUE(nested(65).empty());
    EXPECT_TRUE(nested(200'000).empty());
}

TEST(ParticleSyntax, AttributesGiveTheirValues) {
    const std::string curve = " {\ncontrol_point 0 0\ncontrol_point 1 10\ncontrol_point 2 10\n}";
    const std::tuple<std::string, float, float> cases[] = {
        {"2.5abc", 0, 2.5},
        {"abc", 0, -7},
        {"1 2", 0, -7},
        {"nan", 0, -7},
        {"dyn_curved_linear" + curve, 0.5, 5},
        {"dyn_curved_linear" + curve, -1, -10},
        {"dyn_curved_linear" + curve, 3, 10},
        {"dyn_curved_spline" + curve, 0.25, 2.5},
        {"dyn_curved_linear { control_point 5 3 }", 0, 3},
        {"dyn_random { min 2\nmax 2 }", 0, 2},
        {"dyn_oscillate { oscillate_base 5\noscillate_amplitude 2\nmin 100 }", 0.25, 7},
        {"dyn_oscillate { oscillate_type square }", 0, -1},
        {"unknown { }", 0, 0},
    };
    for (const auto& [text, x, expected] : cases) {
        PSDynamicAttribute attribute = -7;
        readValue(*parsed("rate " + text).front(), attribute);
        EXPECT_FLOAT_EQ(attribute.getValue(x), expected) << text;
    }
}

TEST(ParticleSyntax, SplinesGoThroughTheirPoints) {
    PSSimpleSpline spline;
    for (const Vec3& point : {Vec3(0, 0, 0), Vec3(8, 0, 0), Vec3(8, 8, 0)}) spline.addPoint(point);
    EXPECT_THAT(spline.interpolate(0.25f), IsAt(4, -0.5, 0));
    EXPECT_THAT(spline.interpolate(0.5f), IsAt(8, 0, 0));
    EXPECT_THAT(spline.interpolate(7.0f), IsAt(8, 8, 0));
    spline.addPoint({0, 0, 0});
    EXPECT_THAT(spline.interpolate(0, 0.5f), IsAt(3.5, -1, 0)) << "closed";
}

TEST_F(ScriptsTest, MaterialsCollectTheirPassesAndTheFirstOfANameStays) {
    PSMaterialCache& cache = *PSMaterialCache::getInstance();
    ASSERT_TRUE(cache.loadMaterials(file(R"(stray word; other thing { }
        material m {
            technique { pass { scene_blend src_colour one; depth_check off; depth_write maybe; ambient 0 0 0 }
                        pass { specular 1 1 1 1 30; texture_unit { texture a.png 2d; tex_address_mode mirror } }
                        texture_unit { texture misplaced.png } } }
        material m { technique { pass { scene_blend add } } })")));
    const PSMaterial& material = *cache.getMaterial("m");
    EXPECT_EQ(material.blendFunc, (BlendFunc{GL_SRC_COLOR, GL_ONE}));
    EXPECT_FALSE(material.depthTest);
    EXPECT_TRUE(material.depthWrite);
    EXPECT_EQ(material.ambientColor, Vec4::ONE);
    EXPECT_EQ(material.shininess, 30);
    EXPECT_EQ(material.textureFile, "a.png");
    EXPECT_EQ(material.wrapMode, GL_MIRRORED_REPEAT);
    EXPECT_FALSE(cache.getMaterial("thing"));
}

TEST_F(ScriptsTest, AScriptAloneFindsTheMaterialsBesideItsFolderAlsoAfterAPurge) {
    const std::string script = tempFolder() + "fx/scripts/a.ps";
    writeFile(script, "system A { technique T { material glow } }");
    writeFile(tempFolder() + "fx/materials/old/glow.material.bak", "material glow { }");
    for (const auto& [word, blend] : {std::pair("add", BlendFunc{GL_ONE, GL_ONE}), {"modulate", {GL_DST_COLOR, 0}}}) {
        writeFile(tempFolder() + "fx/materials/deep/glow.MATERIAL",
                  std::string("material glow { technique { pass { scene_blend ") + word + " } } }");
        system = PSParticleSystem3D::create(script);
        ASSERT_TRUE(system);
        EXPECT_EQ(technique().blendFunc, blend);
        purgeParticle3DCaches();
    }
    EXPECT_FALSE(PSParticleSystem3D::create(tempFolder() + "none.ps"));
    EXPECT_FALSE(PSParticleSystem3D::create(file("system Unclosed { technique T { }")));
}

TEST_F(ScriptsTest, WhatIsMisplacedOrIllFormedIsPassedOver) {
    system = PSParticleSystem3D::create(file(R"(word; alias A { handler DoExpire { } }
        system S { scale 2 3; scale 1 2 3; keep_local True; material inside { }; emitter Point Outside { }
            technique T { visual_particle_quota -1; emitted_emitter_quota 5000; emitted_technique_quota many
                technique Inner { }; handler DoExpire { }; emitter Vertex V { }; renderer Entity { }
                emitter Point E { colour 1 0 0; emits emitter_particle; orientation 1 0 0 0; texture_coords 65537 } } })"));
    ASSERT_TRUE(system);
    EXPECT_EQ(system->getName(), "S");
    EXPECT_EQ(system->getScaleZ(), 3);
    EXPECT_FALSE(system->getTechnique().keepLocal || system->getTechnique().getEmitter("Outside"));
    EXPECT_FALSE(PSMaterialCache::getInstance()->getMaterial("inside"));
    EXPECT_EQ(technique().particleQuota, 65536);
    EXPECT_EQ(technique().emittedEmitterQuota, 1024);
    EXPECT_EQ(technique().emittedSystemQuota, 10);
    EXPECT_FALSE(system->getChildByName("T")->getChildrenCount() || technique().getEmitter("V") ||
                 technique().getRender());
    const PSEmitter& emitter = *technique().getEmitter("E");
    EXPECT_EQ(emitter.particleColour, Vec4::ONE);
    EXPECT_EQ(emitter.emitsType, PT_VISUAL);
    EXPECT_TRUE(emitter.particleOrientation.isIdentity());
    EXPECT_EQ(emitter.textureCoords, 1);
}

TEST_F(ScriptsTest, TheLogNamesEachSlipOnce) {
    const std::string material = R"(material glow {
        technique { pass { scene_blend alfa_blend; texture_unit { textur a.png } } } }
        matrial cold { })";
    const std::string script = R"(system S { scale 1 1
        technique T { category fire; material glwo; renderer Bilboard { }
            emitter Point { emision_rate 20
                velocity 1O0; keep_local yes
                time_to_live dyn_random { min 1; mx 2 } }
            affector Colour { time_colour 0 1 1 }
            observer OnTime { on_time over 2; handler DoFly { } } } })";
    const std::string materialFile = file(material), scriptFile = file(script),
                      cutFile = file("system S { technique T {");
    testing::internal::CaptureStdout();
    for (int i = 0; i < 2; ++i) PSParticleSystem3D::create(scriptFile, materialFile);
    PSParticleSystem3D::create(cutFile, materialFile);
    std::string log = testing::internal::GetCapturedStdout();
    for (const char* slip : {
             "line 2: can't understand \"scene_blend alfa_blend\". Expected: add, alpha_blend",
             "line 3: can't understand \"textur a.png\". Expected: tex_address_mode, texture",
             "line 4: can't understand \"matrial cold\". Expected: material",
             "line 1: can't understand \"scale 1 1\". Expected: 3 numbers",
             "\"material glwo\". Expected: the name of a material",
             "\"renderer Bilboard\". Expected: a kind: Beam, Billboard",
             "\"emision_rate 20\". Expected: all_particle_dimensions, angle, ",
             "\"velocity 1O0\". Expected: a number",
             "\"keep_local yes\". Expected: true or false",
             "\"mx 2\". Expected: max, min",
             "\"time_colour 0 1 1\". Expected: a time, red",
             "\"on_time over 2\". Expected: less_than, equals or greater_than",
             "\"handler DoFly\". Expected: a kind: DoAffector",
             "line 1: can't understand \"system S\". Expected: a \"}\" at its end",
         }) {
        const size_t found = log.find(slip);
        ASSERT_NE(found, std::string::npos) << slip << " in:\n" << log;
        EXPECT_EQ(log.find(slip, found + 1), std::string::npos) << slip;
    }
    EXPECT_EQ(log.find("category"), std::string::npos);
}

TEST_F(ScriptsTest, DamagedScriptsAndMaterialsLoadAndRun) {
    const std::string intact = readFile(file(R"(
        material m { technique { pass { scene_blend src_colour one; specular 1 1 1; texture_unit { texture "" } } } }
        system S { scale 1 1 1; keep_local true
            technique A { material m; visual_particle_quota 20; renderer RibbonTrail { max_elements 4; ribbontrail_length 9 }
                emitter Line L { emission_rate 40; end 9 0 0; max_increment 1; time_to_live dyn_random { min 0; max 1 } }
                emitter Point { emits technique_particle B }; emitter Point { emits emitter_particle C }
                emitter Circle C { emission_rate dyn_curved_linear { control_point 0 9; control_point 1 2 } }
                affector Colour { time_colour 0 1 1 1 1; time_colour 1 0 0 0 }; affector Line { time_step 0.1 }
                affector PathFollower { path_follower_point 0 0 0; path_follower_point 1 2 3 }
                affector ForceField { octaves 2; worldsize 50 50 50 }; affector Align { resize true }
                observer OnExpire { handler DoPlacementParticle { force_emitter L; number_of_particles 2 } } }
            technique B { visual_particle_quota 5; renderer Beam { number_of_segments 3 }; behaviour Slave { }
                emitter Slave { master_technique_name A }; affector TextureAnimator { texture_coords_end 3 } }
            technique D { visual_particle_quota 9; emitter Box { emission_rate 60; box_width 9; duration 1; repeat_delay 1 }
                renderer Billboard { texture_coords_rows 2; texture_coords_columns 3 }
                emitter Position { add_position 1 2 3; start_texture_coords 1; end_texture_coords 5 }
                emitter SphereSurface { velocity dyn_oscillate { oscillate_frequency 2; oscillate_type square } }
                affector TextureAnimator { time_step 0.01; texture_animation_type random; texture_coords_end 4 }
                affector Randomiser { max_deviation_x 2; time_step 0.01 }; affector SineForce { max_frequency 3 }
                affector SphereCollider { radius 5 }; affector BoxCollider { box_width 4 }; affector Vortex { rotation_speed 2 }
                observer OnCount { count_threshold greater_than 2; handler DoScale { scale_fraction 0.5 } } } })"));
    const std::string path = tempFolder() + "damaged";
    testing::internal::CaptureStdout();
    damage(intact, [&](const std::string& bytes) {
        writeFile(path, bytes);
        purgeParticle3DCaches();
        stage->removeAllChildren();
        PoolManager::getInstance()->getCurrentPool()->clear();
        DeleteQueue::getInstance().flush();
        system = PSParticleSystem3D::create(path, path);
        if (!system) return false;
        stage->addChild(system);
        system->startParticleSystem();
        step(4);
        return system->getChildByName("A") && alive("A") > 0;
    });
    testing::internal::GetCapturedStdout();
}
