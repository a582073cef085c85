#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"
#include "support/files.h"

using testing::ContainsRegex;
using testing::HasSubstr;

TEST(Scripts, ErrorsAreToldAndTheGameGoesOn) {
    GameRun game(R"(
        # coding: utf-8
        import C_debug, C_object

        def tell(text):
            print 'told', len(text) > 50

        def Start():
            C_object.CDisplayLinkDirector.GetInstance().StartAnimation()
            C_debug.SetErrorCallback(tell)
            print 'start'
            unknown

        def Loop(time):
            if time > 0.2: return 1
            if time == 0: raise ValueError(u'第一')
    )");
    game.run();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(),
                ContainsRegex("start\n.*\nFile '.*main.py', line 12 ,in 'Start'\n.*NameError'>: .*unknown"));
    EXPECT_THAT(game.log(), HasSubstr("ValueError'>: 第一\n"));
    EXPECT_THAT(game.log(), HasSubstr("told True\n"));
}

TEST(Scripts, ChooseTheirLogsAndReloadModules) {
    GameRun game(R"(
        import C_debug, C_object, helper

        def Start():
            C_object.CDisplayLinkDirector.GetInstance().StartAnimation()
            C_debug.SetStdOut('mine.txt')
            C_debug.SetStdErr('errors.txt')
            C_debug.Print('quiet')
            C_debug.ColorPrint('red', 'loud')
            C_debug.ColorPrint('red', 'wrong', outputStdErr=1)
            C_debug.SetStdErr('')
            print C_debug.ReloadModule('helper')
            C_debug.ReloadModule('nothing')

        def Loop(time):
            return 1
    )");
    game.script("helper", "print 'loaded'").resource("Resources/mine.txt", "").run();
    EXPECT_THAT(game.log(), ContainsRegex("loaded\nloud\nwrong\nloaded\n1\n.*No module named nothing"));
    EXPECT_THAT(readFile(game.resources() + "Resources/mine.txt"), ContainsRegex("quiet.*loud.*wrong"));
    EXPECT_EQ(readFile(game.folder() + "errors.txt"), "wrong\n");
}

TEST(Scripts, TextsKeepWhatWasPutIntoThem) {
    GameRun game(R"(
        import C_marshal, C_object

        def Start():
            C_object.CDisplayLinkDirector.GetInstance().StartAnimation()
            # Plain strings, until a game asks for more.
            before = ['%s has %d%%'.rplformat('Tom', 5), ', '.rpljoin(['x', 'y']), 'a'.rpladd('b'),
                      'a$b'.rplreplace('$b', 'c'), 'a$b'.xreplace('a', 'x', '$b', 'c')]
            print before, set(map(type, before))
            print C_marshal.loads('<$1@!,1@:Tom,>').packet()

            C_marshal.use_rplstr()
            r = '%s has %d%%'.rplformat('Tom', 5)
            print r, C_marshal.loads(C_marshal.dumps(r)), C_marshal.loads(C_marshal.dumps(r)).packet()

        def Loop(time):
            return 1
    )");
    game.run();
    EXPECT_THAT(game.log(), HasSubstr("['Tom has 5%', 'x, y', 'ab', 'ac', 'xc'] set([<type 'str'>])\nTom!\n"));
    EXPECT_THAT(game.log(), HasSubstr("Tom has 5% Tom has 5% ('$1@ has $2@%', {'1@': 'Tom', '2@': '5'})\n"));
}

TEST(Scripts, TheirThreadsAreRefusedWhatNeedsOpenGL) {
    GameRun game(R"(
        import threading
        from C_object import *

        scene, model, effect = CScene(), CSprite3D(), CEffect3D()
        def makeLayer(): scene.layer = CLayerColor(9, 9, 9, 255); scene.AddChild(scene.layer)
        def makeModel(): return model.InitWithFile('shard.obj')
        def makeEffect(): effect.InitWithFile('spark.gfx')

        def attempt(work):
            try: work()
            except RuntimeError as error: print error

        def Start():
            for work in makeEffect, makeModel, lambda: CShaderState.CreateFromSource('a', 'b'), scene.Visit, makeLayer:
                worker = threading.Thread(target=attempt, args=[work])
                worker.start()
                worker.join()
            print 'made', makeModel()
            makeLayer()
            red, blue = CTexture2D(), CTexture2D()
            red.InitWithData('\xff\0\0\xff', 1, 1, 2)
            blue.InitWithData('\0\0\xff\xff', 1, 1, 2)
            worker = threading.Thread(target=red.SetTexParams, args=[0x2600, 0x2600, 0x812f, 0x812f])
            worker.start()
            worker.join()
            print 'red', red.GetPixel(0, 0)
            scene.AddChild(model)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)

        def Loop(seconds):
            return seconds > 0
    )");
    game.resource("Resources/spark.gfx", "7 1 2 none none 0 none 1 capacity_donbm6v 1 1 0");
    game.resource("Resources/shard.obj", "v 0 0 0\nv 50 0 0\nv 0 50 0\nf 1 2 3\n").run();
    const std::string refusal = "this needs OpenGL, which only the main thread has\n";
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr(refusal + refusal + refusal + refusal));
    EXPECT_THAT(game.log(), HasSubstr("made 1\n"));
    EXPECT_THAT(game.log(), HasSubstr("red (255, 0, 0, 255)\n"));
}

TEST(Scripts, TheirThreadsLeaveTheSceneAloneWhileItIsDrawn) {
    GameRun game(R"(
        import threading, time
        from C_object import *

        scene = CScene()
        crowd = [CNode() for i in range(5000)]  # Takes a while to visit.
        rounds = 0

        def shuffle():
            global rounds
            while True:  # Also while the program ends.
                for i in range(50):
                    crowd.append(CNode())
                    scene.AddChild(crowd[-1], -i)
                time.sleep(0.0002)
                del crowd[:50]
                time.sleep(0.0002)
                rounds += 1

        def Start():
            for node in crowd: scene.AddChild(node)
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)
            threading.Thread(target=shuffle).start()

        def Loop(seconds):
            if rounds < 30 or seconds < 2: return
            # Who waits for a thread doesn't keep it from the engine.
            other = threading.Thread(target=scene.SetPos, args=(1, 2))
            other.start()
            other.join()
            print 'at', scene.GetPos()
            return 1
    )");
    game.run();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("at (1.0, 2.0)\n"));
    EXPECT_THAT(game.log(), testing::Not(ContainsRegex("Error|ERROR")));
}
