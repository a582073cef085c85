#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "platform/Host.h"
#include "support/GameRun.h"
#include "support/files.h"

using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace fs = std::filesystem;

/// Each of its steps is followed by a drawn frame; the game ends after the last.
static std::string playing(const std::string& steps) {
    return R"(
        import C_sys, os
        from C_object import *
        director = CDisplayLinkDirector.GetInstance()
        scene = CScene()
        def Start():
            director.StartAnimation()
            director.RunWithScene(scene)
        def Loop(time):
            return next(steps, 'end') == 'end'
    )" + steps +
           R"(
        steps = Play()
    )";
}

TEST(Services, ACrashIsToldOfAtTheNextStart) {
#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
    const auto [signal, name] = std::pair(SIGABRT, "SIGABRT");  // The sanitizer keeps the other for itself.
#else
    const auto [signal, name] = std::pair(SIGSEGV, "SIGSEGV");
#endif
    const std::string memory = "crash-test-" + std::to_string(getpid());
    GameRun game(playing(R"(
        def Play():
            if os.path.exists('crashed'): return
            open('crashed', 'w').close()
            C_sys.CreateShareMem('', os.environ['MEMORY'], 8)
            print 'ready'
            while True: yield
    )"));
    game.environment("MEMORY", memory).start();
    ASSERT_TRUE(game.waitFor("ready"));
    EXPECT_TRUE(fs::exists("/dev/shm/" + memory));
    kill(game.processId(), signal);
    game.finish();
    EXPECT_EQ(game.status(), -signal);
    EXPECT_FALSE(fs::exists("/dev/shm/" + memory));

    // While the file can't be written the report waits; a damaged one doesn't.
    const std::string reports = game.home() + ".cache/zuZezi/Game.app/CrashReports/";
    const fs::path report = fs::directory_iterator(reports)->path();
    const fs::perms ownerOnly = fs::perms::owner_read | fs::perms::owner_write;
    EXPECT_EQ(fs::status(report).permissions(), ownerOnly);
    const std::string path = game.resources() + "Resources/EngineLog.crash";
    fs::create_directories(path);
    writeFile(reports + "0.report", "damaged");
    game.run();
    EXPECT_TRUE(fs::exists(report));
    EXPECT_FALSE(fs::exists(reports + "0.report"));

    fs::remove(path);
    fs::copy(report, reports + "later.report");
    game.run();
    EXPECT_THAT(readFile(path), AllOf(StartsWith(std::string("Engine Ver:\t3.10.115\n") + name + "\n0 "),
                                      HasSubstr("Application::run"), EndsWith("\nNet Codes:\tGetNetworkDump\n")));
    EXPECT_EQ(fs::status(path).permissions(), ownerOnly);
    EXPECT_TRUE(fs::is_empty(reports));
}

TEST(Services, AScreenshotOfAQRCodeCanBeScanned) {
    GameRun game(playing(R"(
        def Play():
            white, code = CLayerColor(255, 255, 255, 255, 400, 400), CSprite()
            code.SetTexture(C_sys.GenerateQRImage('HELLO 123', 290))
            code.SetTextureRect(0, 0, 290, 290)
            code.SetPos(200, 200)
            scene.AddChild(white)
            scene.AddChild(code)
            shot = CScreenShot()
            shot.GetTextureWithCallFunc(CCallFunc(lambda texture: None), outputPath='code.png')
            yield
    )"));
    game.setting("WindowWidth", "400").setting("WindowHeight", "400").resource("Resources/keep", "").run();
    std::string text;
    engine::host::runProgram({"zbarimg", "--quiet", "--raw", "--nodbus", game.resources() + "Resources/code.png"},
                             &text);
    EXPECT_EQ(text, "HELLO 123\n");
}

TEST(Services, ScreenshotsAreScaledReplacedAndChained) {
    GameRun game(playing(R"(
        shots = {}
        def show(texture, name):
            print name, texture and tuple(map(int, texture.GetContentSizeInPixels()))
            if name == 'half':
                shots['a'].GetTextureWithCallFunc(CCallFunc(show, 'chained'), 2, 'absent/x.png')
            if name == 'chained':
                shots.clear()
        def Play():
            corner = CLayerColor(255, 0, 0, 255, 100, 50)
            scene.AddChild(corner)
            shot = shots['a'] = CScreenShot()
            shot.GetTextureWithCallFunc(CCallFunc(show, 'replaced'))
            shot.GetTextureWithCallFunc(CCallFunc(show, 'half'), 0.5, os.path.abspath('half.png'))
            shot.GetTextureWithCallFunc(None)
            shot = CScreenShot()
            shot.GetTextureWithCallFunc(CCallFunc(show, 'dropped'))
            shot = CScreenShot()
            shot.GetTextureWithCallFunc(CCallFunc(show, 'tiny'), scale=0.001)
            yield
            yield
            show(shot.GetCameraTexture(0, scale=0.25), 'camera')
            print 'others', shot.GetCameraTexture(3), shot.GetCameraTexture(32)
            show(shot.GetTexture(), 'now')
    )"));
    game.run();
    EXPECT_EQ(game.status(), 0);
    for (const char* line : {"half (160, 120)", "tiny None", "chained (320, 240)", "Resources/absent/x.png",
                             "camera (80, 60)", "others None None", "is deprecated", "now (320, 240)"}) {
        EXPECT_THAT(game.log(), HasSubstr(line));
    }
    EXPECT_THAT(game.log(), AllOf(Not(HasSubstr("replaced")), Not(HasSubstr("dropped"))));
    const Picture half = game.picture("half.png");
    EXPECT_EQ(half.count(0xFF0000), 50 * 25);
    EXPECT_EQ(half.at(49, 95), 0xFF0000u);
}

TEST(Services, TheBestScoreOutlivesARestartAndTheLastFrame) {
    GameRun game(playing(R"(
        def answer(request):
            heard = []
            request(lambda *arguments: heard.append(arguments))
            while not heard: yield
            print 'heard', heard[0]
        def Play():
            print 'player', C_sys.IsSupportGameCenter(), C_sys.GetGameCenterLocalPlayerId(), C_sys.GetGameCenterLocalPlayerName()
            if C_sys.IsGameCenterAuthenticated():
                for step in answer(lambda f: C_sys.SubmitScore('level1', 900, f)): yield
                C_sys.SubmitAchievement('a', 50, None, showBanner=1)
                return
            C_sys.InitGameCenter()
            for request in (C_sys.AuthenticateLocalUser, lambda f: C_sys.SubmitScore('level1', 1200, f),
                            lambda f: C_sys.LoadGameCenterPlayerData(['p1'], f),
                            lambda f: C_sys.LoadGameCenterPlayerImage('p1', f, 'saved.png')):
                for step in answer(request): yield
            C_sys.SubmitScore('level2', 1, None)
            C_sys.RestartGame()
            yield
    )"));
    game.resource("GameService.json", R"({"player": "p1", "delay": 0.05, "leaderboards": ["level1"],
        "players": [{"id": "p1", "alias": "One", "photo": "one.png"}], "achievements": [{"id": "a"}]})");
    game.resource("Resources/one.png", Picture{1, 1, {0x336699}}.png()).run();
    EXPECT_EQ(game.status(), 0);
    for (const char* line : {"player 1 None None", "not init yet!, func failed!", "heard (1, 'auth success!')",
                             "heard (1, 'report success!')", ">, 'p1', 'Success')", "player 1 p1 One"}) {
        EXPECT_THAT(game.log(), HasSubstr(line));
    }
    EXPECT_THAT(game.log(), Not(HasSubstr("unknown leaderboard")));
    EXPECT_EQ(game.picture("saved.png").at(0, 0), 0x336699u);
    EXPECT_EQ(readFile(game.home() + ".config/zuZezi/Game.app/GameProgress.json"),
              R"({"p1":{"scores":{"level1":1200},"achievements":{"a":50.0}}})");
}
