#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "games/colours.h"
#include "support/GameRun.h"
#include "support/animationFiles.h"

using testing::HasSubstr;
using testing::Not;

namespace {

/// Plays the generator `steps` of the module "play": a frame passes at each yield, and the game then stands still.
class AnimationGame : public GameRun {
public:
    explicit AnimationGame(const std::string& play)
        : GameRun(R"(
            import traceback, stage, play
            steps = play.steps()
            def Start():
                stage.begin()
            def Loop(time):
                try:
                    next(steps)
                except StopIteration:
                    stage.rest()
                except Exception:
                    print 'FAILED', traceback.format_exc()
        )") {
        script("play", play);
        script("stage", R"(
            from C_object import *
            from C_publicEx import *
            director = CDisplayLinkDirector.GetInstance()
            scenes, kept, resting = [], [], []
            def begin():
                scenes.append(CScene())
                director.RunWithScene(scenes[0])
                CSpriteFrameCache.GetInstance().AddSpriteFramesWithFile('sheet.plist')
            def rest():
                resting.append(1)
                if len(resting) == 3: print 'played'
            def show(node, x, y):
                node.SetPos(x, y)
                scenes[0].AddChild(node)
                kept.append(node)
                return node
            def same(found, expected):
                assert found == expected, '%r is not %r' % (found, expected)
            def raised(call, *arguments):
                try:
                    call(*arguments)
                except Exception as error:
                    return type(error).__name__
        )");
        resource("Resources/sheet.png", sheetPng());
        resource("Resources/sheet.plist", sheetPlist());
        resource("Resources/sheet.atlas", sheetAtlas);
    }

    void playToTheEnd() {
        start();
        EXPECT_TRUE(waitFor("played"));
        _picture = screen();
        stop();
        EXPECT_THAT(log(), Not(HasSubstr("FAILED")));
    }
    /// In the scene's coordinates.
    uint32_t at(int x, int y) const { return _picture.at(x, 239 - y); }

private:
    Picture _picture;
};

const std::string runner = setFile({{.actions = "State run;Sequence;.Picture red.png;.DelayTime 0.5;.KeyFrame hit 2;"
                                                ".Picture blue.png;.DelayTime 0.5;.ActionEnd;"
                                                "State rest;Sequence;.Picture green.png;.DelayTime 9;.ActionEnd"}});

const std::string turning = skeletonJson(R"('bones': [{'name': 'root'}],
    'slots': [{'name': 'body', 'bone': 'root', 'attachment': 'red'}],
    'skins': {'default': {'body': {'red': {'width': 64, 'height': 64}, 'onlyInAtlas': {}}},
              'cloth': {'body': {'red': {'type': 'mesh', 'path': 'green', 'uvs': [0.1, 0.1, 0.9, 0.1, 0.9, 0.9, 0.1, 0.9, 0.5, 0.5],
                  'vertices': [-30, 30, 30, 30, 30, -30, -30, -30, 0, 0], 'triangles': [0, 1, 4, 2, 3, 4]}}}},
    'events': {'hit': {'int': 7}},
    'animations': {'turn': {'bones': {'root': {'rotate': [{}, {'time': 1, 'angle': 45}]}}, 'events': [{'time': 0.5, 'name': 'hit'}]},
                   'idle': {}})");

}  // namespace

TEST(AnimSets, PartsBesideASetGoWhenItGoes) {
    AnimationGame game(R"(
        from stage import *
        def steps():
            away, moved = CMultiAnimSet(), CMultiAnimSet()
            for rider in away, moved:
                rider.InitWithFile('rider')
                rider.SetParent(scenes[0])
                scenes[0].RemoveChild(rider, 1)
                kept.append(rider)
            moved.SetParent(show(CNode(), 200, 100))
            yield
    )");
    game.resource("Resources/rider", setFile({{.kind = 4, .files = "red.png", .position = "40 40"}}));
    game.playToTheEnd();
    EXPECT_EQ(game.at(40, 40), 0);
    EXPECT_EQ(game.at(240, 140), red);
}

TEST(AnimSets, TellTheirScriptOfKeyFramesAndEnds) {
    AnimationGame game(R"(
        from stage import *
        heard = []
        class Hero(CAnimSet):
            def KeyFrame(self, name): heard.append(name)
            def ActionEnd(self): heard.append('end')
        def hero(x, y, file='hero', **flags):
            made = show(Hero(), x, y)
            same(made.InitWithFile(file, **flags), True)
            return made
        def steps():
            live = hero(40, 200)
            live.SetAnim('run')
            while 'end' not in heard: yield
            yield
            same(heard, ['hit 2', 'end'])
            for x, time in (120, 0.4), (200, 0.6):
                still = hero(x, 200)
                still.SetAnim('run')
                still.StepAnim(time)
                still.PauseAnim()
            same(heard[2:], ['hit 2'])

            grey = hero(280, 200, bShader=True)
            grey.SetGrey(True)
            show(grey.Clone(), 280, 120)
            hero(40, 120, 'clipped')
            hero(120, 120, 'clipped', extParams=8)
            hero(40, 40, 'dim').SetLight(1)
            hero(120, 40, 'dim')

            same((live.GetName(), live.GetValuableRect(), live.GetKeyPoint(), live.GetRowCol()), ('hero', (1, 2, 3, 4), (5, 6), (7, 8)))
            same((live.GetAllStates(), live.GetAnimNameList(), live.GetAllPlist()), (['run', 'rest'], ['body'], {'sheet.plist'}))
            same((type(live.GetAnimByName('body')), live.GetAnimByName('none')), (CSprite, None))
            same((live.FindActionByTag('a'), live.SetAnim(), live.ParseAnim('text', 4000000000)), (False, None, None))
            same((live.InitWithFile('hero', 0, False), live.InitWithFile('hero', createAct=False)), (False, True))
            same(type(CMultiAnimSet().Clone()), CMultiAnimSet)
            same(CAniSprite.CreateWithRes('none'), None)
    )");
    game.resource("Resources/hero", runner);
    game.resource("Resources/clipped", setFile({{}}, "Clip 1 20 20\n"));
    game.resource("Resources/dim", setFile({{.kind = 5, .extraLines = "AnimExColor 100 100 100"}}));
    game.playToTheEnd();
    EXPECT_EQ(game.at(120, 200), red);
    EXPECT_EQ(game.at(200, 200), blue);
    const uint32_t grey = game.at(280, 120);
    EXPECT_TRUE(grey != black && grey >> 16 == (grey & 0xFF)) << grey;
    for (const int x : {40, 120}) {
        EXPECT_EQ(game.at(x + 8, 112), red);
        EXPECT_EQ(game.at(x + 12, 120), black);
    }
    EXPECT_EQ(game.at(40, 40), 200u << 16);
    EXPECT_EQ(game.at(120, 40), 100u << 16);
}

TEST(AnimSets, MayBeReloadedDroppedOrRestartedFromTheirOwnCalls) {
    AnimationGame game(R"(
        from stage import *
        heard = []
        class Hero(CAnimSet):
            def KeyFrame(self, name):
                heard.append(self.plan)
                if self.plan == 'reload': self.InitWithFile('hero', 1)
                if self.plan == 'drop': kept.remove(self)
            def ActionEnd(self):
                heard.append('end of ' + self.plan)
                self.SetAnim('rest')
                self.AddAnim('run')
        def start(plan):
            hero = show(Hero(), 50, 50)
            hero.plan = plan
            hero.InitWithFile('hero')
            hero.SetAnimSpeed(10000)
            hero.SetAnim('run')
            hero.SetAnimSpeed(0)
        def steps():
            for plan in 'reload', 'drop', 'go on': start(plan)
            while 'end of go on' not in heard: yield
            yield
            same(heard, ['reload', 'drop', 'go on', 'end of go on'])
            same(kept[-1].GetStateName(), 'rest')
    )");
    game.resource("Resources/hero", runner);
    game.playToTheEnd();
    EXPECT_EQ(game.at(50, 50), green);
}

TEST(AnimSets, NameTheStateThatTheirScriptPlaysAtAnEnd) {
    AnimationGame game(R"(
        from stage import *
        ends = []
        class Hero(CAnimSet):
            def ActionEnd(self):
                ends.append(self.GetStateName())
                if len(ends) == 2: self.PlayAnimByState('rest')
        def steps():
            hero = show(Hero(), 50, 50)
            hero.InitWithFile('hero')
            hero.SetAnim('run')
            while len(ends) < 1: yield
            hero.PlayAnimByState('run')
            while len(ends) < 2: yield
            same((ends, hero.GetStateName()), (['run', 'run'], 'rest'))
    )");
    game.resource("Resources/hero", runner);
    game.playToTheEnd();
}

TEST(AnimSets, HearNothingMoreOfAStateThatTheirScriptHasLeft) {
    AnimationGame game(R"(
        from stage import *
        class Hero(CAnimSet):
            def KeyFrame(self, name): self.hear(name)
            def ActionEnd(self): self.hear('end')
            def hear(self, what):
                self.heard.append(what)
                if what == self.cue:
                    self.StopAnim()
                    self.SetAnim(self.next)
        def start(state, loop, cue, next):
            hero = show(Hero(), 50, 50)
            hero.heard, hero.cue, hero.next = [], cue, next
            hero.InitWithFile('hero')
            hero.SetAnim(state, loop)
            return hero
        def steps():
            struck, looping = start('strike', False, 'hit', 'rest'), start('strike', True, 'end', 'rest')
            posing = start('pose', False, 'end', 'pose')
            while 'end' not in looping.heard or len(posing.heard) < 100: yield
            same((struck.heard, struck.GetStateName()), (['raise', 'hit'], 'rest'))
            same(looping.heard, ['raise', 'hit', 'end'])
    )");
    game.resource("Resources/hero",
                  setFile({{.actions = "State strike;Sequence;.KeyFrame raise;.DelayTime 0.1;.KeyFrame hit;.ActionEnd;"
                                       "State pose;Sequence;.Picture blue.png;.ActionEnd;State rest;DelayTime 999"}}));
    game.playToTheEnd();
}

TEST(Skeletons, OfBothKindsTurnAndReport) {
    AnimationGame game(R"(
        from stage import *
        def steps():
            for x, create in (60, CSpineAnimation.CreateWithFile), (200, CSpineAnimation.CreateFromSpriteFrame):
                heard = []
                node = show(create('turn.json', 'sheet.atlas'), x, 180)
                node.SetEventListener(lambda *values: heard.append(values))
                node.SetEventListener(5)
                node.SetCompleteListener(lambda *values: heard.append(values))
                node.SetEndListener(lambda track: heard.append('end'))
                entry = node.SetAnimation(0, 'turn', loop=False)
                node.SetTrackEndListener(entry, lambda track: heard.append('own end'))
                node.GotoPause(0.6)
                same((heard, node.GetRunningAnimation(), node.GetCurrentTimeDict().keys()), ([], {0: 'turn'}, ['0']))
                node.GotoPlay(0)
                while 'end' not in heard: yield
                same(heard, [(0, 'hit', 7, 0.0, None), (0, 1), 'own end', 'end'])
                same(raised(node.SetTrackEndListener, entry, None), 'SystemError')
                same(node.SetSkin('none'), 0)
                show(create('turn.json', 'sheet.atlas'), x, 60).SetSkin('cloth')

            same((node.GetSkeletonSize(), node.GetTimeScale(), node.GetSlotsTuple()), ((40, 50), (1.0,), ('body',)))
            same((node.GetAnimationDurationDict(), node.GetSkinNames()), ({'turn': 1, 'idle': 0}, ['default', 'cloth']))
            same(node.GetPlaceholdersOnSlot('body', hasSkinInfo=1), {'red': 'default'})
            same((raised(node.SetAnimation), raised(node.SetMix), node.GetBoneByName(1)), ('Exception', 'Exception', None))
            node.SetAnimation(999, 'turn')

            manager = CSpineAnimationManager()
            for files in ('turn.txt', 'sheet.atlas'), ('turn.json', 'no.atlas'), ('turn.json', 'empty.atlas'):
                same(CSpineAnimation.CreateWithFile(*files), None)
            for name in 'none', 'broken', 'other', 'old': CSpineAnimation.CreateWithFile(name + '.json', 'sheet.atlas')
            same(manager.GetSpineVersion('turn.json'), '3.2.01')

            director.GetScheduler().SetTimeScale(0.5)
            for frame in range(10):
                node.GotoPause(0)
                node.GotoPlay(0)
                node.GotoPlay(float('inf'))
                yield
    )");
    game.resource("Resources/turn.json", turning)
        .resource("Resources/empty.atlas", "\n")
        .resource("Resources/broken.json", "{5")
        .resource("Resources/other.json", "{}")
        .resource("Resources/old.json", skeletonJson("'bones': []", "2.1"));
    game.playToTheEnd();
    for (const int x : {60, 200}) {
        EXPECT_EQ(game.at(x + 41, 180), red) << "a tip of the diamond";
        EXPECT_EQ(game.at(x + 28, 208), black) << "a corner of the square";
        EXPECT_EQ(game.at(x, 80), green);
        EXPECT_EQ(game.at(x + 20, 60), black) << "between the mesh's triangles";
    }
    for (const char* line :
         {"turn.txt: it is neither", "none.json: it is missing", "broken.json: Missing a name",
          "other.json: it is no skeleton", "unsuported spine version 2.1 !!! old.json", "Region not found: red",
          "Animation not found: turn", "Can not create region ShaderSprite by name onlyInAtlas!"}) {
        EXPECT_THAT(game.log(), HasSubstr(line));
    }
}

TEST(Skeletons, CarryNodesAndChangePictures) {
    AnimationGame game(R"(
        from stage import *
        def skeleton(x, y):
            return show(CSpineAnimation.CreateFromSpriteFrame('turn.json', 'sheet.atlas'), x, y)
        def carry(node, cover):
            bone, load = node.GetBoneByName('root', cover), CSprite.CreateWithSpriteFrameName('blue.png')
            load.SetPos(30, 0)
            load.SetScale(0.25)
            bone.AddChild(load)
            load.Entrust()
            return bone
        def steps():
            kept.append(carry(skeleton(40, 200), True))
            kept.append(carry(skeleton(130, 200), False))
            same((kept[-1].GetBoneName(), kept[-1].GetAttachedSlotsTuple()), ('root', ('body',)))
            carry(skeleton(220, 200), True).Entrust()
            turned = skeleton(40, 120)
            kept.append(carry(turned, True))
            turned.SetAnimation(0, 'turn', False)
            turned.GotoPause(2)

            emptied = skeleton(130, 120)
            old = carry(emptied, True)
            emptied.RemoveAllChildrenWithCleanup(True)
            same((old.GetBoneName(), emptied.GetBoneByName('root') == old), ('', False))

            skeleton(40, 40).ReplaceAttachment('body', 'red', 'blue.png')
            cloth = skeleton(130, 40)
            cloth.SetSkin('cloth')
            faint = skeleton(220, 40)
            faint.SetOpacity(128)
            yield
            yield
            cloth.GetAttachment('body', 'red').SetSpriteFrame(CSpriteFrameCache.GetInstance().GetSpriteFrameByName('blue.png'))
            turned.SetGrey(True)
            same((turned.IsGrey(), cloth.IsGrey()), (1, 0))
    )");
    game.resource("Resources/turn.json", turning);
    game.playToTheEnd();
    EXPECT_EQ(game.at(40 + 26, 200), blue);
    EXPECT_EQ(game.at(130 + 26, 200), red);
    EXPECT_EQ(game.at(130 + 35, 200), blue);
    EXPECT_EQ(game.at(220 + 26, 200), red) << "the bone's node has left with its wrapper";
    EXPECT_EQ(game.at(40 + 21, 120 + 21), blue);
    EXPECT_EQ(game.at(130 + 26, 120), red);
    EXPECT_EQ(game.at(40, 40), blue);
    EXPECT_EQ(game.at(130, 60), blue);
    EXPECT_EQ(game.at(150, 40), black);
    EXPECT_EQ(game.at(220, 40), 0x800000u);
}

TEST(Skeletons, CallNoListenerOfScriptsThatHaveRestarted) {
    AnimationGame game(R"(
        import os, C_sys
        from stage import *
        def steps():
            node = show(CSpineAnimation('turn.json', 'sheet.atlas'), 0, 0)
            life = os.environ.get('LIFE', 'first')
            node.SetStartListener(lambda track, write=os.write: write(1, 'heard in the %s life\n' % life))
            node.SetAnimation(0, 'turn')
            os.environ['LIFE'] = 'second'
            if life == 'first': C_sys.RestartGame()
            yield
    )");
    game.resource("Resources/turn.json", turning);
    game.playToTheEnd();
    EXPECT_THAT(game.log(), Not(HasSubstr("heard in the first life")));
    EXPECT_THAT(game.log(), HasSubstr("heard in the second life"));
}
