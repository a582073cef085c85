#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>

#include "platform/Host.h"
#include "support/GameRun.h"
#include "support/files.h"

using testing::HasSubstr;
using testing::Not;

namespace fs = std::filesystem;

/// Stands in for a program of the desktop: prints its arguments, then does the rest.
static void pretend(GameRun& game, const std::string& program, const std::string& rest) {
    const std::string folder = game.home() + "bin/";
    writeFile(folder + program, "#!/bin/sh\nprintf '%s\\n' \"$(printf '<%s>' \"$@\")\" >&2\n" + rest);
    fs::permissions(folder + program, fs::perms::owner_all);
    game.environment("PATH", folder + ":" + std::getenv("PATH"));
}

static const std::string untilTheGameEnds = "while kill -0 $PPID 2>/dev/null; do sleep 0.1; done";

TEST(Sys, SwitchesGLInTheOrderOfDrawing) {
    GameRun game(R"(
        import C_sys
        from C_object import *
        GL_SCISSOR_TEST = 0x0C11
        GL_BLEND = 0x0BE2
        director = CDisplayLinkDirector.GetInstance()

        scene = CScene()
        layers = []

        def Start():
            director.StartAnimation()
            director.RunWithScene(scene)
            # Half transparent: what is drawn without blending shows its full colour.
            for order, x in ((0, 0), (20, 100), (40, 200)):
                layer = CLayerColor(255, 0, 0, 128, 100, 240)
                layer.SetPos(x, 0)
                layer.SetGlobalZ(order)
                scene.AddChild(layer)
                layers.append(layer)
            print 'GL', C_sys.getGLVersion(), C_sys.GetOpenGLErr()

        frames = 0
        def Loop(time):
            global frames
            frames += 1
            C_sys.glDisable(GL_BLEND, 10)
            C_sys.glEnable(GL_BLEND, globalZ=30)
            if frames == 5: print 'drawn'
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("drawn"));
    const Picture screen = game.screen();
    game.stop();
    EXPECT_THAT(game.log(), HasSubstr("GL "));
    EXPECT_NEAR(screen.at(50, 100) >> 16, 128, 2);
    EXPECT_EQ(screen.at(150, 100) >> 16, 255);
    EXPECT_NEAR(screen.at(250, 100) >> 16, 128, 2);
}

TEST(Sys, ShowsAQRCode) {
    GameRun game(R"(
        import C_sys
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()
        scene = CScene()
        refused = [C_sys.GenerateQRImage(text, size) for text, size in (('', 100), ('x' * 5000, 100), ('x', 0))]
        texture = C_sys.GenerateQRImage('hello', 210.9)
        print refused, repr(C_sys.ParseQRTexture(texture)), C_sys.ParseQRTexture(None)
        code = CSprite.CreateWithTexture(texture)

        def Start():
            director.StartAnimation()
            director.RunWithScene(scene)
            code.SetPos(160, 120)
            scene.AddChild(code)

        frames = 0
        def Loop(time):
            global frames
            frames += 1
            if frames == 5: print 'drawn'
    )");
    game.start();
    ASSERT_TRUE(game.waitFor("drawn"));
    const Picture screen = game.screen();
    game.stop();
    EXPECT_THAT(game.log(), HasSubstr("[None, None, None] '' None\n"));
    // 21 modules of 10 points. A finder pattern in three corners: a ring, a gap, a square.
    for (const auto& [x, y] : {std::pair(60, 20), {260, 20}, {60, 220}, {90, 50}}) EXPECT_EQ(screen.at(x, y), 0) << x;
    EXPECT_EQ(screen.at(70, 30), 0xFFFFFF);
}

TEST(Sys, GoesOnWhileTheBrowserIsOpen) {
    GameRun game(R"(
        import C_sys
        C_sys.OpenUrl('file:///bin/sh')
        C_sys.OpenUrl('HTTPS://example.com/?a=$(id) b')
        print 'going on'
    )");
    pretend(game, "xdg-open", untilTheGameEnds);
    game.start();
    EXPECT_TRUE(game.waitFor("going on") && game.waitFor("<HTTPS://example.com/?a=$(id) b>"));
    EXPECT_THAT(game.log(), HasSubstr("are opened, not \"file:...\""));
    EXPECT_THAT(game.log(), Not(HasSubstr("/bin/sh")));
}

TEST(Sys, ShowsAlertsInTurnAndNoneTwice) {
    GameRun game(R"(
        import C_sys
        for text in ['first'] * 50 + ['\xd6\xd0', 'last']: C_sys.ShowAlert(text)
        open('read', 'w').close()
    )");
    pretend(game, "zenity", "until [ -e read ]; do sleep 0.1; done; echo \"$4\" >> shown; echo \"closed $4\"");
    game.start();
    ASSERT_TRUE(game.waitFor("closed --text=last"));
    EXPECT_EQ(readFile(game.folder() + "shown"), "--text=first\n--text=\xe4\xb8\xad\n--text=last\n");
}

TEST(Sys, LetsThePlayerChooseAFile) {
    GameRun game(R"(
        import C_sys
        print [C_sys.BrowseAndGetFilePath('Take', ['Pictures', '*.png;*.j2k']),
               C_sys.MacBrowseAndGetFilePath('Cancel', [])], 'chosen'
    )");
    pretend(game, "zenity", "echo '/a b.PNG'; [ \"$2\" = --title=Take ]");
    game.start();
    ASSERT_TRUE(game.waitFor("chosen"));
    EXPECT_THAT(game.log(), HasSubstr("<--file-filter=*.png *.j2k | *.[pP][nN][gG] *.[jJ]2[kK]>"));
    EXPECT_THAT(game.log(), HasSubstr("['/a b.PNG', '']"));
}

TEST(Sys, UpdatesItselfAndRestartsWhileItStarts) {
    GameRun game(R"(
        import C_sys
        from C_object import *
        home = C_sys.GetHomeDirectory()
        def Unpacked(success, message):
            global done
            print 'unpacked', success, message, C_sys.LoadFile('new/news.txt')
            done = True

        done = False
        def Start():
            CDisplayLinkDirector.GetInstance().StartAnimation()
            C_sys.UnZipFileAsync(home + 'update.zip', home + 'new', 1, Unpacked, None)
            starts = (C_sys.LoadUserData('starts') or '') + 'x'
            C_sys.SaveUserData('starts', starts)
            if len(starts) < 3: return C_sys.RestartGame()
            print [C_sys.Zip2Fls(home + 'update.zip', None), C_sys.FileExist('update.fls'),
                   C_sys.UnZipFile(home + 'update.zip', None, 1), C_sys.MergeFlsFile(None, None, None)]

        def Loop(time):
            return done
    )");
    game.resource("news.txt", "hello").resource("Resources/keep", "");
    engine::host::runProgram({"zip", "-qj", game.resources() + "Resources/update.zip", game.resources() + "news.txt"});
    game.run();
    EXPECT_THAT(game.log(), HasSubstr("[1, 1, 0, -1]"));
    EXPECT_THAT(game.log(), HasSubstr("unpacked 1 success hello"));
    EXPECT_THAT(game.log(), Not(HasSubstr("Error")));  // Of the callbacks of scripts that have ended.
}

TEST(Sys, AThreadUsesTheWindowBetweenFramesAndTakesNoPicture) {
    GameRun game(R"(
        import C_sys, threading
        from C_object import *
        frames = 0
        def work():
            while frames < 30: C_sys.GetClipboardString()
            shot = CScreenShot()
            print [shot.GetTexture(), shot.GetCameraTexture(0)]
        scene, worker = CScene(), threading.Thread(target=work)

        def Start():
            CDisplayLinkDirector.GetInstance().RunWithScene(scene)
            worker.start()

        def Loop(time):
            global frames
            frames += 1
            return not worker.is_alive()
    )");
    game.run();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("[None, None]"));
}

TEST(Sys, TakesAnIconOfAnySize) {
    GameRun game(R"(
        import C_sys, _struct, zlib
        def chunk(kind, data):
            return _struct.pack('>I', len(data)) + kind + data + _struct.pack('>i', zlib.crc32(kind + data))
        with open(C_sys.GetHomeDirectory() + 'icon.png', 'wb') as icon:
            icon.write('\x89PNG\r\n\x1a\n' + chunk('IHDR', _struct.pack('>IIBBBBB', 2101, 2101, 8, 0, 0, 0, 0)) +
                       chunk('IDAT', zlib.compress('\0' * 2102 * 2101)) + chunk('IEND', ''))
        print 'icons', [C_sys.SetIcon(name) for name in ('icon.png', 'keep', 'missing.png')]
    )");
    game.resource("Resources/keep", "no picture").start();
    EXPECT_TRUE(game.waitFor("icons [1, 0, 0]"));
}

TEST(Sys, CrashesWhenAskedAndLeavesItsLog) {
    GameRun game("import C_sys; C_sys.TestEngineCrash()");
    game.resource("Resources/keep", "").run();
    EXPECT_EQ(game.status(), -SIGABRT);
    EXPECT_THAT(readFile(game.resources() + "Resources/EngineLog.txt"), HasSubstr("ready to test crash"));
}
