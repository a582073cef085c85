#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/GameRun.h"
#include "support/files.h"

using testing::HasSubstr;
using testing::Not;

/// Tells what it finds, and saves its player's name when the client says that it ends.
static const char* const saver = R"(
    import C_debug, C_object, C_sys, os
    director = C_object.CDisplayLinkDirector.GetInstance()
    saves = []
    def Save():
        saves.append(1)
        print 'saved', len(saves)
        C_sys.SaveUserData('name', os.environ['NAME'])
    def Start():
        print 'found <%s>' % C_sys.LoadUserData('name')
        C_debug.Print('client ' + os.environ['NAME'])
        director.SetAppWillTerminateTarget(Save)
        director.AddEventListenerWithFixPriority(C_object.CEventListener(3, lambda *_: 0), 1)
        if os.environ['NAME'] != 'still': director.StartAnimation()
        print 'ready'
    def Loop(time):
        return os.environ['NAME'] != 'waiting' or os.path.exists('end')
)";

TEST(PlayerData, BelongsToOneGameAndIsSavedHoweverThatEnds) {
    GameRun first(saver), other(saver);
    const auto identify = [](GameRun& game, const char* name) {
        game.resource("../Info.plist", std::string("<plist><dict><key>CFBundleIdentifier</key><string>") + name +
                                           "</string></dict></plist>");
    };
    identify(first, "org.example.first");
    identify(other, "org.example.other");
    first.environment("NAME", "Ann").run();
    EXPECT_THAT(first.log(), HasSubstr("found <None>"));
    other.environment("HOME", first.home()).environment("NAME", "Bob").run();
    EXPECT_THAT(other.log(), HasSubstr("found <None>"));
    first.run();
    EXPECT_THAT(first.log(), HasSubstr("found <Ann>"));
    EXPECT_THAT(first.log(), Not(HasSubstr("saved 2")));
}

TEST(PlayerData, AGameThatStandsStillIsClosedByItsWindowsButton) {
    GameRun game(saver);
    game.environment("NAME", "still").start();
    ASSERT_TRUE(game.waitFor("ready"));
    game.pressCloseButton();
    game.finish();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("saved"));
}

TEST(PlayerData, TwoClientsShareALogFile) {
    GameRun first(saver), second(saver);
    first.resource("Resources/any.txt", "").environment("NAME", "waiting").start();
    ASSERT_TRUE(first.waitFor("ready"));
    second.environment("ENGINE_BUNDLE", first.resources() + "../..").environment("NAME", "Bob").run();
    writeFile(first.folder() + "end", "");
    first.finish();
    const std::string log = readFile(first.resources() + "Resources/EngineLog.txt");
    EXPECT_THAT(log, HasSubstr("client waiting"));
    EXPECT_THAT(log, HasSubstr("client Bob"));
}
