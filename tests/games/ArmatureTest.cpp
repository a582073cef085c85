#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"
#include "support/armatureFiles.h"

using testing::HasSubstr;

static const std::string prelude = R"(
        from C_object import *
        manager = CArmatureDataManager.GetInstance()

        def Start():
            global scene
            scene = CScene()
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)
            begin()

        def hero(file='hero.json', y=100):
            manager.AddArmatureXmlFileInfo('sheet.png', 'sheet.plist', file)
            figure = CArmature('hero')
            manager.RemoveArmatureFileInfo(file)
            figure.SetPos(100, y)
            scene.AddChild(figure)
            return figure
)";

static void addFiles(GameRun& game) {
    for (const std::string extension : {".json", ".xml", ".csb", ".c2b"}) {
        game.resource("Resources/hero" + extension, armatureFile(heroJson, extension));
    }
    game.resource("Resources/sheet.plist", sheetOfOneFrame("body.png"));
    game.resource("Resources/sheet.png", Picture{8, 8, std::vector<uint32_t>(64, 0xFF0000)}.png());
}

TEST(Armatures, LookTheSameFromEveryFormatAndCarryWhatAScriptGivesThem) {
    GameRun game(prelude + R"(
        def begin():
            global figures, sword
            figures = [hero('hero.' + kind, 20 + 30 * i) for i, kind in enumerate(['json', 'xml', 'csb', 'c2b', 'json'])]
            for figure in figures:
                figure.PlayAnimation('walk')
                figure.GoToFrameIndexAndPause(6)
            print 'at', [int(round(figure.GetBone('body').GetPos()[0])) for figure in figures]
            sword = CSprite.CreateWithFile('sheet.png')
            sword.SetScale(2)
            figures[4].GetBone('body').AddDisplay(sword, 0)

        frames = 0
        def Loop(time):
            global frames
            frames += 1
            if frames == 10:
                print 'hit', figures[0].GetBoneAtPoint(141, 21).GetName(), figures[0].GetBoneAtPoint(100, 20),
                print figures[4].GetBoneAtPoint(146, 146).GetName()
                print 'ready'
    )");
    addFiles(game);
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    game.stop();
    EXPECT_THAT(game.log(), HasSubstr("at [40, 40, 40, 40, 40]"));
    EXPECT_THAT(game.log(), HasSubstr("hit body None body"));
    for (int i = 0; i < 5; ++i) EXPECT_EQ(picture.at(141, 239 - 21 - 30 * i), 0xFF0000) << i;
    EXPECT_EQ(picture.count(0xFF0000), 4 * 64 + 256);
}

TEST(Armatures, TellTheirEventsInOrderAndPlayOnWithoutTheirManager) {
    GameRun game(prelude + R"(
        heard = []
        def begin():
            global figure
            figure = hero()
            figure.SetAnimationEventCallFunc(lambda armature, kind, name: heard.append((kind, name)))
            figure.SetFrameEventCallFunc(lambda bone, name, origin, now: heard.append((name, origin)))
            figure.PlayAnimation('walk')
            for i in range(50):
                manager.AddArmatureFileInfoAsync('hero.xml', lambda *_: heard.append('loaded'), i)
            CArmatureDataManager.Destroy()
            heard[:] = [event for event in heard if event != 'loaded']

        def Loop(time):
            if len(heard) < 5: return False
            print heard[:5]
            return True
    )");
    addFiles(game);
    EXPECT_EQ(game.run().status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("[(0, 'walk'), ('step', 15), (2, 'walk'), ('step', 15), (2, 'walk')]"));
}

TEST(Armatures, SurviveTheirCallbacksAndRings) {
    GameRun game(prelude + R"(
        done, figures, kept = set(), [], []
        deeds = [lambda a: a.InitWithName('nobody'), lambda a: a.RemoveBone(a.GetBone('body'), 1),
                 lambda a: a.Destroy(), lambda a: a.RemoveAllChildrenWithCleanup(), lambda a: a.GetBone('body').InitWithName('x'),
                 lambda a: a.PlayAnimationWithNamesList(['no', 'walk'], 0, 1)]

        def begin():
            for deed in deeds:
                figure = hero()
                def step(bone, name, origin, now, figure=figure, deed=deed):
                    if deed in done: return
                    kept.append((bone, bone.GetDisplayRenderNode()))
                    deed(figure)
                    done.add(deed)
                figure.SetFrameEventCallFunc(step)
                figure.PlayAnimation('walk')
                figures.append(figure)
            outer, inner = hero(), CArmature()
            bone = CBone('hand')
            inner.AddBone(bone, '')
            outer.GetBone('body').AddDisplay(inner, 0)
            bone.AddDisplay(outer, 0)
            outer.AddBone(bone, '')
            figures.extend([outer, inner, bone])
            print 'ring', bone.GetDisplayWithIndex(0), bone.GetDisplayWithIndex(7)
            below, above = hero(), CSprite()
            below.GetBone('body').AddDisplay(above, 0)
            below.GetBone('body').ChangeDisplayWithIndex(0, 1)
            scene.RemoveChild(below, 0)
            above.SetCascadeColorEnabled(1)
            above.AddChild(below)
            below.SetCameraMask(2, 1)
            below.SetColor(1, 2, 3)
            bone.AddDisplay(above, 1)
            host, guest = hero(), CArmature()
            host.GetBone('body').AddDisplay(guest, 0)
            scene.RemoveChild(host, 0)
            guest.AddChild(host)
            host.ConvertToWorldSpace(0, 0)
            figures.extend([below, above, host, guest])
            nobody = CArmature('nobody')
            answers = nobody.PlayAnimation('walk'), nobody.GetAnimationsCount(), nobody.GetAnimFrameCountByIndex(0)
            print 'nobody', answers

        frames = 0
        def Loop(time):
            global frames
            frames += len(done) == len(deeds)
            if frames == 3:
                scene.RemoveAllChildrenWithCleanup()
                del figures[:]
            if frames < 6: return False
            print 'kept', len([(bone.CheckPointIsInBoneRecursively(0, 0), skin.GetPos()) for bone, skin in kept])
            return True
    )");
    addFiles(game);
    EXPECT_EQ(game.run().status(), 0);
    for (const char* line : {"ring None None", "is in an armature already", "nobody (0, 0, -1)", "kept 6"}) {
        EXPECT_THAT(game.log(), HasSubstr(line));
    }
}

/// Figures of one bone, 20 points right of their origin at rest, that differ in what the bone shows.
static std::string figuresJson() {
    const auto movement = [](const std::string& name, const std::string& first, const std::string& last) {
        return R"({"name": ")" + name + R"(", "dr": 31, "mov_bone_data": [{"name": "body", "frame_data": [{"fi": 0, )" +
               first + R"(}, {"fi": 30, )" + last + "}]}]}";
    };
    const std::string movements = movement("rest", R"("x": 20)", R"("x": 20)") + "," +
                                  movement("far", R"("x": 120)", R"("x": 120)") + "," +
                                  movement("ease", R"("twE": 4)", R"("x": 100)") + "," +
                                  movement("short", R"("twE": -1, "twEP": [0, 1])", R"("x": 100)") + "," +
                                  movement("tint", R"("x": 20, "color": {})", R"("x": 20, "color": {"r": 0})");
    const std::pair<std::string, std::string> figures[] = {{"plain", R"("name": "body.png")"},
                                                           {"outer", R"("displayType": 1, "name": "plain")"},
                                                           {"fire", R"("displayType": 2, "plist": "sparks.plist")"},
                                                           {"egg", R"("displayType": 1, "name": "hen")"},
                                                           {"hen", R"("displayType": 1, "name": "egg")"}};
    std::string bones, animations;
    for (const auto& [name, display] : figures) {
        const std::string head = (bones.empty() ? R"({"name": ")" : R"(, {"name": ")") + name + "\", ";
        bones += head + R"("version": 1.1, "bone_data": [{"name": "body", "display_data": [{)" + display + "}]}]}";
        animations += head + R"("mov_data": [)" + movements + "]}";
    }
    return R"({"armature_data": [)" + bones + R"(], "animation_data": [)" + animations +
           R"(], "texture_data": [{"name": "body", "pX": 0.5, "pY": 0.5, "contour_data": [{"vertex": [{}, {"x": 4}, {"y": 4}]}]}]})";
}

/// One lasting red particle at the emitter.
static std::string sparksPlist() {
    std::string entries;
    for (const std::string key : {"startColorRed", "startColorAlpha", "finishColorRed", "finishColorAlpha",
                                  "maxParticles", "blendFuncSource"}) {
        entries += "<key>" + key + "</key><integer>1</integer>";
    }
    return "<plist><dict>" + entries +
           "<key>emissionRate</key><real>1000</real><key>duration</key><real>-1</real>"
           "<key>particleLifespan</key><real>1000</real><key>startParticleSize</key><real>8</real>"
           "<key>finishParticleSize</key><real>8</real><key>textureFileName</key><string>sheet.png</string>"
           "</dict></plist>";
}

TEST(Armatures, BlendEaseTakeEffectsAndCarryEveryKindOfDisplay) {
    GameRun game(prelude + R"(
        figures, blended = [], []
        def add(name='plain', movement=None):
            figure = CArmature(name)
            figure.SetPos(100, 10 + 16 * len(figures))
            scene.AddChild(figure)
            figures.append(figure)
            if movement:
                figure.PlayAnimation(movement)
                figure.GoToFrameIndexAndPause(15)
            return figure

        def begin():
            global mesh, fire, blending
            manager.AddArmatureXmlFileInfo('sheet.png', 'sheet.plist', 'figures.json')
            add(movement='ease'), add(movement='short'), add(movement='tint')
            add().SetLight(4)
            add().SetHSL(1, 120)
            add().SetCustomEffect(1, CShaderState.CreateFromSource(
                'attribute vec4 a_position; void main() { gl_Position = CC_MVPMatrix * a_position; }',
                'void main() { gl_FragColor = vec4(0.0, 0.0, 1.0, 1.0); }'))
            add('outer')
            add('outer', 'tint')
            corners = [0, 0, 8, 0, 8, 8, 0, 8]
            mesh = CSprite()
            mesh.InitWithPolyData(CTextureCache.GetInstance().AddImage('sheet.png'), corners, corners, [0, 1, 2, 0, 2, 3], 8, 8)
            add().GetBone('body').AddDisplay(mesh, 0)
            add('fire')
            fire = add('fire').GetBone('body')
            fire.GetDisplayRenderNode().SetPositionType(2)
            add('egg')
            blending = add()
            blending.PlayAnimation('far', 30)
            add('outer').SetOpacity(128)
            print 'blend starts at', int(blending.GetBone('body').GetPos()[0])

        frames = 0
        def Loop(time):
            global frames
            frames += 1
            blended.append(blending.GetBone('body').GetPos()[0])
            # The figure moves while its particles are hidden.
            if frames == 5: fire.SetVisible(0)
            if frames == 7: figures[10].SetPos(150, 170)
            if frames == 9: fire.SetVisible(1)
            if frames > 15 and blended[-3] == 120:
                print 'blend rises', blended == sorted(blended)
    )");
    addFiles(game);
    game.resource("Resources/figures.json", figuresJson()).resource("Resources/sparks.plist", sparksPlist());
    game.start();
    ASSERT_TRUE(game.waitFor("blend rises True"));
    const Picture picture = game.screen();
    game.stop();
    EXPECT_THAT(game.log(), HasSubstr("blend starts at 20"));
    EXPECT_THAT(game.log(), HasSubstr("armature egg shows itself"));
    const std::pair<int, uint32_t> rows[] = {{125, 0xFF0000}, {150, 0xFF0000}, {120, 0x7F0000}, {120, 0x800000},
                                             {120, 0x00FF00}, {120, 0x0000FF}, {140, 0xFF0000}, {140, 0x7F0000},
                                             {120, 0xFF0000}, {120, 0xFF0000}, {170, 0xFF0000}, {140, 0x000000},
                                             {220, 0xFF0000}, {140, 0x800000}};
    for (int row = 0; const auto& [x, colour] : rows) {
        const Picture pixel{1, 1, {picture.at(x + 1, 239 - 11 - 16 * row)}};
        EXPECT_EQ(pixel.count(colour, 2), 1) << "row " << row << ": " << std::hex << pixel.pixels[0];
        ++row;
    }
}

TEST(Armatures, AppearWhereTheyWalkAndLeaveEachDisplayItsOwnLook) {
    GameRun game(prelude + R"(
        figures = []
        def add(x, y):
            figure = CArmature('plain')
            figure.SetPos(x, y)
            scene.AddChild(figure)
            figures.append(figure)
            return figure.GetBone('body')

        def begin():
            global dark, faint, hidden, late
            manager.AddArmatureXmlFileInfo('sheet.png', 'sheet.plist', 'figures.json')
            add(-60, 20)
            figures[0].PlayAnimation('far', 0)

            dark, faint, hidden = [CSprite.CreateWithFile('sheet.png') for i in range(3)]
            bone = add(100, 60)
            bone.AddDisplay(dark, 1)
            bone.ChangeDisplayWithIndex(1, 1)
            dark.SetColor(0, 0, 0)
            bone.ChangeDisplayWithIndex(0, 1)
            faint.SetOpacity(128)
            add(100, 100).AddDisplay(faint, 0)
            hidden.SetVisible(0)
            add(100, 140).AddDisplay(hidden, 0)
            late = CSprite.CreateWithFile('sheet.png')
            add(100, 180).AddDisplay(late, 0)
            figures[-1].SetOpacity(128)
            late.SetOpacity(255)

        frames = 0
        def Loop(time):
            global frames
            frames += 1
            if frames == 10: print 'ready'
    )");
    addFiles(game);
    game.resource("Resources/figures.json", figuresJson());
    game.start();
    ASSERT_TRUE(game.waitFor("ready"));
    const Picture picture = game.screen();
    game.stop();
    EXPECT_EQ(picture.at(61, 239 - 21), 0xFF0000) << "walked into the picture";
    EXPECT_EQ(picture.at(121, 239 - 61), 0xFF0000) << "the tint of the other display";
    for (const int y : {101, 181}) {
        const Picture faint{1, 1, {picture.at(121, 239 - y)}};
        EXPECT_EQ(faint.count(0x800000, 2), 1) << std::hex << faint.pixels[0] << " at " << y;
    }
    EXPECT_EQ(picture.at(121, 239 - 141), 0x000000);
}
